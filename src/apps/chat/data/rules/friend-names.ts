/*
 * Chooses the name under which a friend is shown: deletion outranks the remark, and the remark
 * outranks the name. Blank texts count as missing.
 */
import type { Friendship } from './friend-records'

type Friend = Pick<Friendship, 'peerCharacterDeleted' | 'peerDisplayName'> &
  Partial<Pick<Friendship, 'wechatPeerRemark'>>

const DELETED = '已删除的角色'
const UNNAMED = '未命名'

/** The user's remark for the friend, else the friend's name. */
export function friendRemarkOrName(friend: Friend): string | null {
  // Tested first, so that even a remark does not show for a deleted character.
  if (friend.peerCharacterDeleted) return DELETED
  return friend.wechatPeerRemark?.trim() || friend.peerDisplayName?.trim() || null
}

export function friendDisplayName(friend: Friend): string {
  // Turns the null of a nameless friend into a label.
  return friendRemarkOrName(friend) ?? UNNAMED
}

/** The name without the remark. */
export function friendOriginalName({ peerCharacterDeleted, peerDisplayName }: Friend): string {
  return peerCharacterDeleted ? DELETED : peerDisplayName?.trim() || UNNAMED
}

export function friendDeleteConfirmMessage(name: string): string {
  return `确定删除「${name}」？删除好友会重置你们的陪伴时间。删除后可在黑名单的「删除好友」中重新添加。`
}
