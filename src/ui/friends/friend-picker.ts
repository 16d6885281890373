import { friendDisplayName } from '@/apps/chat/data/rules/friend-names'
import type { Friendship } from '@/apps/chat/data/rules/friend-records'

/** A row of the caller's own; without an id it stands for nobody. */
export interface FriendPickerExtraOption {
  id: string | null
  displayName: string
  avatarUrl?: string | null
  /** Whose colour stands in for a missing picture, where the choice itself has no id. */
  seed?: string
}

export type PickedPeerType = 'npc' | null

const PURPOSES = {
  choice: { to: '选择', may: '可选择', none: '暂无可选角色', advice: '' },
  company: {
    to: '作为陪伴',
    may: '可作为陪伴',
    none: '暂无可选陪伴角色',
    advice: '；可在通讯录查看是否有「角色已删除」行',
  },
}

/** What the friend is wanted for. */
export type PickerPurpose = keyof typeof PURPOSES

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
export function pickerHint(
  total: number,
  eligible: number,
  peerType: PickedPeerType,
  purpose: PickerPurpose = 'choice',
): string {
  if (eligible >= total) return ''
  const reason =
    peerType === 'npc'
      ? '仅聊天好友角色会出现在此列表'
      : '对端无有效角色、角色已删或与主身份相同者不会出现在此列表'
  return `共 ${total} 位聊天好友，其中 ${eligible} 人${PURPOSES[purpose].may}；${reason}。`
}

export function emptyPickerText(
  total: number,
  peerType: PickedPeerType,
  purpose: PickerPurpose = 'choice',
): string {
  if (!total) return PURPOSES[purpose].none
  const reason = peerType === 'npc' ? '仅限聊天好友角色' : '需对端有有效角色、非当前主身份'
  return `共 ${total} 位聊天好友，当前均不能${PURPOSES[purpose].to}（${reason}）${PURPOSES[purpose].advice}。`
}

export function matchesFriend(friend: Friendship, query: string): boolean {
  return [friendDisplayName(friend), friend.peerDisplayName ?? ''].some((name) =>
    name.toLowerCase().includes(query),
  )
}

export function establishedDate({ establishedAt }: Friendship): string {
  const date = new Date(establishedAt)
  if (Number.isNaN(date.getTime())) return establishedAt
  return `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`
}
