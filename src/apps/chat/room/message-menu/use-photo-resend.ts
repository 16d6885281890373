import { useWechat } from '@/core/root/use-wechat'
import { errorCodeOf } from '@/ui/chat/voice-error-texts'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { isImageResendFresh } from '../../data/rules/npc-image-rules'
import { npcImageResendConfirmText, npcImageResendErrorText } from '../bubbles/npc-image-texts'
import type { RoomConversation } from '../contracts'
import { addId, removeId, type IdSet } from './id-set'

/** Has a character send a photo again. The server says what the user must agree to. */
export function usePhotoResend(room: RoomConversation, resendingIds: IdSet) {
  const { resendNpcImage } = useWechat()
  const { confirm } = useDialog()

  /** The code of a refusal; null when the photo is on its way. */
  const attempt = (id: string, agreedTo?: string): Promise<string | null> =>
    resendNpcImage(id, agreedTo !== undefined, agreedTo).then(
      () => null,
      (error: unknown) => errorCodeOf(error) || 'unknown',
    )

  async function attemptAgreed(id: string, agreedTo: string): Promise<string | null> {
    addId(resendingIds, id)
    const refusal = await attempt(id, agreedTo)
    removeId(resendingIds, id)
    return refusal
  }

  /** `skipConfirm` is for a button that says all by itself. */
  async function onResendNpcImage(id: string, { skipConfirm = false } = {}): Promise<void> {
    if (room.isReadOnly.value || resendingIds.value.has(id)) return
    const agreed = new Set<string>()
    let refusal = await attempt(id)
    while (refusal) {
      const question = npcImageResendConfirmText(refusal)
      if (!question || agreed.has(question)) return showCwGlobalToast(npcImageResendErrorText(refusal))
      if (!skipConfirm && !(await confirm({ title: question }))) return
      if (!mayResend(id, skipConfirm)) return
      agreed.add(question)
      refusal = await attemptAgreed(id, refusal)
    }
  }

  /** While the user was asked, the photo may have come by another way. */
  function mayResend(id: string, isRetry: boolean): boolean {
    const message = room.messages.value.find((each) => each.id === id)
    const isRunning = resendingIds.value.has(id) || isImageResendFresh(message?.metadata)
    return !isRunning && (isRetry || message?.canResendNpcImage === true)
  }

  return { onResendNpcImage }
}
