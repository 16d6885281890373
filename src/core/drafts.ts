import { effectScope, watch, type Ref } from 'vue'
import { isDictionary } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'
import { getSessionUserId } from './session/access'
import { isStillThem, stateOf } from './session/forgetting'

const KEY_PREFIX = 'corvane.drafts.v1:'
const KEPT = 200

const storage = new LocalStorageAdapter()

/** The user's half-written texts by the place for which they are meant, the latest last. */
const drafts = stateOf('user', () => readAll(getSessionUserId()))

export function draftOf(place: string): string {
  return drafts.value[place] ?? ''
}

/** The fields of a half-filled form, which was kept as JSON. None if it can't be read. */
export function formDraftOf<Form extends object>(place: string): Partial<Form> {
  try {
    const fields: unknown = JSON.parse(draftOf(place) || '{}')
    return isDictionary(fields) ? (fields as Partial<Form>) : {}
  } catch {
    return {}
  }
}

export function saveDraft(place: string, text: string): void {
  if (!place || draftOf(place) === text) return
  const { [place]: _former, ...others } = drafts.value
  const kept = Object.entries(others).slice(1 - KEPT)
  drafts.value = Object.fromEntries(text.trim() ? [...kept, [place, text]] : kept)
  const userId = getSessionUserId()
  if (!userId) return
  try {
    storage.setItem(KEY_PREFIX + userId, JSON.stringify(drafts.value))
  } catch {
    // Without storage it lasts as long as the page.
  }
}

/**
 * Keeps a field's text until it is sent or emptied, over going back, a reload and a new version. '' is a place that
 * isn't known yet. Returns what puts the kept text back into a field that was cleared for another reason.
 */
export function useDraft(text: Ref<string>, place: () => string): () => void {
  let open = ''
  function restore(): void {
    open = ''
    text.value = draftOf(place())
    open = place()
  }
  restore()
  watch(
    place,
    (now, before) => {
      if (before || !text.value) return restore()
      open = now
      saveDraft(now, text.value)
    },
    { flush: 'sync' },
  )
  const isStillHere = isStillThem('user')
  const keep = (now: string): void => void (isStillHere() && saveDraft(open, now))
  // What is sent, or comes back unsent, after its page has closed counts as well.
  effectScope(true).run(() => watch(text, keep, { flush: 'sync' }))
  return restore
}

function readAll(userId: string): Readonly<Record<string, string>> {
  try {
    const stored: unknown = JSON.parse(storage.getItem(KEY_PREFIX + userId) ?? '{}')
    if (!isDictionary(stored)) return {}
    const texts = Object.entries(stored).filter(
      (entry): entry is [string, string] => typeof entry[1] === 'string',
    )
    return Object.fromEntries(texts)
  } catch {
    return {} // no storage, or nothing that can be read
  }
}
