/** What the voice picker hands back through the props of the page that opened it. */
export interface VoiceSelectionCommit {
  /**
   * Time in milliseconds when the commit was built; it tells one commit from the next and finds
   * the picker's waiter.
   */
  token: number
  voiceId: string | null
  /** Absent when the picker said nothing of it. */
  commonLanguage?: string | null
  kind: 'voice' | 'languageOnly'
  /** Of the page that asked, where several watch the same props. */
  ownerId: string | null
}

interface Waiter {
  settle: (ok: boolean) => void
  timer: ReturnType<typeof setTimeout>
}

/** An opener's answer to a commit that is meant for another page. */
export const VOICE_SELECTION_COMMIT_SKIP = 'skip'

const WAIT_MS = 45_000
/**
 * Picker promises still open, by token; an entry leaves when it is answered or its time is up.
 */
const waiters = new Map<number, Waiter>()

/**
 * ' a ' gives 'a'; blank text and values that aren't strings give null.
 */
const trimmedOrNull = (value: unknown): string | null => (typeof value === 'string' && value.trim()) || null

export function buildVoiceCommitProps(
  voiceId: string | null,
  options: { ownerId?: string | null; commonLanguage?: string | null } = {},
) {
  // The language key is set even when no language was given, so it reads back as null, not as
  // absent.
  return {
    voiceSelectionCommitToken: Date.now(),
    committedVoiceId: voiceId,
    committedCommonLanguage: trimmedOrNull(options.commonLanguage),
    voiceSelectionCommitKind: 'voice',
    voiceSetupOwnerId: trimmedOrNull(options.ownerId),
  }
}

export function buildLanguageOnlyCommitProps(language: string, ownerId?: string | null) {
  return {
    voiceSelectionCommitToken: Date.now(),
    committedVoiceId: null,
    committedCommonLanguage: trimmedOrNull(language),
    voiceSelectionCommitKind: 'languageOnly',
    voiceSetupOwnerId: trimmedOrNull(ownerId),
  }
}

export function emptyVoiceCommitProps() {
  // Token 0 makes the reader return null, so these props hold no commit.
  return {
    voiceSelectionCommitToken: 0,
    committedVoiceId: null,
    committedCommonLanguage: null,
    voiceSelectionCommitKind: null,
    voiceSetupOwnerId: null,
  }
}

export function readVoiceSelectionCommit(
  props: Readonly<Record<string, unknown>> | undefined,
): VoiceSelectionCommit | null {
  const token = Number(props?.voiceSelectionCommitToken ?? 0)
  // Missing props and tokens that aren't positive numbers, such as 'x' or 0, mean that there is no
  // commit.
  if (!props || !Number.isFinite(token) || token <= 0) return null
  const { committedVoiceId: voiceId = null, committedCommonLanguage: language } = props
  const isText = (value: unknown) => value === null || typeof value === 'string'
  if (!isText(voiceId) || !isText(language ?? null)) return null
  // An unknown kind counts as a voice.
  const kind = props.voiceSelectionCommitKind === 'languageOnly' ? 'languageOnly' : 'voice'
  const commonLanguage = trimmedOrNull(language)
  if (kind === 'languageOnly' && !commonLanguage) return null
  // The language is copied only if the props have its key, which keeps "not said" apart from
  // "none".
  return {
    token,
    voiceId: voiceId as string | null,
    ...('committedCommonLanguage' in props && { commonLanguage }),
    kind,
    ownerId: trimmedOrNull(props.voiceSetupOwnerId),
  }
}

/** For the picker: whether the page that asked has saved the choice. */
export function waitForVoiceSelectionCommit(token: number): Promise<boolean> {
  // An older waiter for the same token would lose its place in the map and never settle, so it is
  // answered with false first.
  resolveVoiceSelectionCommit(token, false)
  return new Promise((settle) => {
    const timer = setTimeout(() => resolveVoiceSelectionCommit(token, false), WAIT_MS)
    waiters.set(token, { settle, timer })
  })
}

/**
 * Both the timer and the page may call this; the first call settles the waiter and a later one
 * finds no entry.
 */
export function resolveVoiceSelectionCommit(token: number, ok: boolean): void {
  const waiter = waiters.get(token)
  if (!waiter) return
  clearTimeout(waiter.timer)
  waiters.delete(token)
  waiter.settle(ok)
}

export function newVoiceSetupOwnerId(): string {
  // The random part can be short: 0.5 is '0.i' in base 36, which is cut to 'i' and padded to
  // 'i00000'.
  return `${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`
}

/**
 * Two missing or blank ids don't match, so a commit without an owner isn't taken for one's own.
 */
export function sameNonEmptyId(a: unknown, b: unknown): boolean {
  const id = trimmedOrNull(a)
  return id !== null && id === trimmedOrNull(b)
}

/** Under which of the picker's tabs a voice is found. */
export function voiceSourceOf(
  voiceId: string | null | undefined,
  _officialVoices: readonly { voiceId: string }[],
  myVoices: readonly { voiceId: string }[],
): 'official' | 'mine' {
  // A voice that isn't among the user's own counts as official, and so does a null id.
  return myVoices.some((voice) => sameNonEmptyId(voice.voiceId, voiceId)) ? 'mine' : 'official'
}
