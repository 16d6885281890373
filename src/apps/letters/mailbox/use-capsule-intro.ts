/*
 * Shows the explanation of capsules in a dialog until the user has confirmed it, and lets the
 * caller take the dialog away again. The mark is kept under the user's id.
 */
import { getSessionUserId } from '@/core/session/access'
import { isSeen, markSeen } from '@/platform/seen-marks'
import { dialogState, resolveDialog, useDialog } from '@/ui/dialog/use-dialog'

const OVERLAY = 'la-utility-panel la-capsule-intro'
const LINES = [
  '特殊玩法',
  '1、写一封信，约定在未来的某个时刻开启。',
  '2、让信穿越时空，写给过去或未来的 Ta。',
  '3、写给自己，收到另一个时空的自己寄来的回信。',
]

/** Explains capsules to each user once. */
export function useCapsuleIntro() {
  const { confirm } = useDialog()

  /** False when the user turned away from it. */
  async function introduce(): Promise<boolean> {
    const userId = getSessionUserId()
    const key = `cw:letter-capsule-intro:v1:${userId}`
    if (isSeen(key)) return true
    const isUnderstood = await confirm({
      title: '时间胶囊',
      message: LINES.join('\n\n'),
      confirmText: '知道了',
      cancelText: '',
      overlayClass: OVERLAY,
    })
    // If the account changed while the dialog was open, the answer counts for neither user.
    if (!isUnderstood || getSessionUserId() !== userId) return false
    markSeen(key)
    return true
  }

  const dismiss = (): void => {
    // The overlay class tells this dialog from others, which are left open.
    if (dialogState.open && dialogState.overlayClass === OVERLAY) resolveDialog(false)
  }
  return { introduce, dismiss }
}
