import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { isDirectConversationId } from '../data/rules/conversation-ids'
import { directPeerOf, type DirectPeer } from '../data/rules/direct-peer'

/** With whom money is exchanged in a conversation. After a reload the friends may have to be read first. */
export async function findWalletPeer(conversationLocalId: string): Promise<DirectPeer | null> {
  const wechat = useWechat()
  const mask = useEffectiveMask()
  const find = () => {
    const me = { characterId: mask.characterId.value, virtualAccountId: mask.virtualAccountId.value }
    return directPeerOf(conversationLocalId, me, wechat.friendships())
  }
  const known = find()
  const account = mask.virtualAccountId.value
  if (known || !account || !isDirectConversationId(conversationLocalId)) return known
  // Friends that can't be read are no friends yet; the page says so.
  await wechat.loadFriendGraph(account).catch(() => undefined)
  return find()
}
