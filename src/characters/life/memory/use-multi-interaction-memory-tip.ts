import { getSessionUserId } from '@/core/session/access'
import { LocalStorageAdapter } from '@/platform/storage'
import { useDialog } from '@/ui/dialog/use-dialog'

const SEEN_KEY = 'corvane_multi_interaction_memory_tip_seen_v1'

const storage = new LocalStorageAdapter()

/** Tells the user once that everybody in a group remembers for themselves. */
export function useMultiInteractionMemoryTip() {
  const { alert } = useDialog()

  async function showBeforeFirstMultiInteraction(): Promise<void> {
    const userId = getSessionUserId()
    const key = userId ? `${SEEN_KEY}:${userId}` : SEEN_KEY
    if (isSeen(key)) return
    await alert({
      title: '多人互动提示',
      message: '进入多人互动后，每个人的记忆会分别保存。',
      confirmText: '知道了',
    })
    try {
      storage.setItem(key, '1')
    } catch {
      // Then the next group shows it again.
    }
  }

  return { showBeforeFirstMultiInteraction }
}

function isSeen(key: string): boolean {
  try {
    return storage.getItem(key) === '1'
  } catch {
    return false
  }
}
