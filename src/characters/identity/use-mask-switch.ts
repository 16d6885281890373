import { onBeforeUnmount, ref } from 'vue'
import type { Character } from '@/characters/data/character'
import type { useCharacterManager } from '@/characters/manager/use-character-manager'
import { errorSentence } from '@/core/error-sentence'
import { switchActiveMask } from '@/core/root/switch-active-mask'

/** A switch that answers at once would only flash by. */
const SHORTEST_SWITCH_MS = 420
const NOTICE_MS = 3000

/** The user goes on as another persona and stays where they are. */
export function useMaskSwitch({
  reload,
  errorMsg,
}: Pick<ReturnType<typeof useCharacterManager>, 'reload' | 'errorMsg'>) {
  const switching = ref(false)
  /** Shown as the active one before the switch has ended. */
  const pendingId = ref('')
  const notice = ref('')
  let noticeTimer: ReturnType<typeof setTimeout> | undefined

  async function setActive({ id, displayName, avatarUrl }: Character): Promise<void> {
    if (switching.value) return
    switching.value = true
    pendingId.value = id
    notice.value = ''
    try {
      await Promise.all([
        switchActiveMask(id, displayName, avatarUrl || null, { navigateHome: false }),
        new Promise((resolve) => setTimeout(resolve, SHORTEST_SWITCH_MS)),
      ])
      await reload()
      if (errorMsg.value) return
      notice.value = `🟢 已成功连接至「${displayName}」`
      clearTimeout(noticeTimer)
      noticeTimer = setTimeout(() => (notice.value = ''), NOTICE_MS)
    } catch (error) {
      errorMsg.value = errorSentence(error)
    } finally {
      switching.value = false
      pendingId.value = ''
    }
  }

  onBeforeUnmount(() => clearTimeout(noticeTimer))
  return { switching, pendingId, notice, setActive }
}
