import { deviceTimeZone } from '@/core/profile/device-time-zone'
import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'

export interface DailyChargingTier {
  day: number
  amount: number
  /** "claimed", "today" or anything else for the days to come. */
  status: string
}

/** The reward of one day, as the server sends it. */
export interface DailyLoginReward {
  reward: { enabled?: boolean; amount?: number; title?: string }
  claimed?: boolean
  /** "FAILED" when the last grant failed and may be tried again. */
  status?: string
  todayAmount?: number
  cycle?: { dayIndex?: number; tiers?: DailyChargingTier[] }
  /** The reward day, as in "2026-12-22". */
  triggerDate?: string
  timeZone?: string
  outreachEligible?: boolean
}

export interface MonthlyOwnerTrial {
  claimed?: boolean
  qualification?: { enabled?: boolean }
}

export async function marketingRewardFetch<Answer>(path: string, options: RequestInit = {}): Promise<Answer> {
  const token = getAccessToken()
  if (!token) throw new Error('marketing_reward_unauthorized')
  const headers = new Headers(options.headers)
  headers.set('Authorization', `Bearer ${token}`)
  headers.set('X-User-Timezone', deviceTimeZone())
  if (options.body && !headers.has('Content-Type')) headers.set('Content-Type', 'application/json')
  const response = await fetch(apiUrl(path), { ...options, headers })
  const body = readBody(await response.text())
  if (response.ok) return body as Answer

  const { message, error } = Object(body) as { message?: unknown; error?: unknown }
  const said = [message, error].find((text) => typeof text === 'string' && text)
  const code = typeof error === 'string' ? error.trim() : ''
  const failure = new Error(String(said ?? `marketing_reward_http_${response.status}`))
  throw code ? Object.assign(failure, { code }) : failure
}

function readBody(text: string): unknown {
  if (!text) return undefined
  try {
    return JSON.parse(text)
  } catch {
    return { message: text }
  }
}

const claim = { method: 'POST', body: '{}' }

export const getDailyLoginReward = (): Promise<DailyLoginReward> =>
  marketingRewardFetch('/v1/marketing/daily-login-reward/me')

export const claimDailyLoginReward = (): Promise<DailyLoginReward> =>
  marketingRewardFetch('/v1/marketing/daily-login-reward/claim', claim)

export const getMonthlyOwnerTrial = (): Promise<MonthlyOwnerTrial> =>
  marketingRewardFetch('/v1/marketing/monthly-owner-trial/me')

export const claimMonthlyOwnerTrial = (): Promise<MonthlyOwnerTrial> =>
  marketingRewardFetch('/v1/marketing/monthly-owner-trial/claim', claim)
