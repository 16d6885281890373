/*
 * Keeps one set of compliance gates for the whole backend and records on each user what they have
 * confirmed. Clients read the gates from a path listed as open, while a control route replaces
 * them. Confirmations and the suspicion that a user is a minor go through changeUser instead of
 * this state slice.
 */
import { changeUser } from '../accounts/users'
import { meRecordOf } from '../accounts/me-record'
import type { CreateDomain } from '../context'
import { readJson, text, type RequestContext } from '../http'

const DEFAULT_GATES = {
  batteryStoreRequiresCompliance: false,
  youthAdultAckRequiresCompliance: false,
  youthDisclosureEnabled: false,
  youthDisclosureDelaySeconds: 2,
  youthDisclosureReshowIntervalSeconds: 86_400,
  youthDisclosureReshowOnColdStart: true,
  suspectedMinorForceRealName: false,
  iosNonChinaStorefrontSkipYouthDisclosure: false,
}

/** Rules about minors that hold without a new client, and what users have confirmed about them. */
export const compliance: CreateDomain = (backend) => {
  // The defaults are copied, so the state never shares an object with the constant.
  const state = backend.state.slice('compliance', () => ({ gates: { ...DEFAULT_GATES } }))
  // Makes the handler for one field. timeOf runs on each request, so the stamp is the time of the
  // request; a null clears the field.
  const confirm =
    (field: 'youthDisclosureAdultAckAt' | 'aiExplicitMarkAckAt', timeOf: () => string | null) =>
    (context: RequestContext) => {
      const { userId } = context.get('session')
      changeUser(backend, userId, { [field]: timeOf() })
      return context.json({ user: meRecordOf(backend, userId) })
    }
  const now = () => new Date().toISOString()

  return {
    open: ['/v1/compliance/gates'],
    routes(app) {
      app.get('/v1/compliance/gates', (context) => context.json({ gates: state.gates }))
      app.post('/v1/youth-disclosure/adult-ack', confirm('youthDisclosureAdultAckAt', now))
      app.post('/v1/ai-explicit-mark/ack', confirm('aiExplicitMarkAckAt', now))
      // The mark on pictures is shown again.
      app.post(
        '/v1/ai-explicit-mark/open',
        confirm('aiExplicitMarkAckAt', () => null),
      )
    },
    control(app) {
      /** Changes the gates given, from the defaults on. */
      app.post('/compliance-gates', async (context) => {
        // Starts from the defaults, not from the current gates: a gate left out of the request
        // falls back to its default.
        state.gates = { ...DEFAULT_GATES, ...(await readJson(context)) }
        backend.state.changed()
        return context.json(state)
      })
      app.post('/suspected-minor', async (context) => {
        const { userId, suspected } = await readJson(context)
        // Only a literal false clears the mark; leaving suspected out sets it.
        changeUser(backend, text(userId), { suspectedMinorAt: suspected === false ? null : now() })
        return context.json({})
      })
    },
  }
}
