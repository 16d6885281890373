/*
 * Turns a failed send into what its bubble shows. Most errors end as a plain failed state with a
 * text, while a block error takes a longer way: in a direct chat the account's block list is read
 * to tell what kind of block it was. That kind decides whether the text goes back through takeBack
 * and which older blocked bubbles give way to the new one.
 */
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import type { SignalError } from '@/core/gateway/signal-types'
import { directConversationPeer } from '../../data/rules/conversation-ids'
import type { ChatBlock } from '../../data/rules/friend-records'
import type { TempBubble } from '../../data/rules/temp-bubble'
import { chatSendErrorText, sendErrorMessage } from '@/ui/chat/chat-send-errors'
import type { RoomConversation } from '../contracts'
import { dmBlockFailureKindOf } from '../dm-blocks'
import type { TempBubbles } from './use-temp-bubbles'

const DM_BLOCKED = 'wechat_dm_blocked'

export function isDmBlockedError(error: unknown): boolean {
  // Object() makes an empty object of null or undefined, so destructuring can't throw whatever was
  // rejected.
  const { code, message } = Object(error) as Partial<SignalError>
  return code === DM_BLOCKED || String(message).includes(DM_BLOCKED)
}

/** Turns what went wrong with a send into what its bubble says. A text that the own block has stopped goes back. */
export function useSendFailures(
  room: RoomConversation,
  bubbles: TempBubbles,
  takeBack: (text: string) => void,
) {
  const wechat = useWechat()
  const mask = useEffectiveMask()

  async function blockList(account: string): Promise<readonly ChatBlock[]> {
    try {
      return await wechat.blockListForVirtualAccount(account)
    } catch {
      // Without an answer to the request, the blocks already held serve, but only when they were
      // loaded for this same account. Blocks of another account would give a wrong kind.
      const { friendsContextVirtualAccountId } = wechat.state.value
      return friendsContextVirtualAccountId === account ? wechat.wechatBlocks() : []
    }
  }

  async function dmBlockKind(): Promise<NonNullable<TempBubble['dmBlockFailureKind']>> {
    const account = mask.virtualAccountId.value
    if (!account) return 'unblock'
    const peer =
      room.directContext.value?.peerVirtualAccountId ??
      directConversationPeer(room.conversationId.value, account)
    // With no known peer the block list isn't requested at all, and the kind falls back to
    // 'unblock'.
    const kind = peer && dmBlockFailureKindOf(await blockList(account), account, peer)
    return kind || 'unblock'
  }

  async function markFailed(tempId: string, error: unknown): Promise<void> {
    const errorText = chatSendErrorText(sendErrorMessage(error))
    if (!isDmBlockedError(error)) return bubbles.fail(tempId, errorText)
    const failure = { status: 'failed', errorText, sendErrorCode: DM_BLOCKED } as const
    if (!room.isDirect.value) return bubbles.patch(tempId, failure)

    const dmBlockFailureKind = await dmBlockKind()
    // Looked up after the await, because the bubble may have gone while the block list was
    // loading. The defaults then stand in for it, and the patch below does nothing.
    const { body = '', messageKind = 'text' } = bubbles.find(tempId) ?? {}
    if (dmBlockFailureKind === 'unblock' && ['text', 'quote'].includes(messageKind)) takeBack(body)
    // A refused pat shows as a message of the user.
    bubbles.patch(tempId, { ...failure, dmBlockFailureKind, side: undefined })
    // One line about the own block is enough; what the other side refuses stays, each for itself.
    const isOutdated = ({ dmBlockFailureKind: kind }: TempBubble) =>
      dmBlockFailureKind === 'unblock' ? kind !== 'rejected' : kind === 'unblock'
    // A new 'unblock' clears the older blocked bubbles except those marked 'rejected'. Any other
    // kind clears just the 'unblock' ones.
    bubbles.dropWhere(
      (temp) => temp.sendErrorCode === DM_BLOCKED && temp.tempId !== tempId && isOutdated(temp),
    )
  }

  return {
    markFailed,
    /** After the user has lifted the block. */
    dropDmBlockedTemps: () => bubbles.dropWhere((temp) => temp.sendErrorCode === DM_BLOCKED),
  }
}
