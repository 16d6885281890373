/*
 * Keeps each user's choice of which kinds of conversation may be summed up. Refusals are stored
 * instead of permissions, so a user without an entry has everything switched on, and so does a
 * source newly added to the list. Both PATCH routes check their input, change the stored entry,
 * report the change and answer with the full settings.
 */
import type { CreateDomain } from '../context'
import { ApiFailure, readJson } from '../http'

const SOURCES = [
  { sourceKey: 'rerazozivuriv.dm', displayName: '单聊' },
  { sourceKey: 'rerazozivuriv.group', displayName: '群聊' },
  { sourceKey: 'jianmian.session', displayName: '见面' },
]

/** What the user doesn't want to be summed up. */
interface Refusals {
  all?: boolean
  sources: string[]
}

/** Which conversations may become memories of what happened. */
export const eventMemory: CreateDomain = (backend) => {
  const byUser = backend.state.slice<Record<string, Refusals>>('eventMemory', () => ({}))
  const refusalsOf = (userId: string) => (byUser[userId] ??= { sources: [] })
  const answer = (userId: string) => {
    const { all, sources } = refusalsOf(userId)
    // The main switch and the sources are reported independently: turning everything off leaves
    // the single choices as they were.
    return {
      enabled: !all,
      sources: SOURCES.map((source) => ({ ...source, enabled: !sources.includes(source.sourceKey) })),
    }
  }
  const enabledFrom = ({ enabled }: Record<string, unknown>): boolean => {
    // A real boolean is required, since a string such as "false" would count as true.
    if (typeof enabled !== 'boolean') throw new ApiFailure(400, 'enabled_required', '缺少开关状态')
    return enabled
  }

  return {
    routes(app) {
      const path = '/v1/user/conversation-summary'
      app.get(`${path}/settings`, (context) => context.json(answer(context.get('session').userId)))
      app.patch(`${path}/settings`, async (context) => {
        const { userId } = context.get('session')
        refusalsOf(userId).all = !enabledFrom(await readJson(context))
        backend.state.changed()
        return context.json(answer(userId))
      })
      app.patch(`${path}/sources/:key`, async (context) => {
        const { userId } = context.get('session')
        const key = context.req.param('key')
        if (!SOURCES.some(({ sourceKey }) => sourceKey === key)) {
          throw new ApiFailure(404, 'source_not_found', '没有这个来源')
        }
        const isOn = enabledFrom(await readJson(context))
        const refusals = refusalsOf(userId)
        // Removed before it may be added again, so switching a source off twice still leaves one
        // entry.
        refusals.sources = refusals.sources.filter((each) => each !== key)
        if (!isOn) refusals.sources.push(key)
        backend.state.changed()
        return context.json(answer(userId))
      })
    },
  }
}
