/*
 * Turns a friend request into what a profile shows, by looking its peer up among the friendships
 * and blocks. The peer's account id links these records, and the name and subtitle are chosen from
 * what was found.
 */
import { friendDisplayName, friendOriginalName } from '../../data/rules/friend-names'
import type { ChatBlock, FriendRequest, Friendship } from '../../data/rules/friend-records'
import { hasBlockedPeer, isBlockedByPeer } from '../../room/dm-blocks'

/** Somebody who asked to be a friend, or was asked. */
export interface FriendProfileView {
  displayName: string
  subtitle: string
  friendship: Friendship | undefined
  blockedByMe: boolean
  blockedByThem: boolean
  request: FriendRequest
}

interface FriendGraph {
  friendships: readonly Friendship[]
  wechatBlocks: readonly ChatBlock[]
}

export function buildFriendProfile(
  request: FriendRequest,
  myAccount: string,
  { friendships, wechatBlocks }: FriendGraph,
): FriendProfileView {
  const peer = request.peerVirtualAccountId
  const friendship = friendships.find(({ peerVirtualAccountId }) => peerVirtualAccountId === peer)
  const view = {
    displayName: friendship ? friendDisplayName(friendship) : friendOriginalName(request),
    friendship,
    blockedByMe: hasBlockedPeer(wechatBlocks, myAccount, peer),
    blockedByThem: isBlockedByPeer(wechatBlocks, myAccount, peer),
    request,
  }
  // Comes last because the subtitle is chosen from the fields gathered above.
  return { ...view, subtitle: friendProfileSubtitle(view) }
}

function friendProfileSubtitle(view: Omit<FriendProfileView, 'subtitle'>): string {
  const { status, direction } = view.request
  if (view.blockedByMe) return '你已拉黑对方'
  if (view.blockedByThem) return '对方已拉黑你'
  if (view.friendship) return '好友'
  if (status === 'pending') return direction === 'incoming' ? '对方申请加你为好友' : '等待对方验证'
  if (status === 'accepted') return '已添加'
  return status === 'rejected' ? '已拒绝' : '申请已失效'
}
