/*
 * Builds the map from character id to name and picture in three layers: the group's roster, then
 * the friendships, then the user's own entry. A later layer writes over an earlier one, so their
 * order decides who wins.
 */
import type { BubbleCharacter } from '../../data/rules/bubble-blocks'
import type { Friendship, GroupRoster } from '../../data/rules/friend-records'
import { friendRemarkOrName } from '../../data/rules/friend-names'

export interface RoomPeople {
  roster?: GroupRoster
  friendships: readonly Friendship[]
  me: BubbleCharacter & { characterId: string | null }
}

/** Under which name and picture each character writes: as the user knows them. */
export function roomCharacterDirectory({
  roster,
  friendships,
  me,
}: RoomPeople): Map<string, BubbleCharacter> {
  const people = new Map<string, BubbleCharacter>()
  for (const { characterId, displayName, avatarUrl } of roster?.items ?? []) {
    people.set(characterId, { displayName, avatarUrl })
  }
  for (const friend of friendships) {
    const id = friend.peerCharacterId
    if (!id) continue
    const known = people.get(id)
    // An empty picture address falls back to the roster's, because || skips it; the name falls
    // back when the friend record gives none.
    people.set(id, {
      displayName: friendRemarkOrName(friend) ?? known?.displayName ?? null,
      avatarUrl: friend.peerAvatarUrl || known?.avatarUrl || null,
    })
  }
  // Replaces the whole entry: a user without a picture doesn't get the roster's.
  if (me.characterId) people.set(me.characterId, { displayName: me.displayName, avatarUrl: me.avatarUrl })
  return people
}
