/*
 * Reads stories, characters and tags over HTTP and deletes sessions, with one client whose base
 * address can be changed later. Each read takes its part out of the answer and hands it to a
 * reader from the records, except the session list, whose rows are passed on as the server sent
 * them.
 */
import { CharactersHttp, successBody } from '@/characters/data/characters-http'
import { listOf } from '@/platform/read-values'
import {
  normalizeStoryCharacter,
  readGenreTag,
  readSceneCandidates,
  readSessionDetail,
  type StoryCharacterRow,
  type StoryGenreTag,
  type StorySceneCandidate,
  type StorySessionDetail,
  type StorySessionSummary,
} from './story-records'

const ROOT = '/v1/dovuvarozire'

export interface StorySessionsQuery {
  limit?: number
  before?: string
  initiatorCharacterId?: string
}

/** What the story app reads; it tells stories through signals. */
export class StoryApi {
  private readonly http: CharactersHttp

  constructor(httpBase: string, getAccessToken: () => string | null) {
    this.http = new CharactersHttp('', getAccessToken)
    this.setHttpBase(httpBase)
  }

  setHttpBase(base: string): void {
    // `ROOT` begins with a slash, so one at the end of the base is cut: `/x/` becomes `/x`.
    this.http.base = base.replace(/\/$/, '')
  }

  async fetchCharacters(userId: string, pool = 'friends'): Promise<StoryCharacterRow[]> {
    const { characters } = await this.http.call(`${ROOT}/characters`, { query: { userId, pool } })
    return listOf(characters).map(normalizeStoryCharacter)
  }

  async fetchSessions(userId: string, query: StorySessionsQuery = {}): Promise<StorySessionSummary[]> {
    const { sessions } = await this.http.call(`${ROOT}/sessions`, { query: { userId, ...query } })
    return listOf(sessions) as StorySessionSummary[]
  }

  async fetchSessionDetail(userId: string, sessionId: string): Promise<StorySessionDetail> {
    return readSessionDetail(await this.http.call(sessionPath(sessionId), { query: { userId } }))
  }

  async fetchSceneCandidates(userId: string, sessionId: string): Promise<StorySceneCandidate[]> {
    const query = { userId, sessionId }
    return readSceneCandidates((await this.http.call(`${ROOT}/scenes/candidates`, { query })).candidates)
  }

  async fetchGenreTags(): Promise<StoryGenreTag[]> {
    return listOf((await this.http.call(`${ROOT}/genre-tags`)).tags).map(readGenreTag)
  }

  async deleteSession(userId: string, sessionId: string): Promise<void> {
    // Uses `send` and not `call` because the status has to be looked at first: 404 counts as done,
    // and any other answer is left to `successBody`.
    const answer = await this.http.send(sessionPath(sessionId), { method: 'DELETE', query: { userId } })
    // One that is gone already was deleted by a try whose answer was lost.
    if (answer.status !== 404) successBody(answer)
  }
}

/**
 * Encoding keeps an id within one segment of the path: `a/b` becomes `a%2Fb`.
 */
const sessionPath = (sessionId: string): string => `${ROOT}/sessions/${encodeURIComponent(sessionId)}`
