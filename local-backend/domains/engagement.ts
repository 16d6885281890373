/*
 * Exposes a user's notices, presence and push channels over HTTP, and leaves the work to the
 * engagement helpers. Requests act for the user of the session, whereas the control routes take
 * the user or a token from the caller. Changes to a single notice are followed by a fresh summary,
 * which is also announced when a user connects. Presence reports carry a lifetime in seconds, so
 * they have to be repeated to stay valid.
 */
import { streamSSE } from 'hono/streaming'
import type { CreateDomain } from '../context'
import { addTarget, removeTargets } from '../engagement/delivery-targets'
import { countForegroundTime } from '../engagement/foreground-time'
import { forgetNotices, keepNotices, markRead, noticeRecord, noticesOf } from '../engagement/notices'
import { notify } from '../engagement/notify'
import { waitForPushes } from '../engagement/phone-push'
import { noteActiveApp, notePhoneAway, notePhoneInFront } from '../engagement/presence'
import { changePushSettings, pushSettingsOf } from '../engagement/push-settings'
import { announceSummary, summaryOf } from '../engagement/summary'
import { vapidKeysOf } from '../engagement/web-push'
import { ApiFailure, isRecord, readJson, text, type RequestContext } from '../http'
import { onPeopleGone } from './characters'
import { onSessionEnded } from './sessions'

const BASE = '/v1/engagement'
/**
 * Upper bound for the lifetime of one presence report, however long the client asks for.
 */
const MAX_TTL_S = 120

/** Notices, who is there to see them, and how to reach those who aren't. */
export const engagement: CreateDomain = (backend) => {
  // Registered once when the domain is created: the end of a session takes its push targets along,
  // and a user who is gone takes the notices.
  onSessionEnded(backend, ({ id }) => removeTargets(backend, ({ sessionId }) => sessionId === id))
  onPeopleGone(backend, (userId) => forgetNotices(backend, userId))

  const userOf = (context: RequestContext) => context.get('session').userId
  // Searches among the caller's own notices, so someone else's id fails with the same 404 as one
  // that doesn't exist.
  const opened = (context: RequestContext) => {
    const notice = noticesOf(backend, userOf(context)).find(({ id }) => id === context.req.param('id'))
    if (!notice) throw new ApiFailure(404, 'notification_not_found')
    return notice
  }
  const readPresence = async (context: RequestContext) => {
    const { appId, deviceId, ttlSeconds } = await readJson(context)
    // A lifetime of 35 stays 35, 600 becomes 120, and a missing or unreadable one becomes 0.
    const ttl = Math.min(MAX_TTL_S, Number(ttlSeconds) || 0)
    return { userId: userOf(context), appId: text(appId), deviceId: text(deviceId), ttl }
  }

  return {
    routes(app) {
      app.get(`${BASE}/summary`, (context) => context.json(summaryOf(backend, userOf(context))))

      app.get(`${BASE}/notifications`, (context) => {
        const { cursor, limit, unreadOnly, category } = context.req.query()
        // A missing, unreadable or zero limit gives 20; 500 is cut to 100 and -5 raised to 1.
        const size = Math.min(100, Math.max(1, Number(limit) || 20))
        // The cursor is the order of the last notice already delivered, and the strict comparison
        // keeps that one from coming twice. This needs the list to run from the highest order
        // down. Filtering comes before cutting, so a page isn't thinned out by notices that don't
        // match.
        const found = noticesOf(backend, userOf(context))
          .filter(({ order }) => !cursor || order < Number(cursor))
          .filter(({ readAt }) => unreadOnly !== 'true' || !readAt)
          .filter((notice) => !category || notice.category === category)
        const page = found.slice(0, size)
        // With three matches and a limit of 2, the cursor is the order of the second; the next
        // page finds one match and returns null. Exactly two matches give null at once.
        const nextCursor = found.length > size ? String(page.at(-1)?.order) : null
        return context.json({ items: page.map(noticeRecord), nextCursor })
      })
      app.post(`${BASE}/notifications/clear-read`, (context) => {
        // The condition names what stays, not what goes.
        keepNotices(backend, userOf(context), ({ readAt }) => !readAt)
        return context.json({})
      })
      app.get(`${BASE}/notifications/:id`, (context) => context.json(noticeRecord(opened(context))))
      app.patch(`${BASE}/notifications/:id/read`, (context) => {
        const notice = opened(context)
        markRead(notice)
        backend.state.changed()
        // Announced after marking, so the summary can't be built while the notice still counts as
        // unread.
        announceSummary(backend, userOf(context))
        return context.json(noticeRecord(notice))
      })
      app.delete(`${BASE}/notifications/:id`, (context) => {
        const notice = opened(context)
        // Compares object identity, which works as long as the helpers hand out the stored notices
        // themselves and not copies.
        keepNotices(backend, userOf(context), (each) => each !== notice)
        announceSummary(backend, userOf(context))
        return context.json({})
      })

      app.get(`${BASE}/push-settings`, (context) =>
        context.json({ settings: pushSettingsOf(backend, userOf(context)) }),
      )
      app.patch(`${BASE}/push-settings`, async (context) => {
        const changes = await readJson(context)
        return context.json({ settings: changePushSettings(backend, userOf(context), changes) })
      })
      app.get(`${BASE}/vapid-public-key`, (context) =>
        context.json({ publicKey: vapidKeysOf(backend).publicKey }),
      )
      app.post(`${BASE}/delivery-targets`, async (context) => {
        addTarget(backend, context.get('session'), await readJson(context))
        return context.json({})
      })
      app.delete(`${BASE}/delivery-targets`, async (context) => {
        const { channel, target, deviceId } = await readJson(context)
        const userId = userOf(context)
        // One of the two is required, as the condition below would otherwise compare with an empty
        // device id.
        if (!text(target) && !text(deviceId)) throw new ApiFailure(400, 'invalid_delivery_target')
        // When both are given the target decides and the device id is ignored. User and channel
        // must match in either case, so nobody removes the targets of others.
        removeTargets(
          backend,
          (known) =>
            known.userId === userId &&
            known.channel === channel &&
            (text(target) ? known.target === text(target) : known.deviceId === text(deviceId)),
        )
        return context.json({})
      })

      app.post(`${BASE}/active-app`, async (context) => {
        const { userId, appId, ttl } = await readPresence(context)
        noteActiveApp(backend, userId, appId, ttl)
        return context.json({})
      })
      // Both platforms get the same two routes; the platform isn't passed on to the helpers.
      for (const platform of ['ios', 'android']) {
        app.post(`${BASE}/${platform}-foreground`, async (context) => {
          const { userId, deviceId, ttl } = await readPresence(context)
          notePhoneInFront(backend, userId, deviceId, ttl)
          // The lifetime granted for presence is also what is counted as time in front, after the
          // cap.
          countForegroundTime(backend, userId, ttl)
          return context.json({})
        })
        app.post(`${BASE}/${platform}-background`, async (context) => {
          const { userId, deviceId } = await readPresence(context)
          notePhoneAway(backend, userId, deviceId)
          return context.json({})
        })
      }
    },
    control(app) {
      app.post('/notify', async (context) => {
        const { userId, source, category, title, body, imageUrl, target, params, data } =
          await readJson(context)
        const notice = notify(backend, text(userId), {
          source: text(source),
          category: text(category),
          title: text(title),
          body: text(body),
          imageUrl: text(imageUrl) || null,
          target: text(target),
          params: isRecord(params) ? params : {},
          data: isRecord(data) ? data : {},
        })
        return context.json({ notificationId: notice.id })
      })
      /** Where the simulated phone waits for what its maker's push service would bring. */
      app.get('/phone-push/:token', (context) =>
        streamSSE(context, async (stream) => {
          const { token } = context.req.param()
          // The stream ends when this callback returns, so it waits on a promise that is resolved
          // only by the client leaving.
          await new Promise<void>((resolve) => {
            const stop = waitForPushes(backend, token, (push) => {
              void stream.writeSSE({ data: JSON.stringify(push) })
            })
            stream.onAbort(() => {
              // Unsubscribed first, so no further push is written to a stream that is ending.
              stop()
              resolve()
            })
          })
        }),
      )
    },
    connected: (userId) => announceSummary(backend, userId),
  }
}
