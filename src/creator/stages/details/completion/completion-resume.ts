import { isDictionary, textOf } from '@/platform/read-values'
import { SessionStorageAdapter, type KeyValueStorage } from '@/platform/storage'

/** A job that the server is working on, for a page that is loaded again. */
export interface DetailCompletionResume {
  id: string
  /** Its answer takes the place of all that was written. */
  replace: boolean
}

/** What is written of a character that isn't made yet. */
const draftKey = (userId: string): string => `writer_create_draft_v1:${userId}`
export const detailCompletionResumeKey = (userId: string): string => `${draftKey(userId)}:detail-completion`

export const isCharacterStillWritten = (userId: string): boolean =>
  readText(new SessionStorageAdapter(), draftKey(userId)) !== ''

export function readDetailCompletionResume(
  userId: string,
  store: KeyValueStorage = new SessionStorageAdapter(),
): DetailCompletionResume {
  const kept = readText(store, detailCompletionResumeKey(userId))
  try {
    const record: unknown = kept.startsWith('{') ? JSON.parse(kept) : null
    if (isDictionary(record) && textOf(record.id))
      return { id: textOf(record.id), replace: record.replace === true }
  } catch {
    // An id may begin like a record.
  }
  return { id: kept, replace: false }
}

/** Without an id nothing is left to resume. A store that refuses costs only the resumption. */
export function writeDetailCompletionResume(
  userId: string,
  { id, replace }: DetailCompletionResume,
  store: KeyValueStorage = new SessionStorageAdapter(),
): void {
  const key = detailCompletionResumeKey(userId)
  try {
    if (id) store.setItem(key, replace ? JSON.stringify({ id, replace }) : id)
    else store.removeItem(key)
  } catch (error) {
    console.debug('[cw-create] completion not kept', error)
  }
}

function readText(store: KeyValueStorage, key: string): string {
  try {
    return store.getItem(key) ?? ''
  } catch {
    return '' // as if nothing were kept
  }
}
