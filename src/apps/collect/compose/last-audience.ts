/*
 * Remembers in local storage, per persona, which character was last invited to read an entry.
 * lastAudience reads the record, checks its shape and then holds it against the friend list
 * through audienceOf, which also turns a fresh choice into a record. Storage that fails or holds
 * something unreadable counts as no choice, so callers get null and no error.
 */
import { friendDisplayName } from '@/apps/chat/data/rules/friend-names'
import type { Friendship } from '@/apps/chat/data/rules/friend-records'
import { LocalStorageAdapter } from '@/platform/storage'

/** The character who is invited to read an entry. */
export interface AudienceChoice {
  audienceCharacterId: string
  audienceCharacterName: string
}

const keyOf = (personaId: string): string => `collect:last-audience:${personaId}`

export function rememberAudience(personaId: string | null, choice: AudienceChoice | null): void {
  if (!personaId) return
  // Choosing nobody is written down too, so that it replaces the earlier reader; it reads back as
  // null.
  const record = choice ? { kind: 'person', ...choice } : { kind: 'none' }
  try {
    new LocalStorageAdapter().setItem(keyOf(personaId), JSON.stringify(record))
  } catch {
    // It is chosen again next time.
  }
}

/** Whom this persona invited last, as long as they are friends. */
export function lastAudience(
  personaId: string | null,
  friendships: readonly Friendship[],
): AudienceChoice | null {
  const stored = personaId ? readAudience(personaId) : null
  // With an empty list there is nothing to check against, so the stored choice stands.
  if (!stored || !friendships.length) return stored
  return audienceOf(friendships, stored.audienceCharacterId, stored.audienceCharacterName)
}

export function audienceOf(
  friendships: readonly Friendship[],
  characterId: string | null,
  otherwise = '某角色',
): AudienceChoice | null {
  const friend = friendships.find(
    ({ peerCharacterId, peerCharacterType }) =>
      peerCharacterId === characterId && peerCharacterType === 'npc',
  )
  if (!friend || !characterId) return null
  return { audienceCharacterId: characterId, audienceCharacterName: friendDisplayName(friend) || otherwise }
}

function readAudience(personaId: string): AudienceChoice | null {
  try {
    // A missing record becomes null, and Object(null) is an empty object, so taking it apart
    // doesn't throw and kind is simply undefined.
    const stored: unknown = JSON.parse(new LocalStorageAdapter().getItem(keyOf(personaId)) ?? 'null')
    const { kind, audienceCharacterId, audienceCharacterName } = Object(stored) as Record<string, unknown>
    if (kind !== 'person') return null
    if (typeof audienceCharacterId !== 'string' || typeof audienceCharacterName !== 'string') return null
    return audienceCharacterId.trim() && audienceCharacterName.trim()
      ? { audienceCharacterId, audienceCharacterName }
      : null
  } catch {
    return null
  }
}
