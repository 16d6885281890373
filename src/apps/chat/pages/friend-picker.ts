/*
 * Decides which friends can be picked, puts into words why others are missing, and matches and
 * dates single friends. The functions share no state: the texts get the counts of all friends and
 * of eligible ones from the caller.
 */
import { friendDisplayName } from '@/apps/chat/data/rules/friend-names'
import type { Friendship } from '@/apps/chat/data/rules/friend-records'

/** A row of the caller's own; without an id it stands for nobody. */
export interface FriendPickerExtraOption {
  id: string | null
  displayName: string
  avatarUrl?: string | null
}

export type PickedPeerType = 'npc' | null

/**
 * A null peerType admits every type. A null ownCharacterId excludes nobody, since peers without an
 * id are dropped anyway.
 */
export function eligibleFriends(
  friendships: readonly Friendship[],
  ownCharacterId: string | null,
  peerType: PickedPeerType,
): Friendship[] {
  return friendships.filter(
    ({ peerCharacterId, peerCharacterDeleted, peerCharacterType }) =>
      Boolean(peerCharacterId) &&
      !peerCharacterDeleted &&
      peerCharacterId !== ownCharacterId &&
      (!peerType || peerCharacterType === peerType),
  )
}

/** Why friends are missing from the list; '' when none are. */
export function pickerHint(total: number, eligible: number, peerType: PickedPeerType): string {
  if (eligible >= total) return ''
  const reason =
    peerType === 'npc'
      ? '仅微信好友角色会出现在此列表'
      : '对端无有效角色、角色已删或与主身份相同者不会出现在此列表'
  return `共 ${total} 位聊天好友，其中 ${eligible} 人可选择；${reason}。`
}

export function emptyPickerText(total: number, peerType: PickedPeerType): string {
  if (!total) return '暂无可选角色'
  const reason = peerType === 'npc' ? '仅限微信好友角色' : '需对端有有效角色、非当前主身份'
  return `共 ${total} 位聊天好友，当前均不能选择（${reason}）。`
}

/**
 * The query must already be in lower case, as only the names are converted: 'ann' finds Anna,
 * 'Ann' doesn't.
 */
export function matchesFriend(friend: Friendship, query: string): boolean {
  return [friendDisplayName(friend), friend.peerDisplayName ?? ''].some((name) =>
    name.toLowerCase().includes(query),
  )
}

export function establishedDate({ establishedAt }: Friendship): string {
  const date = new Date(establishedAt)
  // Text that isn't a date is returned as it came. Otherwise the day is that of the device's time
  // zone, without leading zeros: month 3 and day 5 end in 3-5, not 03-05.
  if (Number.isNaN(date.getTime())) return establishedAt
  return `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`
}
