/*
 * Keeps two JSON records per user in local storage: the library as the server last gave it, and
 * the queue of changes still to be sent. Both are checked when read, so a malformed op drops out
 * of the queue instead of being sent. Callers compact a queue before storing it, and compare ops
 * by their key to tell whether two are the same change.
 */
import { isDictionary, listOf } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'
import {
  CUSTOM_KINDS,
  normalizeWriterCustomLibrary,
  validCustomText,
  type WriterCustomLibrary,
  type WriterCustomOp,
} from './custom-library'

const storage = new LocalStorageAdapter()
const libraryKey = (userId: string) => `writer_custom_server_v1:${encodeURIComponent(userId)}`
const opsKey = (userId: string) => `writer_custom_ops_pending_v1:${encodeURIComponent(userId)}`

/**
 * Ops read back from JSON are new objects each time, so they are compared by content. Two updates
 * of one id with different texts have different keys, and settling the first leaves the second
 * queued.
 */
export const writerCustomOpKey = (op: WriterCustomOp): string =>
  (op.type === 'add'
    ? [op.type, op.kind, op.id, op.text]
    : op.type === 'update'
      ? [op.type, op.id, op.text]
      : [op.type, op.id]
  ).join('\0')

function isValidOp(op: unknown): op is WriterCustomOp {
  if (!isDictionary(op) || typeof op.id !== 'string') return false
  // An update carries no kind, so its text is held to the rules for personality.
  if (op.type === 'update') return validCustomText('personality', op.text) !== ''
  if (!op.id.trim()) return false
  const kind = CUSTOM_KINDS.find((each) => each === op.kind)
  return op.type === 'delete' || (op.type === 'add' && !!kind && validCustomText(kind, op.text) !== '')
}

function readJson(key: string): unknown {
  try {
    // A missing key parses to null, the same result as malformed JSON gives below.
    return JSON.parse(storage.getItem(key) ?? 'null')
  } catch {
    return null
  }
}

/** What the server last said; null when it was never asked. */
export function readStoredLibrary(userId: string): WriterCustomLibrary | null {
  const stored = readJson(libraryKey(userId))
  return stored === null ? null : normalizeWriterCustomLibrary(stored)
}

export function storeLibrary(userId: string, library: unknown): void {
  storage.setItem(libraryKey(userId), JSON.stringify(normalizeWriterCustomLibrary(library)))
}

export const readPendingWriterCustomOps = (userId: string): WriterCustomOp[] =>
  userId.trim() ? listOf(readJson(opsKey(userId))).filter(isValidOp) : []

export function storeOps(userId: string, ops: readonly WriterCustomOp[]): void {
  if (ops.length) storage.setItem(opsKey(userId), JSON.stringify(ops))
  else storage.removeItem(opsKey(userId))
}

/** Of the changes to one entry only the last counts; one that is deleted again is never added. */
export function compactWriterCustomOps(ops: readonly WriterCustomOp[]): WriterCustomOp[] {
  // An add stays in front of later updates, since only it carries the kind: add, update 1, update
  // 2 becomes add, update 2. A later delete removes the add but stays itself, because the server
  // may already have the entry.
  return ops.filter((op, at) => {
    const later = ops.slice(at + 1).filter(({ id }) => id === op.id)
    return op.type === 'add'
      ? !later.some(({ type }) => type === 'delete')
      : !later.some(({ type }) => type !== 'add')
  })
}
