/*
 * Serves the settings for the client's own prompts and decides when the reminder about long use is
 * due. Its state starts as a copy of the defaults, and the control route rebuilds it part by part.
 * Foreground time belongs to another domain: eligibility compares it with the last reminder, and
 * the acknowledgement moves that mark forward.
 */
import type { CreateDomain } from '../context'
import { foregroundTimeOf } from '../engagement/foreground-time'
import { readJson, type RequestContext } from '../http'

const DEFAULTS = {
  usagePrompt: {
    enabled: true,
    intervalSeconds: 2 * 60 * 60,
    title: '你已经用了很久啦',
    body: '抬头看看远处，喝口水，让眼睛休息一会儿吧。',
    buttonText: '知道了',
  },
  opsNotice: {
    enabled: false,
    noticeId: 'maintenance',
    title: '今晚维护通知',
    body: '今晚 2:00 至 3:00 升级服务，期间消息会晚一点到。',
    buttonText: '知道了',
  },
  /** What's new in a version of the phone app, by version. */
  releaseNotes: {} as Record<string, { id: string; title: string; body: string }>,
  review: {
    enabled: true,
    minFirstSeenDays: 3,
    minLoadedNpcMessages: 60,
    requestIntervalDays: 90,
    perBuildOnce: true,
  },
}

/** What the client asks about before it speaks up by itself. */
export const prompts: CreateDomain = (backend) => {
  // Copied deeply, because the control route needs DEFAULTS unchanged to start from.
  const state = backend.state.slice('prompts', () => structuredClone(DEFAULTS))
  const timeOf = (context: RequestContext) => foregroundTimeOf(backend, context.get('session').userId)

  // The handlers of these paths never touch the session, whereas eligibility and ack do and are
  // not listed.
  return {
    open: [
      '/v1/health',
      '/v1/app-usage-prompt/config',
      '/v1/ops-top-notice/config',
      '/v1/release-notes/current',
      '/v1/app-review-prompt/config',
    ],
    routes(app) {
      app.get('/v1/health', (context) => {
        // No account at any of the makers' push services.
        const none = { configured: false }
        return context.json({
          status: 'ok',
          runtimeConfig: { oppoPush: none, honorPush: none, huaweiPush: none },
        })
      })
      app.get('/v1/app-usage-prompt/config', (context) => context.json({ config: state.usagePrompt }))
      app.get('/v1/app-usage-prompt/eligibility', (context) => {
        const { seconds, remindedAt } = timeOf(context)
        const { enabled, intervalSeconds } = state.usagePrompt
        return context.json({
          ...state.usagePrompt,
          shouldShow: enabled && seconds - remindedAt >= intervalSeconds,
          totalForegroundSeconds: Math.round(seconds),
        })
      })
      app.post('/v1/app-usage-prompt/ack', (context) => {
        const time = timeOf(context)
        // Writes into the other domain's record itself, so it has to be followed by the changed
        // call.
        time.remindedAt = time.seconds
        backend.state.changed()
        return context.json({})
      })
      app.get('/v1/ops-top-notice/config', (context) => context.json({ config: state.opsNotice }))
      app.get('/v1/release-notes/current', (context) =>
        context.json({ note: state.releaseNotes[context.req.query('version') ?? ''] ?? null }),
      )
      app.get('/v1/app-review-prompt/config', (context) => context.json({ config: state.review }))
    },
    control(app) {
      /** Changes the parts given, from the defaults on: `{opsNotice: {enabled: true}}`. */
      app.post('/prompts', async (context) => {
        const changes = await readJson(context)
        for (const part of Object.keys(DEFAULTS) as (keyof typeof DEFAULTS)[]) {
          // A part that the request leaves out goes back to its defaults, since Object(undefined)
          // spreads to nothing. Sending just opsNotice therefore also undoes an earlier change to
          // review. Assigning into state keeps the object that the routes hold.
          Object.assign(state, { [part]: { ...DEFAULTS[part], ...Object(changes[part]) } })
        }
        backend.state.changed()
        return context.json(state)
      })
    },
  }
}
