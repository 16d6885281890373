import type { StructuredProfile } from '@/characters/data/character'
import { clampDisplayName } from '@/characters/data/profile-limits'
import type { CultivationType } from '@/characters/life/data/bond-mode'
import { getSessionUserId } from '@/core/session/access'
import { forgetWith } from '@/core/session/forgetting'
import { isDictionary, textOf, trimmedText } from '@/platform/read-values'
import { SessionStorageAdapter } from '@/platform/storage'

/** By the step's key. */
export type AiAnswers = Record<string, string | string[]>

/** How far somebody has come: being asked about, written, or failed at. */
export interface AiCreateDraft {
  mode: 'wizard' | 'preview' | 'failed'
  stepIndex: number
  answers: AiAnswers
  /** The server's. */
  draftId: string | null
  draftDisplayName: string
  draftStructuredProfile: StructuredProfile
  wizardEditorTemplateKey: string
  ttsVoiceId: string | null
  cultivationType: CultivationType
}

const KEY = 'tuijian_ai_create_draft_v1'
const storage = new SessionStorageAdapter()

export const emptyAiCreateDraft = (): AiCreateDraft => ({
  mode: 'wizard',
  stepIndex: 0,
  answers: {},
  draftId: null,
  draftDisplayName: '',
  draftStructuredProfile: {},
  wizardEditorTemplateKey: '',
  ttsVoiceId: null,
  cultivationType: null,
})

const isAnswer = (value: unknown): value is string | string[] =>
  typeof value === 'string' || (Array.isArray(value) && value.every((each) => typeof each === 'string'))

export function readAiCreateDraft(stored: unknown): AiCreateDraft | null {
  if (!isDictionary(stored)) return null
  const { mode, stepIndex, answers, draftStructuredProfile } = stored
  return {
    mode: mode === 'preview' || mode === 'failed' ? mode : 'wizard',
    stepIndex: Number.isInteger(stepIndex) && Number(stepIndex) >= 0 ? Number(stepIndex) : 0,
    answers: isDictionary(answers)
      ? Object.fromEntries(
          Object.entries(answers).flatMap(([key, value]) => (isAnswer(value) ? [[key, value]] : [])),
        )
      : {},
    draftId: trimmedText(stored.draftId) || null,
    draftDisplayName: clampDisplayName(textOf(stored.draftDisplayName)),
    draftStructuredProfile: isDictionary(draftStructuredProfile) ? { ...draftStructuredProfile } : {},
    wizardEditorTemplateKey: textOf(stored.wizardEditorTemplateKey),
    ttsVoiceId: trimmedText(stored.ttsVoiceId) || null,
    cultivationType: stored.cultivationType === 'cultivate' ? 'cultivate' : null,
  }
}

/** A full or forbidden store leaves the draft in memory. */
function ignoringFailure<Answer>(work: () => Answer): Answer | null {
  try {
    return work()
  } catch {
    return null
  }
}

let kept: Record<string, unknown> | null | undefined
let avatar: File | null = null
/** Between opening the page and making or giving up somebody. */
let isOpen = false

function load(): Record<string, unknown> | null {
  const stored = ignoringFailure((): unknown => JSON.parse(storage.getItem(KEY) ?? 'null'))
  if (!isDictionary(stored)) return null
  const { userId = getSessionUserId() } = stored
  return userId === getSessionUserId() ? stored : null
}

/** What the page holds outlives it, until somebody was made of it or the user leaves for good. */
export const aiCreateSession = {
  /** `isLegacy`: written before bond mode had a step of its own, which moves the later ones. */
  open(): { draft: AiCreateDraft | null; isLegacy: boolean } {
    isOpen = true
    kept = kept === undefined ? load() : kept
    return { draft: readAiCreateDraft(kept), isLegacy: !!kept && !('cultivationType' in kept) }
  },
  save(changes: Partial<AiCreateDraft>): void {
    if (!isOpen) return
    kept = { ...emptyAiCreateDraft(), ...kept, ...changes, userId: getSessionUserId(), updatedAt: Date.now() }
    const text = JSON.stringify(kept)
    kept = JSON.parse(text) as Record<string, unknown>
    ignoringFailure(() => storage.setItem(KEY, text))
  },
  clear(): void {
    isOpen = false
    kept = null
    avatar = null
    ignoringFailure(() => storage.removeItem(KEY))
  },
  /** Kept in memory only. */
  get avatar(): File | null {
    return avatar
  },
  set avatar(file: File | null) {
    avatar = file
  },
}
forgetWith('user', () => aiCreateSession.clear())
