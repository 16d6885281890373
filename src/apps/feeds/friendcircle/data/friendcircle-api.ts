/*
 * Calls the friend circle's HTTP endpoints and shapes their answers. Each method builds a path
 * with encoded ids and sends it through one shared `CharactersHttp`. Besides the reads, a few
 * calls write: image requests, image settings, read marks and companion requests. Only the outer
 * shape of an answer is checked; the fields inside posts, comments and profiles are cast to their
 * types, so callers must allow for missing ones.
 */
import {
  chineseCompanionPath,
  readChineseCompanion,
  type ChineseCompanionResult,
} from '@/apps/chat/data/rules/chinese-companion'
import { CharactersHttp } from '@/characters/data/characters-http'
import { CALL_LIMITS } from '@/platform/call-api'
import { isDictionary, listOf } from '@/platform/read-values'
import type {
  FriendCircleComment,
  FriendCircleFeedCursor,
  FriendCircleFeedPage,
  FriendCircleFeedProfile,
  FriendCircleFeedRequest,
  FriendCircleImageSettings,
  FriendCirclePost,
  FriendCirclePostImageResult,
} from './friendcircle-records'

export const FRIENDCIRCLE_APP_ID = 'vidavodidoraredezid'

const ROOT = '/v1/friendcircle'
const DEFAULT_LIMIT = 30

type CompanionKind = 'post' | 'comment'

/**
 * A null or absent cursor spreads to nothing, and `scope` is sent only for `mine`. An empty
 * request thus gives `{ limit: 30 }`, while a cursor adds `beforeCreatedAt` and `beforePostId` as
 * query fields of their own.
 */
function feedQuery({ limit = DEFAULT_LIMIT, cursor, scope }: FriendCircleFeedRequest) {
  return { limit, ...cursor, ...(scope === 'mine' && { scope }) }
}

/**
 * Anything but a literal `true` means that there are no more pages, and a cursor that isn't an
 * object becomes null.
 */
const readPage = (body: Record<string, unknown>): FriendCircleFeedPage => ({
  items: listOf(body.items) as FriendCirclePost[],
  nextCursor: isDictionary(body.nextCursor) ? (body.nextCursor as unknown as FriendCircleFeedCursor) : null,
  hasMore: body.hasMore === true,
})

/** What the friend circle reads; it changes everything through signals. */
export class FriendCircleApi {
  private readonly http: CharactersHttp

  constructor(httpBase: string, getAccessToken: () => string | null) {
    this.http = new CharactersHttp('', getAccessToken)
    // Goes through the setter so that the first base gets the same treatment as a later one.
    this.setHttpBase(httpBase)
  }

  setHttpBase(base: string): void {
    // Paths here begin with a slash, so one at the end of the base would be doubled. A single
    // slash is removed.
    this.http.base = base.replace(/\/$/, '')
  }

  async fetchFeedPage(request: FriendCircleFeedRequest = {}): Promise<FriendCircleFeedPage> {
    return readPage(await this.http.call(`${ROOT}/feed`, { query: feedQuery(request) }))
  }

  /**
   * Page and profile come from the same answer; the profile is null when the answer holds no
   * object for it.
   */
  async fetchCharacterFeedState(
    characterId: string,
    request: FriendCircleFeedRequest = {},
  ): Promise<FriendCircleFeedPage & { profile: FriendCircleFeedProfile | null }> {
    const path = `${ROOT}/characters/${encodeURIComponent(characterId)}/feed`
    const body = await this.http.call(path, { query: feedQuery(request) })
    const profile = isDictionary(body.profile) ? (body.profile as unknown as FriendCircleFeedProfile) : null
    return { ...readPage(body), profile }
  }

  /**
   * Null means that the answer held no post. A failed call rejects instead, and a caller that
   * polls has to catch it.
   */
  async fetchPost(postId: string): Promise<FriendCirclePost | null> {
    const { item } = await this.http.call(`${ROOT}/posts/${encodeURIComponent(postId)}`)
    return isDictionary(item) ? (item as unknown as FriendCirclePost) : null
  }

  /**
   * There is no cursor: a single call asks for up to `limit` comments.
   */
  async fetchComments(postId: string, limit = 100): Promise<FriendCircleComment[]> {
    const path = `${ROOT}/posts/${encodeURIComponent(postId)}/comments`
    return listOf((await this.http.call(path, { query: { limit } })).comments) as FriendCircleComment[]
  }

  async requestPostImage(postId: string): Promise<FriendCirclePostImageResult> {
    const path = `${ROOT}/posts/${encodeURIComponent(postId)}/image`
    const request = { method: 'POST', body: {}, limitMs: CALL_LIMITS.model } as const
    // `usePostPhoto` looks for a battery code in the message of the error thrown here, so the code
    // has to reach it unchanged.
    const { status, item } = await this.http.call(path, request, 'code-first')
    return {
      status: String(status ?? ''),
      item: isDictionary(item) ? (item as unknown as FriendCirclePost) : null,
    }
  }

  fetchFriendcircleImageSettings(characterId: string): Promise<FriendCircleImageSettings> {
    return this.http.call(`${ROOT}/image-settings/${encodeURIComponent(characterId)}`)
  }

  /**
   * Sends `patch` as it is and returns the server's answer; nothing is merged here.
   */
  saveFriendcircleImageSettings(
    characterId: string,
    patch: FriendCircleImageSettings,
  ): Promise<FriendCircleImageSettings> {
    const path = `${ROOT}/image-settings/${encodeURIComponent(characterId)}`
    return this.http.call(path, { method: 'PATCH', body: patch })
  }

  async markRead({ characterId, postId }: { characterId?: string; postId?: string }): Promise<void> {
    // Missing or empty ids are left out, so a call with neither posts an empty object.
    const body = { ...(characterId && { characterId }), ...(postId && { postId }) }
    await this.http.call(`${ROOT}/read`, { method: 'POST', body })
  }

  async getChineseCompanionStatus(kind: CompanionKind, id: string): Promise<ChineseCompanionResult> {
    return readChineseCompanion(await this.http.call(chineseCompanionPath(FRIENDCIRCLE_APP_ID, kind, id)))
  }

  /**
   * Posts to the path that `getChineseCompanionStatus` reads, with the time limit for model calls,
   * and reads the answer the same way.
   */
  async requestChineseCompanion(kind: CompanionKind, id: string): Promise<ChineseCompanionResult> {
    const path = chineseCompanionPath(FRIENDCIRCLE_APP_ID, kind, id)
    const request = { method: 'POST', limitMs: CALL_LIMITS.model } as const
    return readChineseCompanion(await this.http.call(path, request))
  }
}
