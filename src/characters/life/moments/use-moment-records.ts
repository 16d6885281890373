/*
 * Loads a character's latest records and clears their unread marks. Loading also refreshes the
 * shared unread counts, and hasUnread combines those counts with the flags in the list. After
 * marking, the loaded list is rewritten locally instead of being fetched again.
 */
import { computed } from 'vue'
import { useCharacterMomentUnread } from '@/core/root/engagement'
import { useCharacterMomentApi } from '@/core/root/use-character-moment-api'
import { useLoad } from '@/ui/loading/use-load'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { momentErrorText } from './moment-errors'

const SHOWN_RECORDS = 50

/** What a character did before, newest first. */
export function useMomentRecords(characterId: () => string) {
  const api = useCharacterMomentApi()
  const unread = useCharacterMomentUnread()
  const list = useLoad(
    (signal) => {
      // Runs beside the list request without being awaited, so its failure costs a toast but not
      // the records. An aborted load stays quiet.
      unread.refresh([characterId()]).catch(() => {
        if (!signal.aborted) showCwGlobalToast('未读记录同步失败')
      })
      return api.fetchRecords(characterId(), SHOWN_RECORDS)
    },
    { of: characterId, errorTextOf: (error) => momentErrorText(error, '此刻记录加载失败，请重试') },
  )
  const records = computed(() => list.data.value ?? [])

  async function markAllRead(): Promise<void> {
    // Kept from before the await: if the character changes meanwhile, neither the error nor the
    // local update may touch the new character's list.
    const id = characterId()
    try {
      await unread.markAllRead(id)
    } catch (error) {
      if (id === characterId()) showCwGlobalToast(momentErrorText(error, '清除未读失败'))
      return
    }
    if (id !== characterId()) return
    const readAt = new Date().toISOString()
    list.data.value = records.value.map((record) => ({
      ...record,
      isUnread: false,
      readAt: record.readAt ?? readAt,
    }))
    showCwGlobalToast('已全部标为已读')
  }

  return {
    list,
    records,
    hasUnread: computed(
      () => records.value.some(({ isUnread }) => isUnread) || unread.unreadCount(characterId()) > 0,
    ),
    markAllRead,
  }
}
