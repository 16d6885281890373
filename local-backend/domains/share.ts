/*
 * Lists the share templates and records the shares that users report. An event is checked against
 * the template it names and then stored once under its user and client event id.
 */
import type { CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'

interface Share {
  userId: string
  templateKey: string
  sourceId: string
  method: string
  at: string
}

const TEMPLATES = [
  {
    id: 'voice-memo-card',
    key: 'voice_memo_card',
    sceneKey: 'voice_memo',
    outputKind: 'video',
    methods: ['save'],
    enabled: true,
  },
]

/** What can be made into a share video, and what was shared. */
export const share: CreateDomain = ({ state }) => {
  // Keys join user and event id, so two users can send the same event id without meeting.
  const shares = state.slice<Record<string, Share>>('shares', () => ({}))
  return {
    routes(app) {
      app.get('/v1/share/templates', (context) => context.json({ templates: TEMPLATES }))
      app.post('/v1/share/events', async (context) => {
        const body = await readJson(context)
        const eventId = text(body.clientEventId)
        const method = text(body.method)
        const template = TEMPLATES.find(({ key }) => key === body.templateKey)
        // An unknown template gives undefined here and is refused just like a method that the
        // template doesn't list.
        if (!eventId || !template?.methods.includes(method)) throw new ApiFailure(400, 'share_event_invalid')
        const { userId } = context.get('session')
        const at = new Date().toISOString()
        // The same event sent again is the same event.
        shares[`${userId}:${eventId}`] ??= {
          userId,
          templateKey: template.key,
          sourceId: text(body.sourceId),
          method,
          at,
        }
        state.changed()
        // A repeated event gets the same answer, while the first record and its time stay.
        return context.json({ ok: true })
      })
    },
  }
}
