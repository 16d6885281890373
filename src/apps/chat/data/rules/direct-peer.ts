import { directConversationPeer } from './conversation-ids'
import type { Friendship } from './friend-records'
import type { DirectSendContext } from './send-context'

/** The friend at the other end of a direct chat, and what signals to them carry. */
export interface DirectPeer {
  friend: Friendship
  context: DirectSendContext
}

/** None in a group, for whoever is no friend any more, and before a persona is chosen. */
export function directPeerOf(
  conversationLocalId: string,
  me: { characterId?: string | null; virtualAccountId?: string | null },
  friendships: readonly Friendship[],
): DirectPeer | null {
  const { characterId, virtualAccountId } = me
  if (!characterId || !virtualAccountId) return null
  const peerVirtualAccountId = directConversationPeer(conversationLocalId, virtualAccountId)
  const friend = friendships.find((each) => each.peerVirtualAccountId === peerVirtualAccountId)
  if (!friend?.peerCharacterId) return null
  return {
    friend,
    context: {
      initiatorCharacterId: characterId,
      initiatorVirtualAccountId: virtualAccountId,
      peerCharacterId: friend.peerCharacterId,
      peerVirtualAccountId: friend.peerVirtualAccountId,
      activeMaskCharacterId: characterId,
      initiatorIsUserControlled: true,
    },
  }
}
