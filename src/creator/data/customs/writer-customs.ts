/*
 * Gives screens one library that combines the server's last answer with the user's unsent changes,
 * and brings those changes to the server in the background. A change is stored in the queue first,
 * then a drain sends the queue op by op, and each success replaces the stored library with the one
 * in the answer. Drains of one user run one after another. Pulls run beside them, and a revision
 * number keeps a late pull from overwriting what a drain has stored since.
 */
import { getSessionUserId } from '@/core/session/access'
import { newClientId } from '@/platform/client-ids'
import {
  applyPendingWriterCustomOps,
  libraryEntries,
  listOfKind,
  normalizeWriterCustomLibrary,
  withoutEntry,
  type CustomKind,
  type WriterCustomLibrary,
  type WriterCustomOp,
} from './custom-library'
import {
  compactWriterCustomOps,
  readPendingWriterCustomOps,
  readStoredLibrary,
  storeLibrary,
  storeOps,
  writerCustomOpKey,
} from './custom-ops'
import { fetchWriterCustoms, sendWriterCustomOp } from './custom-requests'
import { diffProfileCustoms, type ProfileCustomsInput } from './profile-customs'

/** Rises when a newer library is stored, so that an older answer doesn't replace it. */
const revisions = new Map<string, number>()
/**
 * The latest drain of each user, to which the next one is chained, so that two never send the same
 * op at the same time.
 */
const drains = new Map<string, Promise<unknown>>()
/**
 * The pull under way, shared by callers that ask for the same user meanwhile.
 */
let pull: { userId: string; result: Promise<boolean> } | null = null

const revisionOf = (userId: string) => revisions.get(userId) ?? 0

function storeNewer(userId: string, library: unknown): void {
  revisions.set(userId, revisionOf(userId) + 1)
  storeLibrary(userId, library)
}

/** What the server has said, with the changes that it doesn't know yet. */
export const readWriterCustomLibrary = (userId: string): WriterCustomLibrary =>
  applyPendingWriterCustomOps(
    readStoredLibrary(userId) ?? normalizeWriterCustomLibrary(null),
    readPendingWriterCustomOps(userId),
  )

/** True when every change reached the server. */
async function drainWriterCustomOps(userId: string): Promise<boolean> {
  // Refused ops are remembered for this run only, so the next drain offers them again.
  const held = new Set<string>()
  for (;;) {
    // Read anew in each round, since changes may be queued while a request is under way. Each
    // round removes an op, holds one or ends the loop.
    const ops = compactWriterCustomOps(readPendingWriterCustomOps(userId))
    storeOps(userId, ops)
    // Held by content and not by id: a refused update that the user rewrites has a new key and is
    // tried in this same run.
    const op = ops.find((each) => !held.has(writerCustomOpKey(each)))
    if (!op) return held.size === 0
    // Somebody else has signed in meanwhile; these go out when their own user is back.
    if (getSessionUserId() !== userId) return false
    const answer = await sendWriterCustomOp(op)
    // Ends the whole run, since what stopped this op, such as being offline, is likely to stop the
    // next one too.
    if (answer.status === 'retry') return false
    if (answer.status === 'hold') held.add(writerCustomOpKey(op))
    else settle(userId, op, 'library' in answer ? answer.library : undefined)
  }
}

function settle(userId: string, op: WriterCustomOp, library: unknown): void {
  // The queue may have changed during the request, so it is read again and only the op just sent
  // is taken out.
  const queue = readPendingWriterCustomOps(userId)
  const rest = queue.filter((each) => writerCustomOpKey(each) !== writerCustomOpKey(op))
  // Deleted while it was being added: the server has it now and must be told.
  const isStray = op.type === 'add' && rest.length === queue.length
  // If a delete is queued already, compacting merges the two into one.
  storeOps(userId, isStray ? compactWriterCustomOps([...rest, { type: 'delete', id: op.id }]) : rest)
  const stored = readStoredLibrary(userId)
  // Only a delete answered with 404 comes without a library. The entry is then taken out of the
  // stored copy, or it would show again once the delete has left the queue.
  if (library !== undefined) storeNewer(userId, library)
  else if (stored && libraryEntries(stored).some(({ id }) => id === op.id)) {
    storeNewer(userId, withoutEntry(stored, op.id))
  }
}

/** Stored at once, so that every screen shows it; then sent, after what is on its way already. */
async function submitWriterCustomOps(userId: string, ops: readonly WriterCustomOp[]): Promise<boolean> {
  if (!userId.trim()) return false
  const queue = readPendingWriterCustomOps(userId)
  if (!ops.length && !queue.length) return true
  // Happens before the first await, so a caller that reads the library right after the call sees
  // the change.
  if (ops.length) storeOps(userId, compactWriterCustomOps([...queue, ...ops]))
  const before = drains.get(userId) ?? Promise.resolve()
  // The catch keeps a failed drain from blocking those chained behind it.
  const drain = before.catch(() => undefined).then(() => drainWriterCustomOps(userId))
  drains.set(userId, drain)
  const isDrained = await drain.catch(() => false)
  if (!ops.length) return isDrained
  // Judges only the ops of this call: an older change that the server refuses does not make a new
  // one fail. An op that a later change displaced counts as gone too.
  const left = new Set(readPendingWriterCustomOps(userId).map(writerCustomOpKey))
  return !ops.some((op) => left.has(writerCustomOpKey(op)))
}

export async function addWriterCustom(
  userId: string,
  kind: CustomKind,
  id: string,
  text: string,
): Promise<boolean> {
  const entries = listOfKind(readWriterCustomLibrary(userId), kind)
  // Nothing is queued for an id or text that shows already, even if that entry is itself still
  // waiting to be sent.
  if (entries.some((entry) => entry.id === id || entry.text === text.trim())) return true
  return submitWriterCustomOps(userId, [{ type: 'add', id, kind, text }])
}

export const updateWriterCustom = (userId: string, id: string, text: string): Promise<boolean> =>
  submitWriterCustomOps(userId, [{ type: 'update', id, text }])

export async function deleteWriterCustom(userId: string, id: string): Promise<boolean> {
  // Looks at the combined library, so an entry whose add is still queued can be deleted as well.
  const isThere = libraryEntries(readWriterCustomLibrary(userId)).some((entry) => entry.id === id)
  return isThere ? submitWriterCustomOps(userId, [{ type: 'delete', id }]) : true
}

/**
 * With no new ops the result speaks for the whole queue, and is true at once when that is empty.
 */
export const flushWriterCustomOps = (userId: string): Promise<boolean> => submitWriterCustomOps(userId, [])

/** Keeps what a finished profile holds in its user's own words. */
export const saveProfileCustomsToLibrary = (userId: string, input: ProfileCustomsInput): Promise<boolean> =>
  submitWriterCustomOps(userId, diffProfileCustoms(readWriterCustomLibrary(userId), input, newClientId))

export function pullWriterCustomLibrary(userId = getSessionUserId()): Promise<boolean> {
  if (!userId) return Promise.resolve(false)
  if (pull?.userId === userId) return pull.result
  // Noted before the request goes out, and compared when the answer is there.
  const revision = revisionOf(userId)
  const mine = {
    userId,
    result: fetchWriterCustoms().then((answer) => {
      // A pull for another user may have taken the place meanwhile, and must not be cleared by
      // this one.
      if (pull === mine) pull = null
      if (answer.status !== 'ok') return false
      // If a drain stored a library in between, that one stays; the pull still succeeds, because
      // there is a library to show.
      if (revisionOf(userId) === revision) storeLibrary(userId, answer.library)
      return true
    }),
  }
  pull = mine
  return mine.result
}

export function ensureWriterCustomLibrary(userId = getSessionUserId()): Promise<boolean> {
  // A stored library is enough, even an empty one; it isn't refreshed here.
  if (userId && readStoredLibrary(userId)) return Promise.resolve(true)
  return pullWriterCustomLibrary(userId)
}
