import type { StructuredProfile } from '@/characters/data/character'
import { sessionUserId } from '@/core/session/access'
import { callOutcome } from '@/platform/call-outcome'
import { newClientId } from '@/platform/client-ids'
import { isDictionary, textOf } from '@/platform/read-values'
import { SessionStorageAdapter } from '@/platform/storage'
import { creationAttemptKey } from './writer-create-draft'

interface Written {
  displayName: string
  structuredProfile: StructuredProfile
}

/**
 * Under which id a character is asked for. An answer may have been lost with the page: whoever asks for the same
 * character again, also after a reload, asks under the same id and gets the one that was made.
 */
export function attemptIdFor(written: Written, storage = new SessionStorageAdapter()): string {
  const key = creationAttemptKey(sessionUserId.value)
  const content = JSON.stringify([written.displayName, written.structuredProfile])
  try {
    const kept: unknown = JSON.parse(storage.getItem(key) ?? 'null')
    if (isDictionary(kept) && kept.content === content && textOf(kept.id)) return textOf(kept.id)
    const id = newClientId()
    storage.setItem(key, JSON.stringify({ id, content }))
    return id
  } catch {
    return newClientId() // a store that refuses costs only what a reload would need
  }
}

/** The server has said no: the next try is another one. */
export function endRefusedAttempt(error: unknown): void {
  if (callOutcome(error) === 'refused')
    new SessionStorageAdapter().removeItem(creationAttemptKey(sessionUserId.value))
}
