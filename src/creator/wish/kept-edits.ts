import type { StructuredProfile } from '@/characters/data/character'
import { getSessionUserId } from '@/core/session/access'
import { isDictionary, textOf } from '@/platform/read-values'
import { SessionStorageAdapter } from '@/platform/storage'

/** What the user has changed of somebody whom a wish brought. */
interface WishEdits {
  displayName: string
  profile: StructuredProfile
  ttsVoiceId: string | null
  isBondOn: boolean
}

const storage = new SessionStorageAdapter()
const keyOf = (draftId: string) => `corvane.wishEdits.v1:${getSessionUserId()}:${draftId}`

/** They outlive a reload; the rest of the person is the server's. */
export function keepWishEdits(draftId: string, edits: WishEdits): void {
  try {
    storage.setItem(keyOf(draftId), JSON.stringify(edits))
  } catch {
    // the page itself still holds them
  }
}

export function keptWishEdits(draftId: string): WishEdits | null {
  try {
    const kept: unknown = JSON.parse(storage.getItem(keyOf(draftId)) ?? 'null')
    if (!isDictionary(kept) || !isDictionary(kept.profile)) return null
    return {
      displayName: textOf(kept.displayName),
      profile: kept.profile,
      ttsVoiceId: textOf(kept.ttsVoiceId) || null,
      isBondOn: kept.isBondOn === true,
    }
  } catch {
    return null
  }
}

export const dropWishEdits = (draftId: string): void => storage.removeItem(keyOf(draftId))
