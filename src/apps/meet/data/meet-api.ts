/*
 * Turns calls of the meet app into HTTP requests and their JSON answers into typed records. Plain
 * reads go through get, which drops an answer if the persona has changed meanwhile. Changes to
 * scenes go through changeScene and voices through voice, because their refusals are turned into
 * errors in different ways. The readers from the records module decide what counts as a usable
 * answer, and where a record is required, its absence is thrown as an error.
 */
import {
  CharactersHttp,
  refusalOf,
  successBody,
  type CharactersRequest,
  type JsonAnswer,
} from '@/characters/data/characters-http'
import { codedError } from '@/core/gateway/coded-error'
import { isStillThem } from '@/core/session/forgetting'
import { CALL_LIMITS } from '@/platform/call-api'
import { isDictionary, textOf, trimmedText } from '@/platform/read-values'
import {
  parseCompanionStatus,
  readCandidates,
  readDescribeQuota,
  readDescribeResult,
  readGenerationReport,
  readMeetMessage,
  readMessagesResponse,
  readScene,
  readScenePage,
  readSessionSummaries,
  readSessionSummary,
  type MeetCandidate,
  type MeetCompanionStatus,
  type MeetGenerationReport,
  type MeetMessageDto,
  type MeetMessagesResponse,
  type MeetScene,
  type MeetSceneDescribeQuota,
  type MeetSceneDescribeResult,
  type MeetScenePage,
  type MeetSessionSummary,
} from './meet-records'

type Json = Record<string, unknown>

const ROOT = '/v1/jianmian'

export interface SceneInput {
  name: string
  description: string
  /** Null takes the picture away; left out, it stays. */
  imageObjectKey?: string | null
}

/**
 * Either the description is there at once, or there is a request id under which it is to be
 * awaited.
 */
export type SceneDescribeStart =
  ({ status: 'completed' } & MeetSceneDescribeResult) | { status: 'running'; requestId: string }

/** What the meet app reads and keeps on the server; meetings themselves go on through signals. */
export class MeetApi {
  private readonly http: CharactersHttp

  constructor(
    httpBase: string,
    private readonly getAccessToken: () => string | null,
  ) {
    this.http = new CharactersHttp('', getAccessToken)
    // The base goes through the setter, so that the slash is cut in one place for the first base
    // and for later ones.
    this.setHttpBase(httpBase)
  }

  setHttpBase(base: string): void {
    // Paths begin with a slash, so one at the end of the base would be doubled.
    this.http.base = base.replace(/\/$/, '')
  }

  /** What is read for one persona is of no use to the next. */
  async get(path: string, query?: CharactersRequest['query']): Promise<Json> {
    // Taken before the request, since it has to remember who was there when the question was
    // asked.
    const isStillHere = isStillThem('persona')
    const answer = await this.http.call(path, { query })
    // An answer that comes too late is thrown away as a coded error, so callers do not store it
    // for the wrong persona.
    if (!isStillHere()) throw codedError('jianmian_persona_changed')
    return answer
  }

  async fetchCandidates(): Promise<{ items: MeetCandidate[] }> {
    return { items: readCandidates((await this.get(`${ROOT}/candidates`)).items) }
  }

  async fetchActiveSession(): Promise<MeetSessionSummary | null> {
    return readSessionSummary((await this.get(`${ROOT}/active-session`)).session)
  }

  async fetchSessions(): Promise<MeetSessionSummary[]> {
    return readSessionSummaries((await this.get(`${ROOT}/sessions`)).sessions)
  }

  async fetchMessages(
    sessionId: string,
    { limit = 0, before }: { limit?: number; before?: string } = {},
  ): Promise<MeetMessagesResponse> {
    // A limit of 0 or less and an empty cursor become undefined, so the query leaves them out.
    const query = { limit: limit > 0 ? limit : undefined, before: before || undefined }
    return readMessagesResponse(await this.get(`${sessionPath(sessionId)}/messages`, query))
  }

  async fetchGenerationStatus(sessionId: string): Promise<MeetGenerationReport> {
    return readGenerationReport(await this.get(`${sessionPath(sessionId)}/generation-status`))
  }

  async fetchScenes(query: { limit?: number; offset?: number } = {}): Promise<MeetScenePage> {
    return readScenePage(await this.get(`${ROOT}/scenes`, query))
  }

  async fetchSceneDescribeQuota(): Promise<MeetSceneDescribeQuota> {
    return readDescribeQuota(await this.get(`${ROOT}/scenes/describe-from-image/quota`))
  }

  async startSceneImageDescribe(body: { objectKey: string; requestId: string }): Promise<SceneDescribeStart> {
    // Uses send, which hands back a refusal as an answer, so that its status can be put on the
    // error below.
    const answer = await this.http.send(`${ROOT}/scenes/describe-from-image`, {
      method: 'POST',
      body,
      limitMs: CALL_LIMITS.model,
    })
    if (!answer.ok) throw Object.assign(codedRefusal(answer), { statusCode: answer.status })
    // A finished description is looked for first; if there is none, a request id is required, as
    // the caller would otherwise have nothing to wait for.
    const result = readDescribeResult(answer.body)
    if (result) return { status: 'completed', ...result }
    const requestId = trimmedText(answer.body.requestId)
    if (!requestId) throw codedError('scene_image_describe_request_id_missing')
    return { status: 'running', requestId }
  }

  async createScene(body: SceneInput): Promise<MeetScene> {
    const { scene } = await this.changeScene(`${ROOT}/scenes`, { method: 'POST', body, once: true })
    return savedScene(scene, 'scene_create_failed')
  }

  async updateScene(sceneId: string, body: SceneInput): Promise<MeetScene> {
    const { scene } = await this.changeScene(scenePath(sceneId), { method: 'PATCH', body })
    return savedScene(scene, 'scene_update_failed')
  }

  async reorderScenes(sceneIds: string[]): Promise<void> {
    // Nothing is read from the answer; that it was not refused is enough.
    await this.changeScene(`${ROOT}/scenes/reorder`, { method: 'PATCH', body: { sceneIds } })
  }

  async deleteScene(sceneId: string): Promise<void> {
    await this.changeScene(scenePath(sceneId), { method: 'DELETE' })
  }

  /** Null when no meeting runs. */
  async updateActiveSessionBackground(
    url: string | null,
  ): Promise<{ sessionId: string; backgroundUrl: string | null } | null> {
    // Null is sent as an empty text, so the field is always present in the body.
    const body = { backgroundUrl: url ?? '' }
    const { session } = await this.http.call(`${ROOT}/active-session/background`, { method: 'PATCH', body })
    // Without a session that has an id there is no meeting to report, which gives null and not an
    // error.
    if (!isDictionary(session) || typeof session.sessionId !== 'string') return null
    const { sessionId, backgroundUrl } = session
    return { sessionId, backgroundUrl: typeof backgroundUrl === 'string' ? backgroundUrl : null }
  }

  generateVoiceTts(messageId: string): Promise<MeetMessageDto> {
    return this.voice(messageId, '/tts', {})
  }

  regenerateVoiceTts(messageId: string, confirmed = false): Promise<MeetMessageDto> {
    return this.voice(messageId, '/tts/revoice', { confirmed })
  }

  /**
   * Asking for the status and requesting the translation use the same path and differ only in the
   * method. The id is encoded because it is one segment of the path.
   */
  companionPath(messageId: string): string {
    return `/v1/content-translations/chinese-companion/jianmian/message/${encodeURIComponent(messageId)}`
  }

  async getChineseCompanionStatus(messageId: string): Promise<MeetCompanionStatus> {
    return parseCompanionStatus(await this.get(this.companionPath(messageId)))
  }

  async requestChineseCompanion(messageId: string): Promise<MeetCompanionStatus> {
    const answer = await this.http.send(this.companionPath(messageId), {
      method: 'POST',
      limitMs: CALL_LIMITS.model,
    })
    if (answer.ok) return parseCompanionStatus(answer.body)
    const { message, error, code } = answer.body
    // The first text that is not empty wins: message, then error, then code, then the status text
    // of the answer.
    throw new Error(textOf(message) || textOf(error) || textOf(code) || answer.statusText)
  }

  private async changeScene(path: string, request: CharactersRequest): Promise<Json> {
    const answer = await this.http.send(path, request)
    // Scene refusals keep their code in a field of its own, so screens can compare it while the
    // message stays readable.
    if (!answer.ok) throw codedRefusal(answer)
    return answer.body
  }

  /** Its refusals begin with their code. */
  private async voice(messageId: string, action: string, body: object): Promise<MeetMessageDto> {
    // Checked before anything is sent, so a missing token fails without a request.
    if (!this.getAccessToken()) throw new Error('unauthorized')
    const path = `${ROOT}/messages/${encodeURIComponent(messageId)}${action}`
    const request = { method: 'POST', body, limitMs: CALL_LIMITS.model } as const
    // In this mode the error message carries the code, as with battery_insufficient, so callers
    // find it in the text.
    const { item } = successBody(await this.http.send(path, request), 'code-first')
    const message = readMeetMessage(item)
    // A successful answer without a readable message is still an error, as callers go on to patch
    // a row from it.
    if (!message) throw new Error('jianmian_voice_tts_missing_message')
    return message
  }
}

/**
 * An id such as 'a/b' becomes 'a%2Fb', so its slash does not split the path. These helpers may
 * stand below the class because its methods run only after the module has loaded.
 */
const sessionPath = (sessionId: string): string => `${ROOT}/sessions/${encodeURIComponent(sessionId)}`
const scenePath = (sceneId: string): string => `${ROOT}/scenes/${encodeURIComponent(sceneId)}`

/**
 * The code comes from the error field of the body, for example scene_limit_reached, and is added
 * to the error that refusalOf builds.
 */
const codedRefusal = (answer: JsonAnswer): Error & { code: string } =>
  Object.assign(refusalOf(answer), { code: textOf(answer.body.error) })

/**
 * An accepted request does not prove that a scene came back; what cannot be read becomes an error
 * named by the caller.
 */
function savedScene(value: unknown, failure: string): MeetScene {
  const scene = readScene(value)
  if (!scene) throw new Error(failure)
  return scene
}
