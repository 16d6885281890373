/*
 * Makes the handler that lifts the user's block on the other side of a direct chat. It asks for
 * consent, unblocks, and then drops the temporary bubbles that the block had stopped.
 */
import { errorSentence } from '@/core/error-sentence'
import { useWechat } from '@/core/root/use-wechat'
import { useDialog } from '@/ui/dialog/use-dialog'
import { buildDmParticipants } from '../../data/rules/dm-participants'
import type { RoomFacts } from './use-room-conversation'

const FAILED = '操作失败'
/**
 * Titles that name nobody, among them the placeholders of `useRoomConversation`; the question then
 * uses a general word for the other person.
 */
const NAMELESS = ['', '聊天', 'Chat']

/** For the line that stands in place of a message which the user's own block has stopped. */
export function useUnblock(room: RoomFacts, dropDmBlockedTemps: () => void) {
  const { unblockUser } = useWechat()
  const { alert, confirm } = useDialog()

  return async function unblock(): Promise<void> {
    // Read before the dialog opens, so consent applies to the person asked about even if the
    // conversation changes meanwhile.
    const context = room.directContext.value
    if (!context?.peerCharacterId) return alert(FAILED)
    const name = NAMELESS.includes(room.title.value) ? '对方' : room.title.value
    const isAgreed = await confirm({
      title: '解除拉黑？',
      message: `解除对「${name}」的拉黑？`,
      cancelText: '取消',
      confirmText: '解除',
    })
    if (!isAgreed) return
    const { initiatorVirtualAccountId, initiatorCharacterId, peerVirtualAccountId, peerCharacterId } = context
    try {
      await unblockUser(
        buildDmParticipants(
          initiatorVirtualAccountId,
          initiatorCharacterId,
          peerVirtualAccountId,
          peerCharacterId,
        ),
      )
      // Comes after the awaited call: if unblocking fails, the bubbles stay and the user gets the
      // error instead.
      dropDmBlockedTemps()
    } catch (error) {
      await alert(errorSentence(error, FAILED))
    }
  }
}
