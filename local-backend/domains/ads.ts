/*
 * Pays limited batteries for rewarded ads. A client opens a session, then reports the view and
 * asks for the grant in either order; payment comes once both have arrived. Sessions live in the
 * backend's ads state, and the daily allowance is counted from them instead of being stored as a
 * number. The control route changes the switches that decide whether new sessions may open, while
 * sessions already open can still be finished.
 */
import { randomUUID } from 'node:crypto'
import type { CreateDomain } from '../context'
import { ApiFailure, readJson, type RequestContext } from '../http'
import { giveLimitedBatteries } from '../battery/assets'

const PLACEMENT = {
  key: 'reward.chat_coin',
  placementId: 'local-rewarded-video',
  rewardEnabled: true,
  rewardAmount: 3,
  rewardAsset: 'REWARD_COIN',
  rewardExpireHours: 24,
  rewardLabel: '限时小电池',
}
const ADS_A_DAY = 5

interface AdSession {
  userId: string
  /**
   * The day it was opened, in UTC+8. A grant that arrives after midnight still counts against this
   * day.
   */
  day: string
  shown: boolean
  granted: boolean
  /**
   * Remembers a grant request that came before the view, so that the report can pay without being
   * asked again.
   */
  isGrantAsked?: boolean
}

/**
 * Shifts the clock by eight hours and then reads the UTC date, so the day turns at 16:00 UTC
 * whatever time zone the machine uses.
 */
const today = (): string => new Date(Date.now() + 8 * 60 * 60 * 1000).toISOString().slice(0, 10)

/** Batteries for whoever watches an ad: a few times a day, once for each ad that was seen. */
export const ads: CreateDomain = (backend) => {
  const state = backend.state.slice('ads', () => ({
    enabled: true,
    review: { applies: false, open: true },
    sessions: {} as Record<string, AdSession>,
  }))
  // Counts paid sessions opened today: two of them leave 5 - 2 = 3. A session that was opened but
  // never paid uses up nothing.
  const leftFor = (userId: string): number => {
    const watched = Object.values(state.sessions).filter(
      (session) => session.userId === userId && session.day === today() && session.granted,
    )
    return Math.max(0, ADS_A_DAY - watched.length)
  }
  const sessionOf = (context: RequestContext): AdSession => {
    const session = state.sessions[context.req.param('id') ?? '']
    // An unknown id and another user's session get the same 404, so the answer does not tell
    // whether the id exists.
    if (session?.userId !== context.get('session').userId) throw new ApiFailure(404, 'ad_session_not_found')
    return session
  }
  /** Once, and only for what was seen; whoever asked before that was reported gets it with the report. */
  function grant(session: AdSession): void {
    if (!session.shown || session.granted) return
    session.granted = true
    giveLimitedBatteries(backend, session.userId, PLACEMENT.rewardAmount, '看视频奖励')
  }
  const isUnderReview = () => state.review.applies && !state.review.open

  return {
    routes(app) {
      app.get('/v1/store-review-gate', (context) => context.json(state.review))
      app.get('/v1/ad/config', (context) => {
        const remainToday = leftFor(context.get('session').userId)
        return context.json({
          enabled: state.enabled,
          provider: 'local',
          appId: 'local-ads',
          placements: [{ ...PLACEMENT, remainToday }],
          summary: {
            lead: `每次可得 ${PLACEMENT.rewardAmount} 个${PLACEMENT.rewardLabel}`,
            remain: `今日剩 ${remainToday} 次`,
          },
        })
      })
      app.post('/v1/ad/sessions', async (context) => {
        const { userId } = context.get('session')
        const { placementKey } = await readJson(context)
        if (isUnderReview()) throw new ApiFailure(403, 'store_review_closed')
        if (!state.enabled || placementKey !== PLACEMENT.key) {
          throw new ApiFailure(404, 'ad_placement_unavailable')
        }
        // Zero left is falsy and stops here, before a session is stored.
        if (!leftFor(userId)) throw new ApiFailure(429, 'ad_daily_cap')
        const sessionId = randomUUID()
        state.sessions[sessionId] = { userId, day: today(), shown: false, granted: false }
        backend.state.changed()
        const { rewardEnabled, rewardAmount, rewardAsset } = PLACEMENT
        return context.json({ sessionId, rewardEnabled, rewardAmount, rewardAsset })
      })
      app.post('/v1/ad/sessions/:id/view', async (context) => {
        const session = sessionOf(context)
        // Only a literal true counts as seen. A later report without it clears the flag but takes
        // back no batteries.
        session.shown = (await readJson(context)).shown === true
        if (session.isGrantAsked) grant(session)
        backend.state.changed()
        return context.json({})
      })
      app.post('/v1/ad/sessions/:id/grant', (context) => {
        const session = sessionOf(context)
        session.isGrantAsked = true
        grant(session)
        backend.state.changed()
        // Stays granted on repeated requests, since the status reads the stored flag and not
        // whether this call paid.
        return context.json({ status: session.granted ? 'granted' : 'pending' })
      })
      app.post('/v1/ad/play-logs', (context) => context.json({}))
      app.post('/v1/ad/platform-snapshots', (context) => context.json({}))
    },
    control(app) {
      /** `{enabled: false}` switches ads off, `{review: {applies: true, open: false}}` plays a store's review. */
      app.post('/ads', async (context) => {
        const { enabled, review } = await readJson(context)
        if (typeof enabled === 'boolean') state.enabled = enabled
        // Merged into the stored object, so sending only one of the two review flags leaves the
        // other as it was.
        if (review) Object.assign(state.review, review)
        backend.state.changed()
        return context.json(state.review)
      })
    },
  }
}
