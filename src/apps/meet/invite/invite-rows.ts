/*
 * Builds the rows of the invite list and keeps the rules for selecting among them. Ids are
 * compared trimmed, without blanks or duplicates, so stray spaces never make two people of one.
 */
import type { MeetPerson } from '../data/meet-records'

export type InviteRow = MeetPerson

export function uniqueTrimmedIds(ids: unknown): string[] {
  if (!Array.isArray(ids)) return []
  // The first occurrence sets the order: `[' a', 'b', 'a', 3]` becomes `['a', 'b']`.
  return [...new Set(ids.map((id) => (typeof id === 'string' ? id.trim() : '')).filter(Boolean))]
}

/** Who is there comes first, then everybody who could come. */
export function buildInviteRows({
  onStageIds,
  onStageNames,
  friends,
}: {
  onStageIds: readonly string[]
  onStageNames: readonly string[]
  friends: readonly MeetPerson[]
}): InviteRow[] {
  const known = new Map<string, MeetPerson>()
  for (const friend of friends) {
    const id = friend.characterId.trim()
    // With two friends of the same id, the first one wins.
    if (id && !known.has(id)) known.set(id, friend)
  }
  const ids = uniqueTrimmedIds([...onStageIds, ...known.keys()])
  return ids.map((characterId) => {
    // Names are matched to ids by position. Somebody who isn't on stage gives index -1, which
    // reads as undefined, and the friend's own name is used.
    const name = onStageNames[onStageIds.findIndex((id) => id.trim() === characterId)]
    const friend = known.get(characterId)
    return {
      characterId,
      name: friend?.name.trim() || name?.trim() || '未知',
      avatarUrl: friend?.avatarUrl ?? null,
    }
  })
}

/** Somebody has to stay. */
export function toggleInviteSelection(
  selected: readonly string[],
  id: string,
): { selectedIds: string[]; blockedLastRemaining: boolean } {
  const ids = uniqueTrimmedIds(selected)
  const wanted = id.trim()
  const answer = (selectedIds: string[], blockedLastRemaining = false) => ({
    selectedIds,
    blockedLastRemaining,
  })
  if (!wanted) return answer(ids)
  if (!ids.includes(wanted)) return answer([...ids, wanted])
  // Removing the last one is refused: the selection comes back unchanged with the blocked flag
  // set.
  return ids.length === 1 ? answer(ids, true) : answer(ids.filter((each) => each !== wanted))
}

export function participantSetChanged(a: readonly string[], b: readonly string[]): boolean {
  // Sorting makes the order of selection irrelevant, so `['b', 'a']` equals `['a', 'b']`.
  const [one, other] = [a, b].map((ids) => uniqueTrimmedIds(ids).sort().join('\n'))
  return one !== other
}

export function canSubmitInvite(onStageIds: readonly string[], selected: readonly string[]): boolean {
  return uniqueTrimmedIds(selected).length > 0 && participantSetChanged(onStageIds, selected)
}
