/*
 * Remembers the choice of who may see a post as one JSON entry in local storage for each pair of
 * character and account. `visibilityKey` may give null: storing then does nothing, but reading
 * needs a real key, so callers have to check first. What is read back is checked by its shape.
 */
import { LocalStorageAdapter } from '@/platform/storage'
import type { FriendCircleVisibleFriend, PostVisibility } from '../data/friendcircle-records'

/** Who may see a post. */
export interface VisibilityChoice {
  mode: PostVisibility
  /** Empty unless the mode is `selected`. */
  friends: FriendCircleVisibleFriend[]
}

const storage = new LocalStorageAdapter()

/** Each identity has its own; null without one. */
export function visibilityKey(characterId: string | null, virtualAccountId: string | null): string | null {
  return characterId && virtualAccountId
    ? `friendcircle.visibilityPreference:v1:${characterId}:${virtualAccountId}`
    : null
}

export function readVisibility(key: string): VisibilityChoice | null {
  try {
    // A missing entry is parsed as `null` and leaves by the next line, not by the catch.
    const stored: unknown = JSON.parse(storage.getItem(key) ?? 'null')
    if (typeof stored !== 'object' || stored === null) return null
    const { mode, friends } = stored as { mode?: unknown; friends?: unknown }
    if (mode === 'private') return { mode, friends: [] }
    if (mode !== 'selected') return { mode: 'public', friends: [] }
    // Malformed friends are dropped one by one, so `selected` can come back with an empty list.
    return { mode, friends: Array.isArray(friends) ? friends.filter(isVisibleFriend) : [] }
  } catch {
    return null
  }
}

export function storeVisibility(key: string | null, { mode, friends }: VisibilityChoice): void {
  if (!key) return
  try {
    storage.setItem(key, JSON.stringify({ mode, friends: mode === 'selected' ? friends : [] }))
  } catch {
    // Next time the user chooses again.
  }
}

function isVisibleFriend(value: unknown): value is FriendCircleVisibleFriend {
  // `?? {}` lets a null entry be taken apart and then fail the check.
  const { characterId, virtualAccountId, displayName } = (value ?? {}) as Record<string, unknown>
  return [characterId, virtualAccountId, displayName].every((field) => typeof field === 'string')
}
