/*
 * Reads and claims the daily login reward and the monthly owner trial through one shared request
 * function. That function demands an access token, adds the time zone and turns a refusal into an
 * Error carrying the HTTP status. Each claim has the same answer type as its read, so callers can
 * handle both alike.
 */
import { deviceTimeZone } from '@/core/profile/device-time-zone'
import { getAccessToken } from '@/core/session/access'
import { callApi, type ApiCall } from '@/platform/call-api'
import { textOf } from '@/platform/read-values'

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

export async function marketingRewardFetch<Answer>(path: string, call: ApiCall = {}): Promise<Answer> {
  if (!getAccessToken()) throw new Error('marketing_reward_unauthorized')
  // The caller's own headers come last and can therefore replace the time zone.
  const headers = { 'X-User-Timezone': deviceTimeZone(), ...call.headers }
  const { ok, status, text, json, fields } = await callApi(path, { ...call, headers })
  if (ok) return json as Answer
  const code = textOf(fields.error)
  // Without parsed JSON the raw text speaks; otherwise the message does, then the code. If all are
  // empty, a 503 reads marketing_reward_http_503.
  const said = json === undefined ? text : textOf(fields.message) || code
  const failure = new Error(said || `marketing_reward_http_${status}`)
  // A blank code leaves an empty string here, from which Object.assign copies nothing, so the
  // error has a code property only when the server named one.
  throw Object.assign(failure, { status }, code.trim() && { code: code.trim() })
}

const claim = { method: 'POST', body: {} } as const

export const getDailyLoginReward = (): Promise<DailyLoginReward> =>
  marketingRewardFetch('/v1/marketing/daily-login-reward/me')

export const claimDailyLoginReward = (): Promise<DailyLoginReward> =>
  marketingRewardFetch('/v1/marketing/daily-login-reward/claim', claim)

export const getMonthlyOwnerTrial = (): Promise<MonthlyOwnerTrial> =>
  marketingRewardFetch('/v1/marketing/monthly-owner-trial/me')

export const claimMonthlyOwnerTrial = (): Promise<MonthlyOwnerTrial> =>
  marketingRewardFetch('/v1/marketing/monthly-owner-trial/claim', claim)
