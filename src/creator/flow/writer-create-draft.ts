/*
 * Defines the stored form of an unfinished character and decides whether it holds anything worth
 * keeping. Reading trusts nothing in the storage: the JSON is parsed, checked and rebuilt, and a
 * draft without a usable profile counts as none. The keys contain the user id, so accounts on one
 * device don't see each other's drafts, and an empty id reads and writes nothing.
 * `hasWriterDraftChanges` compares a draft with the baseline, which holds what the form had filled
 * in by itself.
 */
import type { StructuredProfile } from '@/characters/data/character'
import { isDictionary, textOf } from '@/platform/read-values'
import type { KeyValueStorage } from '@/platform/storage'
import { normalizePersonalityDrafts, type PersonalityDrafts } from '../data/personality-drafts'
import type { CharacterCreateResult, PendingPersonalityDrafts } from '../use-tuijian-character-submit'

/** A character that exists, while the user's own texts haven't reached the account yet. */
export interface PendingHandoff extends CharacterCreateResult {
  /**
   * Required here, so code that has a handoff needn't ask again whether drafts are pending.
   */
  pendingPersonalityDrafts: PendingPersonalityDrafts
}

export interface WriterCreateDraft {
  displayName: string
  profile: StructuredProfile
  personalityDrafts?: PersonalityDrafts
  pendingHandoff?: PendingHandoff
  bondEnabled: boolean
  ttsVoiceId: string | null
}

/** What the form fills in by itself: no work of the user's. */
export const WRITER_DRAFT_BASELINE_KEYS = ['age', 'birthday', 'birth_year', 'zodiac', 'common_language']

export interface WriterDraftBaseline {
  profile: Record<string, string>
  ttsVoiceId: string | null
}

/**
 * Used when the caller names no default relationship, or an empty one.
 */
const USUAL_RELATIONSHIP = '恋人'

export const writerCreateDraftKey = (userId: string): string => `writer_create_draft_v1:${userId}`

export const creationAttemptKey = (userId: string): string => `${writerCreateDraftKey(userId)}:attempt`

/**
 * Brings text and numbers to one form for comparing: 1999 and ' 1999 ' both become '1999', while
 * NaN, null and objects become ''.
 */
export function normalizeDraftScalar(value: unknown): string {
  if (typeof value === 'string') return value.trim()
  return typeof value === 'number' && Number.isFinite(value) ? String(value) : ''
}

export function normalizePendingHandoff(value: unknown, userId: string): PendingHandoff | undefined {
  const pending = isDictionary(value) ? value.pendingPersonalityDrafts : null
  // The owner inside the handoff must match too, not just the key that it was stored under.
  if (!isDictionary(value) || !isDictionary(pending) || !userId || pending.ownerUserId !== userId)
    return undefined
  const drafts = normalizePersonalityDrafts(pending.drafts)
  const isOfAccount = pending.accountLibrary === true
  // With neither entries nor the account library mark nothing is left to hand over, so the draft
  // is read as an ordinary one.
  if (!drafts.entries.length && !isOfAccount) return undefined
  return {
    characterId: textOf(value.characterId),
    conversationLocalId: textOf(value.conversationLocalId),
    referencePhotoObjectKey: textOf(value.referencePhotoObjectKey) || null,
    referencePhotoSaved: value.referencePhotoSaved === true,
    pendingPersonalityDrafts: { ownerUserId: userId, drafts, ...(isOfAccount && { accountLibrary: true }) },
  }
}

export function readWriterCreateDraft(storage: KeyValueStorage, userId: string): WriterCreateDraft | null {
  if (!userId) return null
  let stored: unknown
  try {
    // A missing item is parsed as 'null' and fails the dictionary check below; broken JSON ends in
    // the `catch`. Both give null.
    stored = JSON.parse(storage.getItem(writerCreateDraftKey(userId)) ?? 'null')
  } catch {
    return null
  }
  if (!isDictionary(stored) || !isDictionary(stored.profile)) return null
  const personalityDrafts = normalizePersonalityDrafts(stored.personalityDrafts)
  const pendingHandoff = normalizePendingHandoff(stored.pendingHandoff, userId)
  // Optional parts are spread in only when they hold something: spreading 0 or undefined adds no
  // key. `bondEnabled` must be exactly true, so a draft without it reads as switched off.
  return {
    displayName: textOf(stored.displayName),
    profile: stored.profile,
    ...(personalityDrafts.entries.length && { personalityDrafts }),
    ...(pendingHandoff && { pendingHandoff }),
    bondEnabled: stored.bondEnabled === true,
    ttsVoiceId: typeof stored.ttsVoiceId === 'string' ? stored.ttsVoiceId : null,
  }
}

export function writeWriterCreateDraft(
  storage: KeyValueStorage,
  userId: string,
  draft: WriterCreateDraft,
): void {
  // A full storage throws here. The callers catch it, as they differ in what a failed save means.
  if (userId) storage.setItem(writerCreateDraftKey(userId), JSON.stringify(draft))
}

/** With what is noted of a completion and of a creation that may still run for it. */
export function clearWriterCreateDraft(storage: KeyValueStorage, userId: string): void {
  if (!userId) return
  storage.removeItem(writerCreateDraftKey(userId))
  storage.removeItem(`${writerCreateDraftKey(userId)}:detail-completion`)
  storage.removeItem(creationAttemptKey(userId))
}

export function buildWriterDraftBaseline(
  profile: StructuredProfile,
  ttsVoiceId: string | null,
): WriterDraftBaseline {
  // Normalised like the later comparison, so an age of 25 and a stored '25' don't count as a
  // change.
  const texts = WRITER_DRAFT_BASELINE_KEYS.map((key) => [key, normalizeDraftScalar(profile[key])])
  return { profile: Object.fromEntries(texts), ttsVoiceId }
}

/**
 * For fields outside the baseline. The default relationship, blank text, empty lists, null and
 * false are no work; a number is, even 0.
 */
function holdsWork(key: string, value: unknown, defaultRelationship: string): boolean {
  if (key === 'relationship') return !['', defaultRelationship].includes(normalizeDraftScalar(value))
  if (Array.isArray(value)) return value.length > 0
  if (typeof value === 'string') return value.trim() !== ''
  return value !== undefined && value !== null && value !== false
}

/** Whether anything would be lost. */
export function hasWriterDraftChanges(
  draft: WriterCreateDraft & { baseline?: WriterDraftBaseline | null; defaultRelationship?: string },
): boolean {
  const { profile, baseline, defaultRelationship } = draft
  if (draft.displayName.trim() || draft.personalityDrafts?.entries.length) return true
  // A switched-off bond counts as a choice of the user's, and a handoff as unfinished work, even
  // with an empty form.
  if (draft.pendingHandoff || !draft.bondEnabled) return true
  if (normalizeDraftScalar(draft.ttsVoiceId) !== normalizeDraftScalar(baseline?.ttsVoiceId)) return true
  // Baseline keys count when they differ from what the form filled in. Without a baseline they are
  // compared with '', so a prefilled birthday would then count as a change.
  return Object.entries(profile).some(([key, value]) =>
    WRITER_DRAFT_BASELINE_KEYS.includes(key)
      ? normalizeDraftScalar(value) !== (baseline?.profile[key] ?? '')
      : holdsWork(key, value, defaultRelationship || USUAL_RELATIONSHIP),
  )
}
