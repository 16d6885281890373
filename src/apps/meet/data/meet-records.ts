/*
 * Defines the shapes of the meeting's data and reads them out of unchecked JSON. Small helpers
 * turn a value of the wrong type into null, undefined or an empty list, and the larger readers are
 * put together from them. An entry that lacks what it can't do without, such as a known side or a
 * session id, becomes null and is filtered out of its list. Code behind these readers can thus
 * rely on the types without checking again.
 */
import { isDictionary, listOf, textOf, trimmedText } from '@/platform/read-values'

type Json = Record<string, unknown>

export type MeetSide = 'user' | 'character' | 'narration'

/** A line as the server sends it. A field that it may leave out is missing then, unlike one that is null. */
export interface MeetMessageDto {
  messageId: string
  /**
   * Undefined unless the server sent a finite number, so a reader of it needs a fallback.
   */
  round?: number
  displayOrder?: number
  side: MeetSide
  characterId: string | null
  characterName: string | null
  characterAvatarUrl: string | null
  text: string
  zhTranslation?: string | null
  canRequestZhTranslation?: boolean
  voiceUrl?: string | null
  requiresLanguageGate: boolean
  languageGateStatus?: string
  languageGateRefreshAt?: string
  createdAt?: string
}

export interface MeetPerson {
  characterId: string
  name: string
  avatarUrl: string | null
}

export interface MeetFriendCandidate extends MeetPerson {
  kind: 'friend'
}

export interface MeetGroupCandidate {
  kind: 'group'
  groupId: string
  name: string
  members: MeetPerson[]
}

export type MeetCandidate = MeetFriendCandidate | MeetGroupCandidate

export interface MeetSessionSummary {
  sessionId: string
  /** `active` while it runs. */
  status: string
  characterIds: string[]
  maskCharacterName: string | null
  /** In the order of `characterIds`. */
  participantNames: string[]
  participants: MeetPerson[]
  displayTitle: string | null
  backgroundUrl: string | null
  createdAt: string
  totalRounds: number
}

export type MeetTarget =
  | { kind: 'friend'; characterId: string }
  | { kind: 'friends'; characterIds: string[] }
  | { kind: 'group'; groupId: string }

/** Whom the user is about to meet, while the place is still open. */
export interface MeetPendingCreate {
  target: MeetTarget
  /** `external` when another app asked: backing out leads there again. */
  entry: 'app' | 'external'
  labelNames?: string[]
}

export interface MeetGenerationStatus {
  /**
   * Null means that nothing is being written and nothing failed; an unknown status is read as null
   * too.
   */
  status: 'running' | 'failed' | null
  retryable: boolean
  generationId: string | null
  /**
   * The type allows nothing but null, and the reader sets that whatever the server sends.
   */
  preview: null
  round?: number | null
  roundIndex?: number | null
  /** `plot_event` when something happens by itself. */
  reason?: string | null
}

/**
 * One shared object: copy it by spreading, since a change in place would show up in every empty
 * status made later.
 */
export const NO_MEET_GENERATION: MeetGenerationStatus = {
  status: null,
  retryable: false,
  generationId: null,
  preview: null,
}

export interface MeetMessagesResponse {
  /** Oldest first. */
  messages: MeetMessageDto[]
  hasMoreOlder: boolean
  currentGeneration: MeetGenerationStatus
  backgroundUrl: string | null
  sceneNameSnapshot: string | null
  sceneDescriptionSnapshot: string | null
  sceneImageUrl: string | null
  /** Missing when the server didn't say. */
  displayTitle?: string | null
  /**
   * Missing unless the server sent a list; an empty list means that it held no filled name.
   */
  participantNames?: string[]
}

/** Of the generation that the server saw last: what it answers, what started it, what it made. */
export interface MeetGenerationReport {
  currentGeneration: MeetGenerationStatus
  observedUserMessageId: string | null
  observedGenerationFactId: string | null
  observedGenerationClientEventId: string | null
  observedGenerationTicketId: string | null
  observedNpcMessageId: string | null
  observedUserRound: number | null
  observedNpcRound: number | null
}

export interface MeetScene {
  sceneId: string
  name: string
  description: string
  imageUrl: string | null
  /** Handed back unchanged when the picture stays. */
  imageObjectKey: string | null
}

export interface MeetScenePage {
  items: MeetScene[]
  total: number
  limit: number
  offset: number
  hasMore: boolean
  maxPerMask: number
}

export interface MeetSceneDescribeQuota {
  freeLimit: number
  freeRemaining: number
  willCharge: boolean
}

export interface MeetSceneDescribeResult extends MeetSceneDescribeQuota {
  description: string
  charged: boolean
}

export interface MeetCompanionStatus {
  status: 'ready' | 'pending' | 'failed' | 'idle'
  zhTranslation: string | null
}

/**
 * Lets an empty string through, unlike the two helpers below, which turn blank text into null.
 */
const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null)
/**
 * Blank text becomes null, but filled text is handed on untrimmed, so ids stay as the server wrote
 * them.
 */
const filledOrNull = (value: unknown): string | null => (trimmedText(value) ? textOf(value) : null)
const trimmedOrNull = (value: unknown): string | null => trimmedText(value) || null
/**
 * Lets 2.5 through, which the next helper turns into null.
 */
const numberOrNull = (value: unknown): number | null => (typeof value === 'number' ? value : null)
const integerOrNull = (value: unknown): number | null => (Number.isInteger(value) ? (value as number) : null)
/**
 * Gives undefined rather than null, which suits optional fields and a default after `??`.
 */
const finite = (value: unknown): number | undefined =>
  typeof value === 'number' && Number.isFinite(value) ? value : undefined
const textsOf = (value: unknown): string[] =>
  listOf(value).filter((each): each is string => typeof each === 'string')
/**
 * Blank texts are left out, but the others aren't trimmed; a caller that needs trimmed ones does
 * it itself.
 */
export const filledTextsOf = (value: unknown): string[] => textsOf(value).filter((text) => text.trim())

/**
 * `satisfies` has each entry checked against the type, while the wider array type lets `includes`
 * take an unknown value.
 */
const SIDES: readonly unknown[] = ['user', 'character', 'narration'] satisfies MeetSide[]

export function readMeetMessage(value: unknown): MeetMessageDto | null {
  // The side is the one field that a line can't do without; a missing id or text doesn't drop it.
  if (!isDictionary(value) || !SIDES.includes(value.side)) return null
  const { languageGateStatus, languageGateRefreshAt, createdAt } = value
  // The `in` checks keep absent and null apart: no `zhTranslation` key leaves the field out, while
  // null or a number under that key gives null. Spreading false adds nothing. `round` and
  // `displayOrder` differ, as their keys are there even when the value is undefined, so test the
  // value and not the key.
  return {
    messageId: textOf(value.messageId),
    round: finite(value.round),
    displayOrder: finite(value.displayOrder),
    side: value.side as MeetSide,
    characterId: textOrNull(value.characterId),
    characterName: textOrNull(value.characterName),
    characterAvatarUrl: textOrNull(value.characterAvatarUrl),
    text: textOf(value.text),
    ...('zhTranslation' in value && { zhTranslation: textOrNull(value.zhTranslation) }),
    ...('canRequestZhTranslation' in value && {
      canRequestZhTranslation: value.canRequestZhTranslation === true,
    }),
    ...('voiceUrl' in value && { voiceUrl: textOrNull(value.voiceUrl) }),
    requiresLanguageGate: value.requiresLanguageGate === true,
    ...(typeof languageGateStatus === 'string' && { languageGateStatus }),
    ...(typeof languageGateRefreshAt === 'string' && { languageGateRefreshAt }),
    ...(trimmedText(createdAt) && { createdAt: textOf(createdAt) }),
  }
}

/**
 * A type guard, so that `filter` also takes null out of the element type.
 */
const present = <T>(value: T | null): value is T => value !== null

/**
 * A bad entry costs just itself; the others keep their order.
 */
export const readMeetMessages = (value: unknown): MeetMessageDto[] =>
  listOf(value).map(readMeetMessage).filter(present)

function readPerson(value: unknown): MeetPerson {
  // `Object` turns null or a plain value into an object, so reading a field can't throw. A bad
  // entry therefore stays in the list as a person without usable data.
  const person = Object(value) as Json
  return {
    characterId: textOf(person.characterId),
    name: textOf(person.name),
    avatarUrl: trimmedOrNull(person.avatarUrl),
  }
}

export function readCandidate(value: unknown): MeetCandidate | null {
  if (!isDictionary(value)) return null
  if (value.kind === 'friend') return { kind: 'friend', ...readPerson(value) }
  // A kind that isn't known here is left out of the list rather than shown half read.
  if (value.kind !== 'group') return null
  const members = listOf(value.members).map(readPerson)
  return { kind: 'group', groupId: textOf(value.groupId), name: textOf(value.name), members }
}

export const readCandidates = (value: unknown): MeetCandidate[] =>
  listOf(value).map(readCandidate).filter(present)

export function readSessionSummary(value: unknown): MeetSessionSummary | null {
  // Without its id a session couldn't be opened or told from others, so it is dropped; other
  // fields have fallbacks.
  if (!isDictionary(value) || !textOf(value.sessionId)) return null
  // Blank names are kept on purpose: ['', '乙'] stays two entries long, so each name still matches
  // its place in `characterIds`.
  return {
    sessionId: textOf(value.sessionId),
    status: textOf(value.status),
    characterIds: textsOf(value.characterIds),
    maskCharacterName: textOrNull(value.maskCharacterName),
    participantNames: textsOf(value.participantNames),
    participants: listOf(value.participants).map(readPerson),
    displayTitle: textOrNull(value.displayTitle),
    backgroundUrl: trimmedOrNull(value.backgroundUrl),
    createdAt: textOf(value.createdAt),
    totalRounds: finite(value.totalRounds) ?? 0,
  }
}

export const readSessionSummaries = (value: unknown): MeetSessionSummary[] =>
  listOf(value).map(readSessionSummary).filter(present)

export function normalizeMeetGenerationStatus(value: unknown): MeetGenerationStatus {
  // A fresh copy, safe from shared changes. It has no `round`, `roundIndex` or `reason`, whereas a
  // status that was read has them as null, so callers must take missing and null alike.
  if (!isDictionary(value)) return { ...NO_MEET_GENERATION }
  const { status, retryable, generationId, round, roundIndex, reason } = value
  return {
    status: status === 'failed' || status === 'running' ? status : null,
    retryable: retryable === true,
    generationId: textOrNull(generationId),
    round: numberOrNull(round),
    roundIndex: numberOrNull(roundIndex),
    reason: trimmedOrNull(reason),
    preview: null,
  }
}

export function readMessagesResponse(body: Json): MeetMessagesResponse {
  // `displayTitle` is left out when its key is absent and null when it is there but blank, so a
  // caller can tell silence from an empty title. An empty `backgroundUrl` stays an empty string,
  // while a blank `sceneImageUrl` becomes null.
  return {
    messages: readMeetMessages(body.messages),
    hasMoreOlder: body.hasMoreOlder === true,
    currentGeneration: normalizeMeetGenerationStatus(body.currentGeneration),
    backgroundUrl: textOrNull(body.backgroundUrl),
    sceneNameSnapshot: trimmedOrNull(body.sceneNameSnapshot),
    sceneDescriptionSnapshot: trimmedOrNull(body.sceneDescriptionSnapshot),
    sceneImageUrl: trimmedOrNull(body.sceneImageUrl),
    ...('displayTitle' in body && { displayTitle: trimmedOrNull(body.displayTitle) }),
    ...(Array.isArray(body.participantNames) && { participantNames: filledTextsOf(body.participantNames) }),
  }
}

export function readGenerationReport(body: Json): MeetGenerationReport {
  // The ids are kept exactly as sent, because they are matched with those of an acknowledgement or
  // a command. What the server doesn't name is null, which must not be taken for a match.
  return {
    currentGeneration: normalizeMeetGenerationStatus(body.currentGeneration),
    observedUserMessageId: filledOrNull(body.observedUserMessageId),
    observedGenerationFactId: filledOrNull(body.observedGenerationFactId),
    observedGenerationClientEventId: filledOrNull(body.observedGenerationClientEventId),
    observedGenerationTicketId: filledOrNull(body.observedGenerationTicketId),
    observedNpcMessageId: filledOrNull(body.observedNpcMessageId),
    observedUserRound: integerOrNull(body.observedUserRound),
    observedNpcRound: integerOrNull(body.observedNpcRound),
  }
}

export function readScene(value: unknown): MeetScene | null {
  // A scene without an id is dropped; one without a name or picture stays.
  if (!isDictionary(value) || !textOf(value.sceneId)) return null
  return {
    sceneId: textOf(value.sceneId),
    name: textOf(value.name),
    description: textOf(value.description),
    imageUrl: trimmedOrNull(value.imageUrl),
    imageObjectKey: trimmedOrNull(value.imageObjectKey),
  }
}

export function readScenePage(body: Json): MeetScenePage {
  // An empty body reads as a page with no items, total 0, limit 20, offset 0 and nothing more to
  // load.
  return {
    items: listOf(body.items).map(readScene).filter(present),
    total: finite(body.total) ?? 0,
    limit: finite(body.limit) ?? 20,
    offset: finite(body.offset) ?? 0,
    hasMore: body.hasMore === true,
    maxPerMask: finite(body.maxPerMask) ?? 50,
  }
}

export function readDescribeQuota(body: Json): MeetSceneDescribeQuota {
  // A missing count is taken as none left, so that a charge is announced rather than sprung on the
  // user. An empty body gives a limit of 3, 0 remaining and `willCharge` true, and a count of 0
  // wins even over a `willCharge` of false.
  const freeRemaining = finite(body.freeRemaining) ?? 0
  return {
    freeLimit: finite(body.freeLimit) ?? 3,
    freeRemaining,
    willCharge: body.willCharge === true || freeRemaining <= 0,
  }
}

/** Null when there is no description in it. */
export function readDescribeResult(body: Json): MeetSceneDescribeResult | null {
  // Trimmed before the test, so blank text counts as no description and the whole result is null,
  // quota included.
  const description = trimmedText(body.description)
  return description ? { ...readDescribeQuota(body), description, charged: body.charged === true } : null
}

export function parseCompanionStatus(body: Json): MeetCompanionStatus {
  const { status } = body
  // A missing or unknown status counts as pending: 'queued' gives 'pending', not 'failed'. The
  // translation is read whatever the status is.
  return {
    status: status === 'ready' || status === 'failed' || status === 'idle' ? status : 'pending',
    zhTranslation: trimmedOrNull(body.zhTranslation),
  }
}
