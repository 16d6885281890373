/*
 * Asks the user, deletes the message and, for a call, removes the recording as well. The order
 * matters: the recording is touched after the message's deletion has succeeded, so a failure
 * leaves both in place.
 */
import { useWechat } from '@/core/root/use-wechat'
import { useDialog } from '@/ui/dialog/use-dialog'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { discardCallRecording } from '@/voice/data/call-recordings'
import { deleteVoiceCallRecording } from '@/voice/data/delete-voice-call-recording'
import type { ChatMessage } from '../../data/rules/chat-message'
import { isVoiceCallTipMessage, voiceCallIdOfMessage } from '../../data/rules/voice-call-tips'

/** Deletes a message for the user alone; a call's with its recording. */
export function useDeletion() {
  const { softDeleteMessage } = useWechat()
  const { confirmDanger } = useDialog()

  return async function deleteMessage(message: ChatMessage): Promise<void> {
    const isCall = isVoiceCallTipMessage(message)
    // The question for a call warns that the recording goes too.
    const question = isCall
      ? { title: '删除这条通话？', message: '如果保存了录音，会一起删掉。' }
      : { title: '删除这条消息？' }
    if (!(await confirmDanger({ ...question, confirmText: '删除' }))) return
    try {
      await softDeleteMessage(message.id)
    } catch {
      // Returning here keeps the recording of a call whose message is still there.
      showCwGlobalToast('删除失败，请重试')
      return
    }
    const callId = isCall && voiceCallIdOfMessage(message)
    // Ends here for ordinary messages, and for calls whose message yields no id.
    if (!callId) return
    discardCallRecording(callId)
    await deleteVoiceCallRecording(callId)
  }
}
