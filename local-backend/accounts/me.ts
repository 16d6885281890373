/*
 * Serves the signed-in user's own account: reading it, changing it and closing it. A change passes
 * through a checked patch, so a refused field stops the request before the persona or the record
 * is touched, and the answer is built from the stored record afterwards. Closing takes the record
 * away first and then clears what hangs on the user id: characters, pending links, sessions and
 * queued messages.
 */
import type { Backend, CreateDomain } from '../context'
import { deletePeopleOf, setActivePersona } from '../domains/characters'
import { endSessions } from '../domains/sessions'
import { announceSummary } from '../engagement/summary'
import { ApiFailure, isRecord, readJson, text } from '../http'
import { revokeEntitlements } from './links'
import { meRecordOf } from './me-record'
import { changeUser, closeUser, userOf, type ReplyDelayMode, type UserRecord } from './users'

const ROUTES = ['cloud', 'edge'] as const
const DELAYS: readonly ReplyDelayMode[] = ['off', 'fast', 'natural', 'slow']

export const me: CreateDomain = (backend) => ({
  routes(app) {
    app.get('/v1/me', (context) => context.json({ user: meRecordOf(backend, context.get('session').userId) }))
    app.patch('/v1/me', async (context) => {
      const { userId } = context.get('session')
      const body = await readJson(context)
      // Throws on a bad field, so it has to run before setActivePersona; otherwise a refused
      // request could already have switched the persona.
      const patch = readPatch(userOf(backend, userId), body)
      if ('activeMaskCharacterId' in body) {
        setActivePersona(backend, userId, text(body.activeMaskCharacterId))
        announceSummary(backend, userId)
      }
      changeUser(backend, userId, patch)
      return context.json({ user: meRecordOf(backend, userId) })
    })
    app.delete('/v1/me', (context) => {
      closeAccount(backend, context.get('session').userId)
      return context.json({})
    })
  },
})

/**
 * Copies only the fields named here, so a body with `email` or `passwordHash` changes neither. A
 * route or delay outside its list is refused with 400, while a non-boolean switch or a `uiPrefs`
 * that is no record is silently passed over.
 */
function readPatch(user: UserRecord, body: Record<string, unknown>): Partial<UserRecord> {
  const patch: Partial<UserRecord> = {}
  if ('displayName' in body) {
    patch.displayName = text(body.displayName)
    if (!patch.displayName) throw new ApiFailure(400, 'display_name_required', '昵称不能为空')
  }
  if (isRecord(body.uiPrefs)) patch.uiPrefs = mergePrefs(user.uiPrefs, body.uiPrefs)
  if ('inferenceRoute' in body) patch.inferenceRoute = oneOf(ROUTES, body.inferenceRoute)
  if ('wechatReplyDelayMode' in body) patch.wechatReplyDelayMode = oneOf(DELAYS, body.wechatReplyDelayMode)
  if (typeof body.autoReply === 'boolean') patch.autoReply = body.autoReply
  if (typeof body.autoTranslate === 'boolean') patch.autoTranslate = body.autoTranslate
  return patch
}

/** Youth mode is switched only with its PIN, never along with other preferences. */
function mergePrefs(own: Record<string, unknown>, given: Record<string, unknown>): Record<string, unknown> {
  const { youthMode: _ignored, ...rest } = given
  // The merge is one level deep: `{a: {x: 1, y: 2}}` given `{a: {x: 3}}` becomes `{a: {x: 3}}`,
  // and `y` is gone.
  return { ...own, ...rest }
}

/**
 * Returns the entry from the list and not the input, which gives the caller the narrow type
 * without a cast.
 */
function oneOf<T extends string>(allowed: readonly T[], value: unknown): T {
  const found = allowed.find((each) => each === value)
  if (!found) throw new ApiFailure(400, 'invalid_value', `One of ${allowed.join(', ')} is expected`)
  return found
}

function closeAccount(backend: Backend, userId: string): void {
  // Goes first because it throws 404 for an unknown id, before anything else is removed.
  closeUser(backend, userId)
  deletePeopleOf(backend, userId)
  revokeEntitlements(backend, userId, ['reset-password', 'verify-email', 'change-email', 'bind-phone'])
  endSessions(backend, (session) => session.userId === userId)
  backend.hub.takeQueued(userId) // nobody will come for them
}
