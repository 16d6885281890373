import { userOf } from '../accounts/users'
import type { CreateDomain } from '../context'
import { readJson, text, type RequestContext } from '../http'
import { giveLimitedBatteries } from '../battery/assets'

const AMOUNTS = [2, 2, 3, 3, 5, 5, 10]
const DEFAULT_ZONE = 'Asia/Shanghai'
const DAY_MS = 24 * 60 * 60 * 1000

interface Streak {
  /** The reward day of the last claim, '' before the first. */
  claimedOn: string
  /** Which day of the cycle that was. */
  day: number
  /** Offered already on the day of registration; for tests and demos. */
  offeredAtOnce: boolean
}

function dayIn(timeZone: string, instant: number): string {
  return new Intl.DateTimeFormat('en-CA', { timeZone, dateStyle: 'short' }).format(instant)
}

function zoneOf(context: RequestContext): string {
  const zone = context.req.header('x-user-timezone') || DEFAULT_ZONE
  try {
    dayIn(zone, 0)
    return zone
  } catch {
    return DEFAULT_ZONE
  }
}

/** A few batteries for whoever comes by each day; a missed day begins the week anew. */
export const dailyReward: CreateDomain = (backend) => {
  const streakOf = (userId: string): Streak =>
    (backend.state.slice<Record<string, Streak>>('dailyReward', () => ({}))[userId] ??= {
      claimedOn: '',
      day: 0,
      offeredAtOnce: false,
    })

  function rewardFor(userId: string, timeZone: string) {
    const { claimedOn, day, offeredAtOnce } = streakOf(userId)
    const today = dayIn(timeZone, Date.now())
    // A journey westwards leads back to a day whose reward is gone.
    const claimed = claimedOn >= today
    const goesOn = claimedOn === dayIn(timeZone, Date.now() - DAY_MS)
    const dayIndex = claimed ? day : goesOn ? (day % AMOUNTS.length) + 1 : 1
    const statusOf = (tier: number) => {
      if (tier < dayIndex || (tier === dayIndex && claimed)) return 'claimed'
      return tier === dayIndex ? 'today' : 'upcoming'
    }
    const amount = AMOUNTS[dayIndex - 1] ?? 0
    return {
      reward: { enabled: true, amount, title: '打卡充电奖励' },
      claimed,
      status: claimed ? 'GRANTED' : 'AVAILABLE',
      todayAmount: amount,
      cycle: {
        dayIndex,
        tiers: AMOUNTS.map((each, index) => ({ day: index + 1, amount: each, status: statusOf(index + 1) })),
      },
      triggerDate: today,
      timeZone,
      // Nobody is drawn to it on their first day.
      outreachEligible: offeredAtOnce || Date.now() - Date.parse(userOf(backend, userId).createdAt) > DAY_MS,
    }
  }

  return {
    routes(app) {
      app.get('/v1/marketing/daily-login-reward/me', (context) =>
        context.json(rewardFor(context.get('session').userId, zoneOf(context))),
      )
      app.post('/v1/marketing/daily-login-reward/claim', (context) => {
        const { userId } = context.get('session')
        const timeZone = zoneOf(context)
        const { claimed, todayAmount, cycle, triggerDate } = rewardFor(userId, timeZone)
        if (!claimed) {
          Object.assign(streakOf(userId), { claimedOn: triggerDate, day: cycle.dayIndex })
          giveLimitedBatteries(backend, userId, todayAmount, '打卡充电奖励')
        }
        return context.json(rewardFor(userId, timeZone))
      })
    },
    control(app) {
      app.post('/daily-reward', async (context) => {
        const { userId, ...changes } = await readJson(context)
        const streak = Object.assign(streakOf(text(userId)), changes)
        backend.state.changed()
        return context.json(streak)
      })
    },
  }
}
