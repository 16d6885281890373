import { LocalStorageAdapter } from '@/platform/storage'
import type { LetterPhotoRef, LetterSendInput } from '../data/letter-records'
import type { CapsuleMode } from './capsule/capsule-rules'

/** A sending without a definite answer: it is repeated with the same id until there is one. */
export interface LetterPendingSend {
  id: string
  input: LetterSendInput
}

export interface LetterComposeDraft {
  textColor: string
  photo: LetterPhotoRef | null
  body: string
  signature: string
  tierKey: string
  envelopeKey: string
  paperKey: string
  fontKey: string
  deliverAt: string
  ageSide?: 'past' | 'future'
  targetAge: number | null
  pending: LetterPendingSend | null
}

const store = new LocalStorageAdapter()

export function letterDraftKey(
  userId: string,
  maskCharacterId: string,
  peerCharacterId: string,
  replyTo: string,
  typeKey: string,
  mode: CapsuleMode = 'now',
): string {
  const isAcrossTime = typeKey === 'time_capsule' && !replyTo && mode !== 'now'
  const type = replyTo ? '' : typeKey
  const parts = [userId, maskCharacterId, peerCharacterId, replyTo, type, ...(isAcrossTime ? [mode] : [])]
  return `cw:letter-draft:v1:${JSON.stringify(parts)}`
}

/** What was kept may be anything; each field is checked by whoever takes it. */
export function readLetterDraft(key: string): Record<string, unknown> {
  try {
    const draft: unknown = JSON.parse(store.getItem(key) ?? '{}')
    return typeof draft === 'object' && draft !== null && !Array.isArray(draft)
      ? (draft as Record<string, unknown>)
      : {}
  } catch {
    return {}
  }
}

/** False when the store has failed. */
export function writeLetterDraft(key: string, draft: LetterComposeDraft | null): boolean {
  try {
    if (draft) store.setItem(key, JSON.stringify(draft))
    else store.removeItem(key)
    return true
  } catch {
    return false
  }
}
