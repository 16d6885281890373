/*
 * Talks to the server about moving archived chats into the app. The exported calls go through
 * `request`, which returns the answer's fields or throws an `ImportFailure`; `readStatus` then
 * turns loose fields into a complete `MoveStatus`. `claimMove` comes first, since its `pairId` is
 * needed by the other calls.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiCall } from '@/platform/call-api'
import { isDictionary, listOf, textOf, trimmedText } from '@/platform/read-values'

/** One archived conversation. Any other status means that nobody has imported it yet. */
export interface ImportSession {
  id: string
  title: string
  status: string
  messageCount: number
  writtenCount: number
  totalCount: number
}

/** Where a move stands. What the answer doesn't name is empty. */
export interface MoveStatus {
  sessions: ImportSession[]
  conversationLocalId: string
  characterName: string
}

const BASE = '/v1/deepseek-import'
/**
 * Keyed by the server's error codes. A code that isn't listed gives no text, and the caller's
 * fallback is shown instead.
 */
const TEXTS = new Map([
  ['pair_not_found', '配对码不存在'],
  ['pair_expired', '配对码已过期'],
  ['pair_already_used', '这个配对码已经用过'],
  ['pair_not_ready', '还不能导入'],
  ['character_not_found', '角色不存在'],
  ['dm_not_found', '聊天没有建好'],
  ['conversation_not_active', '聊天没有建好'],
  ['active_mask_required', '请先选择当前身份'],
  ['mask_not_found', '请先选择当前身份'],
  ['session_not_found', '找不到这段聊天'],
  ['session_already_imported', '这段聊天已经导入过'],
  ['no_sessions', '压缩包里没有可导入的聊天'],
])

/** Its message is for the user, and empty when the server gave no reason that they could use. */
export class ImportFailure extends Error {
  override readonly name = 'ImportFailure'
}

/**
 * Errors of other kinds carry technical messages, so they get the fallback, as does an
 * `ImportFailure` with an empty message.
 */
export const importFailureText = (error: unknown, fallback: string): string =>
  (error instanceof ImportFailure && error.message) || fallback

async function request(
  path: string,
  method: ApiCall['method'] = 'POST',
  body?: object,
): Promise<Record<string, unknown>> {
  // Checked before anything is sent, so a signed-out user reads the reason and not a general
  // failure.
  if (!getAccessToken()) throw new ImportFailure('请先登录')
  // A call that rejects becomes null and takes the same way as a refusal, so callers meet one kind
  // of error.
  const answer = await callApi(`${BASE}/${path}`, { method, body }).catch(() => null)
  // Without a known code the message is undefined, which `Error` turns into ''.
  if (!answer?.ok) throw new ImportFailure(TEXTS.get(textOf(answer?.fields.error)))
  return answer.fields
}

/**
 * Counts are 0 or more: '4' gives 4, while -1, undefined and text without a number give 0.
 */
const countOf = (value: unknown): number => (Number(value) > 0 ? Number(value) : 0)

function readStatus(answer: Record<string, unknown>): MoveStatus {
  return {
    conversationLocalId: trimmedText(answer.conversationLocalId),
    characterName: trimmedText(answer.characterName),
    sessions: listOf(answer.sessions)
      .filter(isDictionary)
      .map((session) => ({
        id: textOf(session.id),
        title: trimmedText(session.title),
        status: textOf(session.status),
        messageCount: countOf(session.messageCount),
        writtenCount: countOf(session.writtenCount),
        totalCount: countOf(session.totalCount),
      })),
  }
}

/**
 * Encoded, so that an id with a slash stays one segment: 'a/b' becomes 'a%2Fb'.
 */
const pairPath = (pairId: string) => `pairs/${encodeURIComponent(pairId)}`

export async function claimMove(code: string): Promise<MoveStatus & { pairId: string }> {
  const answer = await request('claims', 'POST', { code })
  return { ...readStatus(answer), pairId: textOf(answer.pairId) }
}

export const fetchMoveStatus = async (pairId: string): Promise<MoveStatus> =>
  readStatus(await request(`${pairPath(pairId)}/status`, 'GET'))

/**
 * The answer isn't used; progress is read through `fetchMoveStatus`.
 */
export async function startSessionImport(pairId: string, sessionId: string): Promise<void> {
  await request(`${pairPath(pairId)}/sessions/${encodeURIComponent(sessionId)}/start`)
}

/** The name as the server has taken it. */
export async function saveMovedName(pairId: string, displayName: string): Promise<string> {
  // Falls back to the name that was sent when the answer has none.
  const { characterName } = await request(`${pairPath(pairId)}/name`, 'POST', { displayName })
  return trimmedText(characterName) || displayName
}
