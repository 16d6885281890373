import type { SignalAck } from '@/core/gateway/signal-types'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import type { ChatMessageMetadata } from '../../data/rules/chat-message'
import type { ChatSendContext } from '../../data/rules/send-context'
import { sendContextOf, type RoomConversation } from '../contracts'
import { withMentionScope } from '../../data/rules/mention-scope'
import { resolveSendContext } from './send-context'
import type { useUnsentSends } from './use-unsent-sends'

export interface Outgoing {
  conversationId: string
  /** The client event id, the same at every attempt: the server acts on it once. */
  tempId: string
  metadata?: ChatMessageMetadata | null
  /** Taken when the user spoke; otherwise the room's of now. */
  context?: ChatSendContext | null
  submit(context: ChatSendContext | null): Promise<SignalAck>
  /** What the user has written is kept until the server's answer, which is enough; the rest is read back. */
  isKept?: boolean
}

/** Null when it failed, which the bubble then says. An empty id is one that nobody has told. */
export type Delivered = { messageId: string } | null

/** Takes one message from its bubble to the server and has the stored message take the bubble's place. */
export function useDelivery(
  room: RoomConversation,
  unsent: ReturnType<typeof useUnsentSends>,
  armReplyCatchUp: (conversationId: string) => void,
  markFailed: (tempId: string, error: unknown) => Promise<void>,
) {
  const wechat = useWechat()
  const mask = useEffectiveMask()

  async function loadFriends(): Promise<void> {
    const account = mask.virtualAccountId.value
    if (account) await wechat.loadFriendGraph(account)
  }

  const resolveContext = (): Promise<ChatSendContext | null> => resolveSendContext(room, loadFriends)

  async function attempt(outgoing: Outgoing): Promise<{ messageId: string }> {
    const { conversationId, tempId, metadata, isKept } = outgoing
    const isHere = room.conversationId.value === conversationId
    const context = outgoing.context ?? (isHere ? await resolveContext() : null)
    if (isKept) unsent.track(tempId, conversationId, context)
    const { messageId } = await outgoing.submit(withMentionScope(context, metadata))
    if (isKept) unsent.confirm(tempId)
    const read = wechat.confirmSentMessage(conversationId, tempId, messageId)
    const stored = await (isKept ? read.catch(reportUnread) : read)
    armReplyCatchUp(conversationId)
    return { messageId: messageId || stored?.id || '' }
  }

  async function deliver(outgoing: Outgoing, onFailure = markFailed): Promise<Delivered> {
    const { tempId, conversationId, isKept, context } = outgoing
    if (isKept) unsent.track(tempId, conversationId, context ?? sendContextOf(room))
    try {
      return await attempt(outgoing)
    } catch (error) {
      // Another attempt with the same id got through.
      if (unsent.isConfirmed(tempId)) return { messageId: '' }
      if (!unsent.takeFailure(tempId, error)) await onFailure(tempId, error)
      return null
    }
  }

  return { deliver, resolveContext }
}

/** The message is there; the next refresh brings it. */
function reportUnread(error: unknown): null {
  console.debug('[cw-wechat] a sent message was not read back', error)
  return null
}
