/*
 * Plays one user's day of ads against a fake backend and checks the batteries paid, the daily
 * limit and the reset at midnight in UTC+8.
 */
import { expect, it, vi } from 'vitest'
import { ads } from './ads'
import { batteryStore } from './battery-store'
import { createFakeBackend } from './fake-backend'

it('pays once for each ad that was seen, a few times a day', async () => {
  // Fakes Date alone, so real timers keep running; 04:00 UTC is noon in UTC+8.
  vi.useFakeTimers({ now: new Date('2026-12-22T04:00:00Z'), toFake: ['Date'] })
  const backend = createFakeBackend(ads, batteryStore)
  const post = async (path: string, body: object = {}) => {
    const answer = await backend.fetch(`/v1/ad/${path}`, { method: 'POST', body: JSON.stringify(body) })
    return answer.json() as Promise<Record<string, string>>
  }
  const batteries = async () => {
    const { asset } = await backend.get('/v1/battery-store/assets')
    return (asset as { availableCoinBalance: number }).availableCoinBalance
  }
  const open = () => post('sessions', { placementKey: 'reward.chat_coin' })

  const before = await batteries()
  for (let watched = 0; watched < 5; watched++) {
    const { sessionId } = await open()
    // Asked before the view is reported, so nothing is paid yet and the report has to pay.
    expect(await post(`sessions/${sessionId}/grant`)).toEqual({ status: 'pending' })
    await post(`sessions/${sessionId}/view`, { shown: true })
    // Asks again 0, 1, 2, 0 and 1 times; repeats must add nothing, so 5 ads give 5 × 3 = 15.
    for (let asked = 0; asked < watched % 3; asked++) await post(`sessions/${sessionId}/grant`)
  }
  expect((await batteries()) - before).toBe(15)
  expect(await open()).toMatchObject({ error: 'ad_daily_cap' })
  vi.setSystemTime('2026-12-22T16:00:00Z')
  expect(await open()).toHaveProperty('sessionId')
  backend.close()
  vi.useRealTimers()
})
