/*
 * Collects what clients report about themselves in one state slice, oldest first, and gives the
 * whole list back on the control route. A POST handler checks a field or two of its body, passes
 * the body to keep under a channel name and answers 204 without content. A body that fails the
 * check ends in a 400 before anything is stored.
 */
import type { CreateDomain } from '../context'
import { ApiFailure, isRecord, readJson, text } from '../http'

interface Report {
  channel: 'journey' | 'diagnostic' | 'audit' | 'call' | 'audio'
  /** The signed-in user whose token came along, if one did. */
  userId: string | null
  receivedAt: string
  body: Record<string, unknown>
}

const KEPT = 500

/** What clients report of themselves. Read it under `/local/telemetry`. */
export const telemetry: CreateDomain = ({ state }) => {
  const reports = state.slice<{ list: Report[] }>('telemetry', () => ({ list: [] }))

  function keep(channel: Report['channel'], userId: string | undefined, body: Report['body']): void {
    reports.list.push({ channel, userId: userId ?? null, receivedAt: new Date().toISOString(), body })
    // With 501 reports the delete count is 1 and the oldest one goes. With 20 it is -480, which
    // splice treats as 0, so a short list stays whole.
    reports.list.splice(0, reports.list.length - KEPT)
    state.changed()
  }

  return {
    open: ['/v1/user-journey/events', '/v1/client-diagnostics/events'],
    routes(app) {
      app.post('/v1/user-journey/events', async (context) => {
        const event = await readJson(context)
        if (!text(event.eventName) || !text(event.anonymousId)) throw new ApiFailure(400, 'invalid_event')
        // The route is listed as open, so there may be no session here; the missing user id is
        // then stored as null.
        keep('journey', context.get('session')?.userId, event)
        return context.body(null, 204)
      })
      app.post('/v1/client-diagnostics/events', async (context) => {
        const { diagnosticId, event } = await readJson(context)
        if (!text(diagnosticId) || !isRecord(event)) throw new ApiFailure(400, 'invalid_event')
        keep('diagnostic', context.get('session')?.userId, { diagnosticId, ...event })
        return context.body(null, 204)
      })
      app.post('/v1/sensitive-input-audit/events', async (context) => {
        const hit = await readJson(context)
        if (!text(hit.hitType)) throw new ApiFailure(400, 'invalid_event')
        keep('audit', context.get('session').userId, hit)
        return context.body(null, 204)
      })
      app.post('/v1/client/telemetry/voice-call', async (context) => {
        const { events } = await readJson(context)
        if (!Array.isArray(events)) throw new ApiFailure(400, 'invalid_event')
        // A batch counts as one report: 30 events sent together take one of the 500 places. The
        // array is wrapped because a body has to be a record.
        keep('call', context.get('session').userId, { events })
        return context.body(null, 204)
      })
      app.post('/v1/client/telemetry/audio-playback', async (context) => {
        const failure = await readJson(context)
        if (!text(failure.errorName)) throw new ApiFailure(400, 'invalid_event')
        keep('audio', context.get('session').userId, failure)
        return context.body(null, 204)
      })
    },
    control(app) {
      app.get('/telemetry', (context) => context.json(reports.list))
    },
  }
}
