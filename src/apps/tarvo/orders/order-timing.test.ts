/*
 * Checks the map's progress share and the bubble's text side by side, from one table of order
 * changes and minutes passed. A row names only what differs from a base order that was paid and
 * accepted at the same instant with twenty minutes promised.
 */
import { expect, test } from 'vitest'
import type { TarvoOrder } from '../data/tarvo-records'
import { bubbleText, mapProgress } from './order-timing'

const START = Date.parse('2026-05-01T10:00:00Z')
const minutes = (count: number) => START + count * 60_000
const order = (more: Partial<TarvoOrder>): TarvoOrder => ({
  id: 'o',
  status: 'accepted',
  paidAt: new Date(START).toISOString(),
  statusChangedAt: new Date(START).toISOString(),
  etaMinutes: 20,
  ...more,
})

// Twenty promised minutes give 20 * 0.3 = 6, cut to 4 minutes to the shop, which is the first
// text. With nothing passed yet the share is 0, raised to its floor of 0.03.
test.each<[string, Partial<TarvoOrder>, number, number, string]>([
  ['just accepted', {}, 0, 0.03, '约 4 分钟到达商家'],
  ['half way to the shop', { etaMinutes: 10 }, 1.5, 0.5, '约 2 分钟到达商家'],
  ['near, a minute at least', { etaMinutes: 2 }, 0.5, 0.5, '约 1 分钟到达商家'],
  ['at the shop', {}, 5, 1, '已到达商家'],
  ['without a time', { statusChangedAt: undefined }, 1, 0.5, '约 1 分钟到达商家'],
  ['half way home', { status: 'delivering' }, 10, 0.5, '约 10 分钟送达'],
  ['late', { status: 'delivering' }, 30, 0.97, '骑手即将送达'],
  [
    'a last leg of a moment',
    { status: 'delivering', statusChangedAt: new Date(minutes(20)).toISOString() },
    20.5,
    0.5,
    '骑手即将送达',
  ],
  ['on the way without a promise', { status: 'delivering', etaMinutes: null }, 5, 0, '骑手正在送货'],
  ['waiting', { status: 'paid' }, 1, 0, '等待商家接单'],
])('%s', (_, more, passed, progress, text) => {
  expect(mapProgress(order(more), minutes(passed), false)).toBeCloseTo(progress)
  expect(bubbleText(order(more), minutes(passed))).toBe(text)
})
