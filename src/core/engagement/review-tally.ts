/*
 * Keeps a set of ids per user for what characters have written, so that something loaded twice
 * counts once. A tally is read from storage at its first use, lives in memory from then on, and is
 * written back shortly after a change. The ids carry a prefix for their source, which keeps equal
 * ids of chats, meetings, posts and comments apart.
 */
import { LocalStorageAdapter, type KeyValueStorage } from '@/platform/storage'

/**
 * Caps what is read as well as what is added. Once it is reached, new ids are dropped and the old
 * ones stay.
 */
const LIMIT = 10_000
const SAVE_MS = 300

interface SeenMessage {
  id?: unknown
  messageId?: unknown
  side?: unknown
  revealed?: unknown
}

const storage: KeyValueStorage = new LocalStorageAdapter()
const keyOf = (userId: string): string => `cw.appReview:${userId}:roleTally`

/** What characters have written and the user has loaded, by user. */
const tallies = new Map<string, Set<string>>()
/**
 * One pending save per user, so that a change for one user doesn't cancel the save of another.
 */
const timers = new Map<string, ReturnType<typeof setTimeout>>()

/**
 * Hands out the shared set itself, not a copy: callers change it in place, and the delayed save
 * reads the same set.
 */
function tallyOf(userId: string): Set<string> {
  const known = tallies.get(userId)
  if (known) return known
  const tally = new Set(readStored(userId))
  tallies.set(userId, tally)
  return tally
}

function readStored(userId: string): string[] {
  try {
    const { ids } = JSON.parse(storage.getItem(keyOf(userId)) ?? '{}') as { ids?: unknown }
    if (!Array.isArray(ids)) return []
    return ids.filter((id): id is string => typeof id === 'string' && id !== '').slice(0, LIMIT)
  } catch {
    return []
  }
}

/**
 * Every change restarts the wait, so a burst ends in one write. The ids are read when the timer
 * fires, and so include those added in the meantime.
 */
function saveSoon(userId: string): void {
  clearTimeout(timers.get(userId))
  const save = () => {
    try {
      storage.setItem(keyOf(userId), JSON.stringify({ ids: [...tallyOf(userId)] }))
    } catch {
      // Without room to keep it, it counts for as long as the page lives.
    }
  }
  timers.set(userId, setTimeout(save, SAVE_MS))
}

/** The size of the tally afterwards. */
export function addAppReviewTallyIds(userId: string, ids: string[]): number {
  // A blank user has no tally, and none is created under a blank key.
  if (!userId.trim()) return 0
  const tally = tallyOf(userId)
  const before = tally.size
  for (const id of ids) {
    if (tally.size >= LIMIT) break
    tally.add(id)
  }
  // Ids that were already known leave the size as it was, so loading old messages again doesn't
  // cause a write.
  if (tally.size !== before) saveSoon(userId)
  return tally.size
}

export function removeAppReviewTallyIds(userId: string, ids: string[]): number {
  if (!userId.trim()) return 0
  const tally = tallyOf(userId)
  // delete returns true only for an id that was in the set, so this stays empty when nothing has
  // changed.
  const removed = ids.filter((id) => tally.delete(id))
  if (removed.length) saveSoon(userId)
  return tally.size
}

/**
 * Missing and blank ids are left out. With the prefix wx, both 7 and ' 7 ' become wx:7.
 */
function idsWith(prefix: string, ids: unknown[]): string[] {
  return ids.flatMap((id) => {
    const text = String(id ?? '').trim()
    return text ? [`${prefix}:${text}`] : []
  })
}

/** Counts what the chats and the meet app have loaded; the size of the tally afterwards. */
export function syncAppReviewTally(
  userId: string,
  chatMessages: Record<string, readonly SeenMessage[]>,
  meetMessages: readonly SeenMessage[],
): number {
  const fromCharacters = meetMessages.filter(({ side }) => side === 'character')
  // Only an explicit false counts as not revealed; a message without the field counts as revealed.
  const meetIds = (isRevealed: boolean) =>
    idsWith(
      'jm',
      fromCharacters
        .filter(({ revealed }) => (revealed !== false) === isRevealed)
        .map(({ messageId }) => messageId),
    )
  const chatIds = Object.values(chatMessages)
    .flat()
    .filter(({ side }) => side === 'npc')
    .map(({ id }) => id)
  // Removal goes first: it makes room under the limit, and an id that occurs both hidden and
  // revealed ends up counted.
  removeAppReviewTallyIds(userId, meetIds(false))
  return addAppReviewTallyIds(userId, [...idsWith('wx', chatIds), ...meetIds(true)])
}

/**
 * Only builds the ids; the tally changes when they are passed to addAppReviewTallyIds or
 * removeAppReviewTallyIds.
 */
export function friendcircleNpcPostTallyIds(posts: { postId?: unknown; source?: unknown }[]): string[] {
  return idsWith(
    'fcp',
    posts.filter(({ source }) => source === 'npc_auto').map(({ postId }) => postId),
  )
}

export function friendcircleNpcCommentTallyIds(
  comments: { commentId?: unknown; source?: unknown }[],
): string[] {
  return idsWith(
    'fcc',
    comments.filter(({ source }) => source === 'npc').map(({ commentId }) => commentId),
  )
}
