/*
 * Feeds partial statistics through normalising into the slip builder and checks which slips
 * appear, in what order and with which words; the last test covers the summary of hours and the
 * title of the day.
 */
import { expect, test } from 'vitest'
import { normalizeTarvoMineStats } from '../data/mine-stats'
import { formatPriceCents } from '../data/price-text'
import { buildMineSlips, mineHoursSummary, mineTitleOfDay } from './mine-slips'
import { MINE_TITLES } from './mine-words'

const slipsOf = (stats: object, more: object = {}) =>
  buildMineSlips(normalizeTarvoMineStats(stats), {
    today: '2026-03-05',
    yuan: formatPriceCents,
    name: '一二三四五六七八九十',
    avatarUrl: null,
    // With 0 pick takes the first entry of a list, so notes, titles and quotes are predictable.
    random: () => 0,
    ...more,
  })

test('nothing ordered says so kindly; a wished shop alone earns no title', () => {
  expect(slipsOf({}).map(({ kind, note }) => [kind, note])).toEqual([['empty', '第一单，还在路上，不着急']])
  const [boss, end] = slipsOf({
    topWishedShop: { shopId: 's', name: '面馆', acceptedCount: 2, earnedCents: 950 },
  })
  expect(boss).toMatchObject({
    support: '一位老板 · 接了 2 单 · 挣了 9.5 Orvil',
    quote: { text: '谢谢你当初的一个愿望，让「面馆」真的开了张。', from: '老板' },
  })
  expect(end).toMatchObject({ kind: 'end', stamp: null })
})

test('a year becomes a roll of slips', () => {
  const slips = slipsOf({
    orderCount: 4,
    spentCents: 950,
    busiestDay: '2025-12-03',
    busiestDayCount: 2,
    topReceiver: { characterId: 'p', name: '小满', count: 3, self: true },
    hours: [
      { hour: 1, count: 2 },
      { hour: 12, count: 5 },
    ],
    topNightDishes: [{ name: '馄饨', count: 2 }],
  })
  // Two orders at 1 o'clock outweigh five at 12, so the night slip is about late orders.
  expect(slips.map(({ kind }) => kind)).toEqual(['overview', 'receiver', 'busiest', 'night', 'invest', 'end'])
  expect(slips[0]).toMatchObject({ lead: '一二三四五六七八…，你在Tarvo一共点了', badge: '尝鲜者' })
  // The year is shown because it differs from that of today.
  expect(slips[2]).toMatchObject({ big: { text: '12月3日' }, support: '2025年 · 那天点了 2 次' })
  expect(slips[3]).toMatchObject({ layout: 'ranking', support: '凌晨点了 2 单 · 最常在凌晨 1 点' })
  // 950 cents over 4 orders are 237.5, rounded to 238.
  expect(slips[4]).toMatchObject({
    big: { text: '9.5', num: 950, money: true },
    support: '平均每单 2.38 Orvil',
  })
})

test.each([
  [1, '第一单，就这样开始了', MINE_TITLES.orders[0]],
  [20, '你把好好吃饭，过成了日常', MINE_TITLES.orders[2]],
])('%i orders', (orderCount, note, { titles }) => {
  expect(slipsOf({ orderCount })[0]).toMatchObject({ note, badge: titles[0] })
})

test('of equal hours the earliest counts; each day stamps another title', () => {
  const hours = [19, 9].map((hour) => ({ hour, count: 3 }))
  expect(mineHoursSummary(hours, () => 0)).toMatchObject({ isLate: false, big: { num: 9 } })
  const titles = ['a', 'b', null, 'b', 'c', 'd', 'e']
  // Without null and the second b five titles remain; 2024-10-04 is day 20000, which leaves 0 and
  // so picks a.
  expect(mineTitleOfDay(titles, '2024-10-04')).toBe('a')
  expect(mineTitleOfDay(titles, '2024-10-05')).toBe('b')
})
