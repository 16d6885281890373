import { computed, ref, shallowRef, watch } from 'vue'
import { useCharacterMomentUnread } from '@/core/root/engagement'
import { useCharacterMomentApi } from '@/core/root/use-character-moment-api'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { MomentRecord } from '../data/moment-records'
import { momentErrorText } from './moment-errors'

const SHOWN_RECORDS = 50

/** What a character did before, newest first. */
export function useMomentRecords(characterId: () => string) {
  const api = useCharacterMomentApi()
  const unread = useCharacterMomentUnread()
  const records = shallowRef<MomentRecord[]>([])
  const isLoading = ref(true)
  const errorText = ref('')
  let latest = 0

  async function load(): Promise<void> {
    const own = ++latest
    const id = characterId()
    isLoading.value = true
    errorText.value = ''
    unread.refresh([id]).catch(() => {
      if (own === latest) showCwGlobalToast('未读记录同步失败')
    })
    try {
      const found = await api.fetchRecords(id, SHOWN_RECORDS)
      if (own === latest) records.value = found
    } catch (error) {
      if (own === latest) errorText.value = momentErrorText(error, '此刻记录加载失败，请重试')
    } finally {
      if (own === latest) isLoading.value = false
    }
  }

  async function markAllRead(): Promise<void> {
    const id = characterId()
    try {
      await unread.markAllRead(id)
    } catch (error) {
      if (id === characterId()) showCwGlobalToast(momentErrorText(error, '清除未读失败'))
      return
    }
    if (id !== characterId()) return
    const readAt = new Date().toISOString()
    records.value = records.value.map((record) => ({
      ...record,
      isUnread: false,
      readAt: record.readAt ?? readAt,
    }))
    showCwGlobalToast('已全部标为已读')
  }

  watch(
    characterId,
    () => {
      records.value = []
      void load()
    },
    { immediate: true },
  )

  return {
    records,
    isLoading,
    errorText,
    hasUnread: computed(
      () => records.value.some(({ isUnread }) => isUnread) || unread.unreadCount(characterId()) > 0,
    ),
    load,
    markAllRead,
  }
}
