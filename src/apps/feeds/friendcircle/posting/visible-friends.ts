/*
 * Turns friendships into the records that the visibility pages work with, brings an earlier
 * selection up to date, and joins names for display.
 */
import { friendRemarkOrName } from '@/apps/chat/data/rules/friend-names'
import type { Friendship } from '@/apps/chat/data/rules/friend-records'
import { NAMELESS, type FriendCircleVisibleFriend } from '../data/friendcircle-records'

/** The friends that a post can be shown to: characters. */
export function visibleFriendsOf(friendships: readonly Friendship[]): FriendCircleVisibleFriend[] {
  return friendships.flatMap((friend) => {
    const { peerCharacterId, peerVirtualAccountId, peerCharacterDeleted, peerCharacterType } = friend
    // Both ids are required, because the record carries both; an empty array makes `flatMap` skip
    // the friend.
    if (peerCharacterDeleted || peerCharacterType !== 'npc' || !peerCharacterId || !peerVirtualAccountId) {
      return []
    }
    return {
      characterId: peerCharacterId,
      virtualAccountId: peerVirtualAccountId,
      displayName: friendRemarkOrName(friend) ?? NAMELESS,
      avatarUrl: friend.peerAvatarUrl,
    }
  })
}

/** In the order of `wanted`, as they are called now. */
export function stillFriends(
  wanted: readonly FriendCircleVisibleFriend[],
  friends: readonly FriendCircleVisibleFriend[],
): FriendCircleVisibleFriend[] {
  // The entries come from `friends`, so names and pictures are the present ones. Wanted `[b, a]`
  // against friends `[a, c]` gives `[a]`.
  return wanted.flatMap(({ characterId }) => friends.find((each) => each.characterId === characterId) ?? [])
}

/**
 * Blank names are left out before joining: `' A '`, `''` and `'B'` give `A、B`.
 */
export const friendNames = (friends: readonly FriendCircleVisibleFriend[]): string =>
  friends
    .map(({ displayName }) => displayName.trim())
    .filter(Boolean)
    .join('、')
