/*
 * Wraps the HTTP calls for character moments and for the settings of automatic refreshing and
 * posting. Public methods build a path and go to `call`, directly or through `send`; `call` turns
 * an answer that isn't ok into a `CharacterMomentApiError`. Moments, records, photos, audio and
 * texts are then normalized, while preferences and unread entries are passed on as the server sent
 * them. The only state is the HTTP client with its base.
 */
import { CharactersHttp, type CharactersRequest, type JsonAnswer } from '@/characters/data/characters-http'
import { CALL_LIMITS } from '@/platform/call-api'
import { isDictionary, listOf, trimmedText } from '@/platform/read-values'
import {
  normalizeCharacterMoment,
  normalizeMomentAudio,
  normalizeMomentPhoto,
  normalizeMomentRecord,
  normalizeMomentText,
  type CharacterMoment,
  type MomentAudio,
  type MomentPhoto,
  type MomentRecord,
  type MomentText,
} from './moment-records'

export interface MomentState {
  moment: CharacterMoment | null
  /** A new moment is being written. */
  pendingRefresh: boolean
  /**
   * Handed on without a check, with null for a missing value; the same goes for the next two
   * fields.
   */
  pendingSource: unknown
  pendingSince: unknown
  pendingTicketId: unknown
}

export interface MomentUnreadEntry {
  characterId: string
  unreadCount: number
  latestUnreadAt: string | null
}

/** How many of the user's characters refresh their moments by themselves. */
export interface MomentAutoRefreshSummary {
  totalCount: number
  enabledCount: number
  enabled: boolean
}

/** Anything but false counts as on. */
export interface MomentAutoRefreshPref {
  characterId?: string
  enabled?: boolean
}

export interface EnsureTodayResult {
  /** False when a new moment is on its way. */
  skipped?: boolean
  reason?: string
}

export type PostVisibilityMode = 'public' | 'private' | 'selected'

export interface FriendcircleAutoPostPref {
  enabled?: boolean
  showSubscribePrompt?: boolean
  autoVisibilityMode?: PostVisibilityMode
  autoVisibleFriends?: { characterId: string }[]
}

/**
 * The friend lists are required for 'selected' and have no place in the other modes. The value is
 * sent as the request body just as it is.
 */
export type PostVisibility =
  | { autoVisibilityMode: 'public' | 'private' }
  | {
      autoVisibilityMode: 'selected'
      selectedFriendCharacterIds: string[]
      selectedFriendVirtualAccountIds: string[]
    }

/**
 * Keeps the code apart from the message, so that callers can tell cases by `code` without reading
 * text meant for people.
 */
export class CharacterMomentApiError extends Error {
  override readonly name = 'CharacterMomentApiError'

  constructor(
    readonly code: string,
    readonly statusCode: number,
    message: string,
  ) {
    super(message)
  }
}

/** What characters are doing, and whether they go on doing and posting by themselves. */
export class CharacterMomentApi {
  private readonly http: CharactersHttp

  /**
   * The token comes from a function, so it may still be missing when the client is built.
   */
  constructor(httpBase: string, getAccessToken: () => string | null | undefined) {
    this.http = new CharactersHttp(httpBase, getAccessToken)
  }

  /**
   * The paths here begin with a slash, so one slash at the end of the base is cut off to avoid a
   * double one.
   */
  setHttpBase(base: string): void {
    this.http.base = base.replace(/\/$/, '')
  }

  /**
   * A missing moment stays null, but an empty object counts as one and is filled with defaults.
   * `pendingRefresh` is on only for an exact true.
   */
  async fetchMomentState(characterId: string): Promise<MomentState> {
    const answer = await this.call(momentPath(characterId))
    return {
      moment: answer.moment ? normalizeCharacterMoment(answer.moment) : null,
      pendingRefresh: answer.pendingRefresh === true,
      pendingSource: answer.pendingSource ?? null,
      pendingSince: answer.pendingSince ?? null,
      pendingTicketId: answer.pendingTicketId ?? null,
    }
  }

  /**
   * Costs the same request as the whole state, so a caller that needs the pending fields too
   * should ask for the state once.
   */
  async fetchMoment(characterId: string): Promise<CharacterMoment | null> {
    return (await this.fetchMomentState(characterId)).moment
  }

  /**
   * Items are normalized, not filtered: an empty object still becomes a record, with an empty id
   * and null for outfit and thought.
   */
  async fetchRecords(characterId: string, limit = 50): Promise<MomentRecord[]> {
    const { items } = await this.call(`${momentPath(characterId)}/records`, { query: { limit } })
    return listOf(items).map(normalizeMomentRecord)
  }

  async fetchUnreadSummary(characterIds: string[]): Promise<MomentUnreadEntry[]> {
    // An empty list is answered here, without a request.
    if (!characterIds.length) return []
    const { items } = await this.send('POST', `${MOMENTS}/unread-summary`, { characterIds })
    return listOf(items) as MomentUnreadEntry[]
  }

  /**
   * Counts that are missing or not numeric read as 0. Unlike a single preference, `enabled` must
   * be exactly true to count as on.
   */
  async fetchAutoRefreshSummary(): Promise<MomentAutoRefreshSummary> {
    const { totalCount, enabledCount, enabled } = await this.call(`${MOMENTS}/auto-refresh-summary`)
    return {
      totalCount: Number(totalCount) || 0,
      enabledCount: Number(enabledCount) || 0,
      enabled: enabled === true,
    }
  }

  async fetchAutoRefreshPrefs(characterIds: string[]): Promise<MomentAutoRefreshPref[]> {
    if (!characterIds.length) return []
    const { items } = await this.send('POST', `${MOMENTS}/auto-refresh-prefs`, { characterIds })
    return listOf(items) as MomentAutoRefreshPref[]
  }

  /**
   * A field the server leaves out stays undefined here, so callers have to apply the rule that a
   * missing `enabled` means on.
   */
  fetchAutoRefreshPref(characterId: string): Promise<MomentAutoRefreshPref> {
    return this.call(`${momentPath(characterId)}/auto-refresh-pref`)
  }

  setAutoRefreshPref(characterId: string, enabled: boolean): Promise<MomentAutoRefreshPref> {
    return this.send('PATCH', `${momentPath(characterId)}/auto-refresh-pref`, { enabled })
  }

  /**
   * Shares its path with `fetchAutoRefreshPrefs`: POST with ids reads, PATCH without ids sets the
   * switch for all.
   */
  setAllAutoRefreshPrefs(enabled: boolean): Promise<unknown> {
    return this.send('PATCH', `${MOMENTS}/auto-refresh-prefs`, { enabled })
  }

  fetchFriendcircleAutoPostPref(
    characterId: string,
    signal?: AbortSignal,
  ): Promise<FriendcircleAutoPostPref> {
    // Uses `call` directly because `send` has no parameter for an abort signal.
    return this.call(postPrefPath(characterId), { signal })
  }

  setFriendcircleAutoPostPref(
    characterId: string,
    enabled: boolean,
    dismissSubscribePrompt = false,
  ): Promise<FriendcircleAutoPostPref> {
    return this.send('PATCH', postPrefPath(characterId), { enabled, dismissSubscribePrompt })
  }

  /**
   * Goes to the same path as the switch above, but the body carries visibility fields only and no
   * `enabled`.
   */
  setFriendcircleAutoPostVisibility(
    characterId: string,
    visibility: PostVisibility,
  ): Promise<FriendcircleAutoPostPref> {
    return this.send('PATCH', postPrefPath(characterId), visibility)
  }

  /**
   * The answer's body is dropped; a refusal still throws.
   */
  async markRecordRead(characterId: string, recordId: string): Promise<void> {
    await this.send('PATCH', `${recordPath(characterId, recordId)}/read`)
  }

  async markAllRead(characterId: string): Promise<void> {
    await this.send('POST', `${momentPath(characterId)}/read-all`)
  }

  /** Starts the photo of a record, or answers with the finished one; so do the two calls below. */
  async requestPhoto(characterId: string, recordId: string): Promise<MomentPhoto> {
    // The requested id goes along as a fallback, so the photo can be matched to its record even if
    // the answer names none.
    return normalizeMomentPhoto(
      await this.send('POST', `${recordPath(characterId, recordId)}/photo`, undefined, CALL_LIMITS.model),
      recordId,
    )
  }

  async requestVoice(characterId: string, recordId: string): Promise<MomentAudio> {
    return normalizeMomentAudio(
      await this.send('POST', `${recordPath(characterId, recordId)}/voice`, undefined, CALL_LIMITS.model),
      recordId,
    )
  }

  /**
   * A text carries no record id, so the caller must remember which record it asked for. A
   * 'blocked' status arrives as 'idle'.
   */
  async requestInnerVoiceZh(characterId: string, recordId: string): Promise<MomentText> {
    const path = `${recordPath(characterId, recordId)}/inner-voice-zh`
    return normalizeMomentText(await this.send('POST', path, undefined, CALL_LIMITS.model))
  }

  /** Asks for a new moment now. */
  refresh(characterId: string, clientEventId: string, conversationLocalId?: string | null): Promise<unknown> {
    // A null id becomes undefined, which JSON can't express, so a JSON body leaves the field out
    // instead of holding null.
    const body = { clientEventId, conversationLocalId: conversationLocalId ?? undefined }
    return this.send('POST', `${momentPath(characterId)}/refresh`, body, CALL_LIMITS.model)
  }

  /** Asks for a new moment only when today has none yet. */
  ensureToday(characterId: string, conversationLocalId?: string | null): Promise<EnsureTodayResult> {
    const body = { conversationLocalId: conversationLocalId ?? undefined }
    return this.send('POST', `${momentPath(characterId)}/ensure-today`, body, CALL_LIMITS.model)
  }

  private send(method: CharactersRequest['method'], path: string, body?: object, limitMs?: number) {
    return this.call(path, { method, body, limitMs })
  }

  /**
   * Every request of this class passes through here, so the methods above can read the body as
   * that of a success. Errors thrown by the HTTP client itself go on to the caller unchanged.
   */
  private async call(path: string, request?: CharactersRequest): Promise<Record<string, unknown>> {
    const answer = await this.http.send(path, request)
    if (!answer.ok) throw momentApiError(answer)
    return answer.body
  }
}

/**
 * This and the path helpers are read only when a method runs, so they can stand below the class.
 */
const MOMENTS = '/v1/character-moments'

/**
 * Encoding keeps an id within one path segment: 'a/b' becomes 'a%2Fb'.
 */
const momentPath = (characterId: string) => `${MOMENTS}/${encodeURIComponent(characterId)}`

const recordPath = (characterId: string, recordId: string) =>
  `${momentPath(characterId)}/records/${encodeURIComponent(recordId)}`

const postPrefPath = (characterId: string) =>
  `/v1/friendcircle/auto-post-prefs/${encodeURIComponent(characterId)}`

function momentApiError({ body, status, statusText }: JsonAnswer): CharacterMomentApiError {
  const code = trimmedText(body.error) || `http_${status}`
  // The first non-empty value wins. A 409 with both fields shows `message`, a 500 without a
  // readable body its status text, and a 404 with nothing at all 'http_404'.
  const message = body.message || body.error || statusText || code
  // An object would print as '[object Object]', so the code takes its place.
  return new CharacterMomentApiError(code, status, isDictionary(message) ? code : String(message))
}
