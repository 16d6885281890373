/*
 * Keeps half-filled forms in key-value storage, one entry for each conversation and form, and
 * remembers that the intro was seen. Writing stamps the time; reading checks the entry and removes
 * it when it is too old, broken or empty. Storage calls and parsing run through one helper that
 * turns an exception into undefined, so a failing storage looks like an empty one to the panel.
 */
import { trimmedText } from '@/platform/read-values'
import type { KeyValueStorage } from '@/platform/storage'
import { normalizeRepeat, type ReminderRepeat } from './reminder-wording'

/** The commands for which the user fills in a form. */
export const COMMAND_FORMS = ['memory_suppression', 'remind_me'] as const
export type CommandForm = (typeof COMMAND_FORMS)[number]

/** What stands in a form. Only a reminder has a time. */
export interface CommandDraft {
  text: string
  plannedAt: string | null
  repeat: ReminderRepeat
}

const PREFIX = 'rerazozivuriv.small_command.draft.v1:'
const INTRO = 'rerazozivuriv.small_command.intro_v2'
const LIFETIME_MS = 30 * 60_000

export const emptyDraft = (): CommandDraft => ({ text: '', plannedAt: null, repeat: 'none' })

/**
 * A chosen time or repeat is worth keeping even while the text is blank.
 */
export const isMeaningfulDraft = ({ text, plannedAt, repeat }: CommandDraft): boolean =>
  text.trim() !== '' || plannedAt !== null || repeat !== 'none'

/** The forms that a user left half filled in, by conversation. A phone without storage keeps none. */
export function smallCommandDrafts(storage: KeyValueStorage, now: () => number = Date.now) {
  const keyOf = (conversationId: string, form: CommandForm) =>
    `${PREFIX}${conversationId}${form === 'memory_suppression' ? '' : `:${form}`}`

  function clear(conversationId: string, form: CommandForm): void {
    attempt(() => storage.removeItem(keyOf(conversationId, form)))
  }

  return {
    clear,
    read(conversationId: string, form: CommandForm): CommandDraft | null {
      const stored = conversationId && attempt(() => storage.getItem(keyOf(conversationId, form)))
      if (!stored) return null
      const draft = parseDraft(stored, now())
      if (!draft) clear(conversationId, form)
      return draft
    },
    write(conversationId: string, form: CommandForm, { text, plannedAt, repeat }: CommandDraft): void {
      if (!conversationId) return
      // parseDraft accepts nothing without a numeric updatedAt and the lastView 'form', so these
      // two have to be written along.
      const stored = { terms: [], draft: text, plannedAt, repeat, lastView: 'form', updatedAt: now() }
      attempt(() => storage.setItem(keyOf(conversationId, form), JSON.stringify(stored)))
    },
    // When storage throws, the intro counts as seen; otherwise it would come up at each visit.
    isIntroSeen: (): boolean => attempt(() => storage.getItem(INTRO) === '1') ?? true,
    markIntroSeen: (): void => void attempt(() => storage.setItem(INTRO, '1')),
  }
}

function parseDraft(stored: string, now: number): CommandDraft | null {
  const raw = attempt(() => JSON.parse(stored) as Record<string, unknown> | null)
  // Age is counted from the last write, and exactly 30 minutes still passes.
  const isFresh = typeof raw?.updatedAt === 'number' && now - raw.updatedAt <= LIFETIME_MS
  if (!isFresh || raw.lastView !== 'form') return null
  // The trimmed value only tells whether there is text; the field gets it back as it was typed,
  // spaces included.
  const written = trimmedText(raw.draft) ? String(raw.draft) : ''
  const topics = Array.isArray(raw.terms) ? raw.terms.map(trimmedText) : []
  const draft = {
    text: written || topics.find(Boolean) || '',
    plannedAt: trimmedText(raw.plannedAt) || null,
    repeat: normalizeRepeat(raw.repeat),
  }
  return isMeaningfulDraft(draft) ? draft : null
}

function attempt<T>(work: () => T): T | undefined {
  try {
    return work()
  } catch {
    return undefined
  }
}
