import { useWechat } from '@/core/root/use-wechat'
import { voiceMessageErrorText } from '@/ui/chat/voice-error-texts'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { ChatMessage } from '../../data/rules/chat-message'

/** Has a voice message read again with the voice of now. */
export function useRevoice() {
  const { regenerateVoiceTts } = useWechat()
  const { confirm } = useDialog()

  /** False when the user must agree to the cost first. */
  async function attempt(id: string, isAgreed: boolean): Promise<boolean> {
    try {
      await regenerateVoiceTts(id, isAgreed)
      return true
    } catch (error) {
      const text = voiceMessageErrorText(error, 'revoice')
      if (text) showCwGlobalToast(text)
      return text !== null
    }
  }

  return async function revoice({ id }: ChatMessage): Promise<void> {
    if (await attempt(id, false)) return
    if (await confirm({ title: '将使用当前音色重新朗读，并消耗小电池' })) await attempt(id, true)
  }
}
