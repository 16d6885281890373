/*
 * Keeps one claim time per user and one switch for the whole offer in the same state slice. The
 * session routes read and claim it, and the control route turns the offer on or off. Switching it
 * off blocks new claims but leaves earlier ones reported as claimed.
 */
import type { CreateDomain } from '../context'
import { ApiFailure, readJson } from '../http'

/** Membership for a month, free for those who came first. */
export const monthlyTrial: CreateDomain = (backend) => {
  const state = backend.state.slice('monthlyTrial', () => ({
    enabled: true,
    claimedAt: {} as Record<string, string>,
  }))
  const trialOf = (userId: string) => ({
    claimed: Boolean(state.claimedAt[userId]),
    qualification: { enabled: state.enabled },
  })
  return {
    routes(app) {
      app.get('/v1/marketing/monthly-owner-trial/me', (context) =>
        context.json(trialOf(context.get('session').userId)),
      )
      app.post('/v1/marketing/monthly-owner-trial/claim', (context) => {
        const { userId } = context.get('session')
        if (!state.enabled) throw new ApiFailure(403, 'monthly_owner_trial_disabled')
        // A repeated claim keeps the first time and still answers normally.
        state.claimedAt[userId] ??= new Date().toISOString()
        backend.state.changed()
        return context.json(trialOf(userId))
      })
    },
    control(app) {
      app.post('/monthly-trial', async (context) => {
        // Anything but an explicit false enables it, so an empty body does too.
        state.enabled = (await readJson(context)).enabled !== false
        backend.state.changed()
        return context.json({})
      })
    },
  }
}
