/*
 * Turns a reader's ordering statistics into an ordered roll of slips, ready to be shown.
 * buildMineSlips goes through the statistics in a fixed order and adds a slip only where there is
 * something to tell; a closing slip follows, or a single empty one if nothing was added. Badges
 * collected on the way are the candidates for the closing slip's stamp, which changes with the
 * date, while notes, badges and quotes are drawn through the random function. Amounts stay in
 * cents until the given yuan function writes them.
 */
import type { TarvoMineStats } from '../data/tarvo-records'
import { MINE_BOSS_QUOTES, MINE_SLIP_NOTES, MINE_TITLES } from './mine-words'

export type MineSlipKind =
  | 'overview'
  | 'shops'
  | 'dishes'
  | 'receiver'
  | 'giver'
  | 'busiest'
  | 'night'
  | 'invest'
  | 'wished'
  | 'boss'
  | 'end'
  | 'empty'

export interface MineFigure {
  text: string
  unit: string
  /** What it counts up to; words don't count. */
  num?: number
  /** The number is an amount in cents. */
  money?: boolean
}

export interface MineFace {
  initial: string
  image: string | null
}

export interface MineRankingRow {
  name: string
  image: string | null
  value: string
}

/** One slip of the roll that tells somebody's life with the shop. */
export interface TarvoMineSlipData {
  kind: MineSlipKind
  layout: 'number' | 'ranking' | 'person' | 'list' | 'summary'
  lead: string
  big: MineFigure | null
  image: string | null
  /** Best first. */
  rows: MineRankingRow[]
  quote: { text: string; from: string } | null
  /**
   * me is the reader; dir tells whether the reader gives to this person or receives from them.
   */
  person: (MineFace & { me: MineFace; dir: 'to' | 'from'; self: boolean }) | null
  /** The title of the day, on the last slip. */
  stamp: string | null
  support: string
  /** This slip's title, a candidate for the title of the day. */
  badge: string | null
  note: string
}

export interface MineSlipOptions {
  /** "2026-03-05" */
  today: string
  yuan: (cents: number) => string
  name: string | null
  avatarUrl: string | null
  random?: () => number
}

type Hours = TarvoMineStats['hours']

const LATE_NIGHT_ENDS = 6
const DAY_MS = 86_400_000

/**
 * Counts days since 1970-01-01 in UTC, so neither the device's time zone nor summer time shifts
 * it; 2024-10-04 gives 20000.
 */
export const dayNumber = (day: string): number => Math.floor(Date.parse(`${day}T00:00:00Z`) / DAY_MS)

const times = (count: number) => `${count} 次`
const portions = (count: number) => `${count} 份`
const joined = (...parts: (string | false | null)[]) => parts.filter(Boolean).join(' · ')
/**
 * Spreading splits by code points, so an emoji made of a surrogate pair isn't cut in half; a blank
 * name gives the fallback sign.
 */
const initialOf = (name: string) => [...name.trim()][0] ?? '友'

function shortName(name: string): string {
  const letters = [...name.trim()]
  return letters.length > 8 ? `${letters.slice(0, 8).join('')}…` : letters.join('')
}

function pick(list: readonly string[], random: () => number): string {
  // The upper bound covers a random function that returns 1; for an empty list the index is -1 and
  // the result an empty string.
  return list[Math.min(list.length - 1, Math.floor(random() * list.length))] ?? ''
}

function titleFor(category: keyof typeof MINE_TITLES, count: number, random: () => number): string {
  // The first row whose limit lies above the count wins, so the rows have to be sorted by below. A
  // count beyond all limits gives an empty title.
  const row = MINE_TITLES[category].find(({ below }) => count < below)
  return pick(row?.titles ?? [], random)
}

/** The earliest of the busiest hours. */
const busiestOf = (hours: Hours) =>
  [...hours].sort((a, b) => b.count - a.count || a.hour - b.hour)[0] ?? { hour: 0, count: 0 }

/** When somebody orders: late at night, or else at which hour most. */
export function mineHoursSummary(hours: Hours, random: () => number) {
  if (!hours.length) return null
  // Hours 0 to 5 count as late.
  const late = hours.filter(({ hour }) => hour < LATE_NIGHT_ENDS)
  const count = late.reduce((sum, each) => sum + each.count, 0)
  // A single late order takes precedence over any number in the daytime. count then covers all
  // late hours, while only the busiest of them is named.
  if (count > 0) {
    const { hour } = busiestOf(late)
    return {
      isLate: true,
      count,
      lead: '夜深了，你还点过',
      big: { text: String(count), unit: '单', num: count },
      support: `最常在${hour === 0 ? '零点' : `凌晨 ${hour} 点`}`,
      title: titleFor('night', count, random),
    }
  }
  // Here the title goes by the hour itself, not by how many orders fell in it.
  const peak = busiestOf(hours)
  return {
    isLate: false,
    count: peak.count,
    lead: '你最常在这个时间点下单',
    big: { text: String(peak.hour), unit: '点', num: peak.hour },
    support: `这个时间点下过 ${peak.count} 单`,
    title: titleFor('hour', peak.hour, random),
  }
}

/** Another of the earned titles each day. */
export function mineTitleOfDay(titles: readonly (string | null)[], today: string): string | null {
  // Several slips can carry the same badge; the set gives each title one turn. With no title left
  // the remainder is NaN, the lookup finds nothing and the result is null.
  const earned = [...new Set(titles.filter((title) => title !== null && title !== ''))]
  return earned[dayNumber(today) % earned.length] ?? null
}

export function buildMineSlips(stats: TarvoMineStats, options: MineSlipOptions): TarvoMineSlipData[] {
  const { today, yuan, avatarUrl, random = Math.random } = options
  const name = options.name?.trim() ?? ''
  const me: MineFace = { initial: name ? initialOf(name) : '你', image: avatarUrl }
  const note = (row: keyof typeof MINE_SLIP_NOTES) => pick(MINE_SLIP_NOTES[row], random)
  const title = (category: keyof typeof MINE_TITLES, count: number) => titleFor(category, count, random)
  const counted = (num: number, unit: string): MineFigure => ({ text: String(num), unit, num })
  const words = (text: string): MineFigure => ({ text, unit: '' })
  const slips: TarvoMineSlipData[] = []
  // The defaults come first so that a slip states only what differs; kind has none and must be
  // given.
  const add = (slip: Pick<TarvoMineSlipData, 'kind'> & Partial<TarvoMineSlipData>) =>
    slips.push({
      layout: 'number',
      lead: '',
      big: null,
      image: null,
      rows: [],
      quote: null,
      person: null,
      stamp: null,
      support: '',
      badge: null,
      note: '',
      ...slip,
    })

  const { orderCount, spentCents, topReceiver, topGiver, busiestDay, busiestDayCount } = stats
  if (orderCount > 0) {
    add({
      kind: 'overview',
      lead: name ? `${shortName(name)}，你在Tarvo一共点了` : '你在Tarvo一共点了',
      big: counted(orderCount, '单'),
      support: joined(
        stats.shopKinds > 0 && `尝过 ${stats.shopKinds} 家店`,
        stats.dishKinds > 0 && `${stats.dishKinds} 个菜`,
      ),
      badge: title('orders', orderCount),
      note: note(orderCount === 1 ? 'overviewFirst' : orderCount >= 20 ? 'overviewMany' : 'overview'),
    })
  }
  // The first shop stands for the top one: its count earns the badge, so the list has to come best
  // first.
  if (stats.topShops[0]) {
    add({
      kind: 'shops',
      layout: 'ranking',
      lead: '你最常光顾的店',
      rows: stats.topShops.map((shop) => ({
        name: shop.name,
        image: shop.avatarUrl,
        value: times(shop.orderCount),
      })),
      badge: title('shops', stats.topShops[0].orderCount),
      note: note('shops'),
    })
  }
  const dishRows = (dishes: TarvoMineStats['topDishes']) =>
    dishes.map((dish) => ({ name: dish.name, image: dish.imageUrl, value: portions(dish.count) }))
  if (stats.topDishes[0]) {
    add({
      kind: 'dishes',
      layout: 'ranking',
      lead: '你最爱吃的菜',
      rows: dishRows(stats.topDishes),
      badge: title('dishes', stats.topDishes[0].count),
      note: note('dishes'),
    })
  }
  if (topReceiver) {
    const { self, count } = topReceiver
    // Ordering for oneself puts the reader's own face in both places.
    const other = self ? me : { initial: initialOf(topReceiver.name), image: topReceiver.avatarUrl }
    add({
      kind: 'receiver',
      layout: 'person',
      lead: '你最常点给的人是',
      person: { ...other, me, dir: 'to', self },
      big: words(self ? '你自己' : topReceiver.name || '一位朋友'),
      support: `一共 ${times(count)}`,
      badge: title(self ? 'receiverSelf' : 'receiver', count),
      note: note(self ? 'receiverSelf' : 'receiverOther'),
    })
  }
  if (topGiver) {
    add({
      kind: 'giver',
      layout: 'person',
      lead: '最常为你点单的人是',
      person: { initial: initialOf(topGiver.name), image: topGiver.avatarUrl, me, dir: 'from', self: false },
      big: words(topGiver.name || '一位朋友'),
      support: `一共 ${times(topGiver.count)}`,
      badge: title('giver', topGiver.count),
      note: note('giver'),
    })
  }
  // Without a busiest day the array is empty, year is undefined and the slip is left out. Number
  // drops leading zeros: 2025-12-03 becomes 12月3日.
  const [year, month, day] = busiestDay?.split('-') ?? []
  if (year && busiestDayCount > 0) {
    add({
      kind: 'busiest',
      lead: '这一天，你胃口最好',
      big: words(`${Number(month)}月${Number(day)}日`),
      support: joined(!today.startsWith(year) && `${year}年`, `那天点了 ${times(busiestDayCount)}`),
      badge: title('busiest', busiestDayCount),
      note: note(busiestDayCount >= 2 ? 'busiest' : 'busiestOne'),
    })
  }
  const hours = mineHoursSummary(stats.hours, random)
  if (hours) {
    const { isLate, count, lead, big, support } = hours
    // Night dishes only fit when there were late orders; otherwise the slip shows the figure from
    // the summary.
    const ranked = isLate && stats.topNightDishes.length > 0
    add({
      kind: 'night',
      ...(ranked
        ? {
            layout: 'ranking',
            lead: '深夜，你最常点的是',
            rows: dishRows(stats.topNightDishes),
            support: joined(`凌晨点了 ${count} 单`, support),
          }
        : { lead, big, support }),
      badge: hours.title,
      note: note(isLate ? (count >= 3 ? 'night' : 'nightFew') : 'peak'),
    })
  }
  // The check also keeps the average from dividing by 0. 950 cents over 4 orders give 238 after
  // rounding.
  if (orderCount > 0) {
    add({
      kind: 'invest',
      lead: '你为这个世界投资了',
      big: { text: yuan(spentCents), unit: 'Orvil', num: spentCents, money: true },
      support: `平均每单 ${yuan(Math.round(spentCents / orderCount))} Orvil`,
      note: note('invest'),
    })
  }
  // Wished shops without an order yet still get a slip, with a figure of 0 and a note of their
  // own.
  const wishes = stats.wishedShops.length
  if (wishes) {
    add({
      kind: 'wished',
      lead: '你许愿开出的店，已经接了',
      big: counted(stats.wishedOrderCount, '单'),
      support: joined(`许愿开出 ${wishes} 家店`, `产生效益 ${yuan(stats.wishedEarnedCents)} Orvil`),
      badge: title('wished', wishes),
      note: note(stats.wishedOrderCount > 0 ? 'wished' : 'wishedNone'),
    })
  }
  const best = stats.topWishedShop
  // No badge is set here, so this slip adds no candidate for the stamp. The shop's name goes in
  // through a function because replace would read signs like $& in a plain string as patterns.
  if (best) {
    add({
      kind: 'boss',
      layout: 'list',
      lead: '你许愿的店里，挣得最多的是',
      big: words(best.name),
      image: best.avatarUrl,
      support: joined(
        best.bossName ? `老板 ${best.bossName}` : '一位老板',
        `接了 ${best.acceptedCount} 单`,
        `挣了 ${yuan(best.earnedCents)} Orvil`,
      ),
      quote: {
        text: pick(MINE_BOSS_QUOTES, random).replace('{shop}', () => best.name),
        from: best.bossName || '老板',
      },
    })
  }
  // The stamp is drawn from the slips so far, before the closing one joins them.
  if (slips.length) {
    const stamp = mineTitleOfDay(
      slips.map(({ badge }) => badge),
      today,
    )
    add({ kind: 'end', layout: 'summary', lead: '谢谢你，来Tarvo', stamp, note: note('end') })
  } else {
    add({ kind: 'empty', layout: 'summary', lead: '这里还空着', note: note('empty') })
  }
  return slips
}
