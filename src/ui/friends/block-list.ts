/*
 * Prepares friend records for display: the blocks on either side of an account, the deleted
 * friendships whose character still exists as an npc, and a text for the age of a deletion. The
 * functions read the records they are given without changing them. Peers are matched by their
 * virtual account id.
 */
import { friendDisplayName } from '@/apps/chat/data/rules/friend-names'
import type { ChatBlock, DeletedFriendship, Friendship } from '@/apps/chat/data/rules/friend-records'

export type BlockSide = 'blocked' | 'blockedBy'

export interface BlockRow {
  id: string
  peerVirtualAccountId: string
  peerCharacterId: string | null
  name: string
  subtitle: string
  avatarUrl: string | null
}

interface FriendGraph {
  wechatBlocks: readonly ChatBlock[]
  friendships: readonly Friendship[]
  deletedFriendships: readonly DeletedFriendship[]
}

const DAY_MS = 86_400_000

export function blockRows(side: BlockSide, myAccount: string, graph: FriendGraph): BlockRow[] {
  return graph.wechatBlocks.flatMap((block) => {
    const { blockerVirtualAccountId: blocker, blockedVirtualAccountId: blocked } = block
    // The side decides which end of the block has to be the account itself; the other end is the
    // peer.
    const [mine, peerVirtualAccountId] = side === 'blocked' ? [blocker, blocked] : [blocked, blocker]
    if (mine !== myAccount) return []
    const isPeer = (friend: Friendship) => friend.peerVirtualAccountId === peerVirtualAccountId
    const friend = graph.friendships.find(isPeer)
    // A current friendship wins over a deleted one. The deleted one still gives name and picture,
    // but the subtitle depends on a current friend alone.
    const known = friend ?? graph.deletedFriendships.find(isPeer)
    return {
      id: block.id,
      peerVirtualAccountId,
      // Who was deleted after being blocked can still be unblocked.
      peerCharacterId: known?.peerCharacterId ?? null,
      name: known ? friendDisplayName(known) : '未命名',
      subtitle: friend ? '' : '非好友或暂无资料',
      avatarUrl: known?.peerAvatarUrl ?? null,
    }
  })
}

/** Characters that can become friends again. */
export function deletedFriends(friendships: readonly DeletedFriendship[]): DeletedFriendship[] {
  return friendships.filter(
    ({ peerCharacterId, peerCharacterDeleted, peerCharacterType }) =>
      peerCharacterId && !peerCharacterDeleted && peerCharacterType === 'npc',
  )
}

export function deletedAgo(deletedAt: string, now = Date.now()): string {
  // Counts full spans of 24 hours, not calendar days: 23 hours give 0 and read as today even past
  // midnight, 47 hours give 1. A time in the future also reads as today, and an unreadable date
  // gives NaN.
  const days = Math.floor((now - Date.parse(deletedAt)) / DAY_MS)
  if (Number.isNaN(days)) return '已删除'
  return days > 0 ? `${days}天前删除` : '今天删除'
}
