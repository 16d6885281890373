/*
 * Describes the story data and turns the server's loose JSON into it. The readers prefer a default
 * to an error: a missing text, number or list gets an empty value, so the code behind them need
 * not check again. Rounds, participants and session summaries are the exception, as their fields
 * are taken on trust in the declared types.
 */
import { isDictionary, listOf, textOf, trimmedText } from '@/platform/read-values'

type Json = Record<string, unknown>

/** An opening that the server proposes. */
export interface StorySceneCandidate {
  candidateId: string
  slotIndex: number
  shortTitle: string
  bodyText: string
}

export interface StoryOption {
  optionKey: string
  optionText: string
  sortOrder: number
}

/** Somebody who can be in a story. */
export interface StoryCharacterRow {
  character_id: string
  display_name: string
  character_type: string
  avatar_object_key: string | null
  avatar_url: string | null
  role_setting: string
  eligible_source?: 'wechat_friend'
}

export interface StoryGenreTag {
  id: string
  name: string
  category: string
  sortOrder: number
}

/** What the server is writing now. */
export interface StoryGenerationStatus {
  status: 'running' | 'failed' | null
  retryable: boolean
  roundIndex?: number | null
  round?: number | null
}

export interface StorySessionSummary {
  sessionId: string
  sceneTitle?: string
  genreTags?: string[]
  initiatorName?: string
  /** `active` while it can go on. */
  status: string
}

export interface StoryRound {
  roundIndex: number
  roundId: string
  assistantBody: string
  options: StoryOption[]
  /** Null while the user has not chosen. */
  selectedOptionKey: string | null
  isEnding: boolean
}

export interface StoryParticipant {
  role: 'initiator' | 'peer'
  displayName: string
}

export interface StorySessionDetail {
  session: { status?: string }
  participants: StoryParticipant[]
  /** Null until an opening was chosen. */
  scene: { short_title?: string } | null
  rounds: StoryRound[]
  /** The whole story so far. */
  scrollBody: string
  currentGeneration: StoryGenerationStatus
}

/**
 * One object shared by the reset state and the readers, so it must be replaced and never changed
 * in place.
 */
export const NO_GENERATION: StoryGenerationStatus = { status: null, retryable: false }

/**
 * Does not convert: the text `'2'` gives 0, not 2.
 */
const numberOf = (value: unknown): number => (typeof value === 'number' ? value : 0)
const numberOrNull = (value: unknown): number | null => (typeof value === 'number' ? value : null)
/**
 * Only null and undefined turn into empty text, so an id sent as the number 0 is kept as `'0'`.
 */
const shown = (value: unknown): string => (value === undefined || value === null ? '' : String(value))

/**
 * Lets through just the two known states and a literal `true`: `{ status: 'done', retryable:
 * 'true' }` reads as no generation, not retryable, with both round numbers null.
 */
export function normalizeStoryGenerationStatus(value: unknown): StoryGenerationStatus {
  if (!isDictionary(value)) return NO_GENERATION
  const { status, retryable, roundIndex, round } = value
  return {
    status: status === 'running' || status === 'failed' ? status : null,
    retryable: retryable === true,
    roundIndex: numberOrNull(roundIndex),
    round: numberOrNull(round),
  }
}

/**
 * `Object(row)` makes an empty object of null, so a broken row becomes a character with blank
 * fields and does not throw. Blank avatar values become null.
 */
export function normalizeStoryCharacter(row: unknown): StoryCharacterRow {
  const raw = Object(row) as Json
  return {
    character_id: shown(raw.character_id),
    display_name: shown(raw.display_name),
    character_type: shown(raw.character_type),
    avatar_object_key: shown(raw.avatar_object_key).trim() || null,
    avatar_url: trimmedText(raw.avatar_url) || null,
    role_setting: shown(raw.role_setting),
    ...(raw.eligible_source === 'wechat_friend' && { eligible_source: 'wechat_friend' }),
  }
}

/**
 * `numberOrNull` lets a real 0 win over the older key: `sortOrder` 0 with `sort_order` 5 gives 0,
 * a missing `sortOrder` gives 5, and neither gives 0.
 */
export function readGenreTag(tag: unknown): StoryGenreTag {
  const { id, name, category, sortOrder, sort_order: older } = Object(tag) as Json
  return {
    id: shown(id),
    name: shown(name),
    category: shown(category),
    sortOrder: numberOrNull(sortOrder) ?? numberOf(older),
  }
}

/** Commands say `candidateId`, the server's list `candidate_id`. */
export function readSceneCandidates(rows: unknown): StorySceneCandidate[] {
  // Rows that are not objects are dropped, but one without an id is kept. The order is the
  // server's.
  return listOf(rows)
    .filter(isDictionary)
    .map((row) => ({
      candidateId: textOf(row.candidateId ?? row.candidate_id),
      slotIndex: numberOf(row.slotIndex ?? row.slot_index),
      shortTitle: textOf(row.shortTitle ?? row.short_title),
      bodyText: textOf(row.bodyText ?? row.body_text),
    }))
}

/**
 * An option without a key is dropped, as the key is what a choice sends back. The rest are sorted
 * in a new array, the given one staying as it was, and equal `sortOrder` values keep their order.
 */
export function readOptions(options: unknown): StoryOption[] {
  return listOf(options)
    .filter(isDictionary)
    .map((option) => ({
      optionKey: textOf(option.optionKey),
      optionText: textOf(option.optionText),
      sortOrder: numberOf(option.sortOrder),
    }))
    .filter(({ optionKey }) => optionKey)
    .sort((a, b) => a.sortOrder - b.sortOrder)
}

/**
 * A missing session becomes `{}`, which does not count as ended, and a missing scene becomes null,
 * which means that no opening was chosen. Options become a list but, unlike in `readOptions`, are
 * neither filtered nor sorted.
 */
export function readSessionDetail(body: Json): StorySessionDetail {
  return {
    session: isDictionary(body.session) ? body.session : {},
    participants: listOf(body.participants) as StoryParticipant[],
    scene: isDictionary(body.scene) ? body.scene : null,
    rounds: (listOf(body.rounds) as StoryRound[]).map((round) => ({
      ...round,
      options: listOf(round.options) as StoryOption[],
    })),
    scrollBody: textOf(body.scrollBody),
    currentGeneration: normalizeStoryGenerationStatus(body.currentGeneration),
  }
}
