/*
 * Turns an untyped answer into complete statistics for the user's own page. Each field goes
 * through a small reader that replaces an unusable value by 0, null or an empty text, and list
 * entries lacking what they need are dropped. Lists are filtered before they are cut, so a bad
 * entry doesn't take the place of a good one.
 */
import { isDictionary, listOf, textOf } from '@/platform/read-values'
import type { TarvoMineStats, TarvoStatPerson, TarvoTopWishedShop } from './tarvo-records'

/**
 * Entries that aren't dictionaries become empty ones, so the callers can destructure them; the
 * filters then drop them.
 */
const entriesOf = (value: unknown) => listOf(value).map((entry) => (isDictionary(entry) ? entry : {}))

function countOf(value: unknown): number {
  // Numeric text is accepted and fractions are cut off: "12.9" gives 12, while -3, Infinity and
  // words give 0.
  const count = Number(value)
  return Number.isFinite(count) && count > 0 ? Math.trunc(count) : 0
}

/**
 * Checks the form of four, two and two digits, not whether the calendar has such a day.
 */
const dayOf = (value: unknown) => (/^\d{4}-\d{2}-\d{2}$/.test(textOf(value)) ? textOf(value) : null)
/**
 * Only absolute http or https addresses are kept; a relative path becomes null.
 */
const pictureOf = (value: unknown) => (/^https?:\/\//i.test(textOf(value)) ? textOf(value) : null)

export function normalizeTarvoMineStats(value: unknown): TarvoMineStats {
  const given = isDictionary(value) ? value : {}
  // The lists differ in what they demand: a top shop needs an order count above 0, a wished shop
  // may stand at 0. An hour must be whole and from 0 to 23, with a count above 0.
  return {
    days: countOf(given.days),
    firstOn: dayOf(given.firstOn),
    orderCount: countOf(given.orderCount),
    spentCents: countOf(given.spentCents),
    busiestDay: dayOf(given.busiestDay),
    busiestDayCount: countOf(given.busiestDayCount),
    topReceiver: normalizeTarvoStatPerson(given.topReceiver),
    topGiver: normalizeTarvoStatPerson(given.topGiver),
    topShops: entriesOf(given.topShops)
      .map(({ shopId, name, avatarUrl, orderCount }) => ({
        shopId: textOf(shopId),
        name: textOf(name),
        avatarUrl: pictureOf(avatarUrl),
        orderCount: countOf(orderCount),
      }))
      .filter(({ shopId, name, orderCount }) => shopId && name && orderCount)
      .slice(0, 5),
    wishedShops: entriesOf(given.wishedShops)
      .map(({ shopId, name, acceptedCount, earnedCents }) => ({
        shopId: textOf(shopId),
        name: textOf(name),
        acceptedCount: countOf(acceptedCount),
        earnedCents: countOf(earnedCents),
      }))
      .filter(({ shopId, name }) => shopId && name)
      .slice(0, 30),
    wishedOrderCount: countOf(given.wishedOrderCount),
    wishedEarnedCents: countOf(given.wishedEarnedCents),
    shopKinds: countOf(given.shopKinds),
    dishKinds: countOf(given.dishKinds),
    topDishes: dishesOf(given.topDishes).slice(0, 5),
    topNightDishes: dishesOf(given.topNightDishes).slice(0, 3),
    hours: entriesOf(given.hours)
      .map(({ hour, count }) => ({ hour: Number(hour), count: countOf(count) }))
      .filter(({ hour, count }) => Number.isInteger(hour) && hour >= 0 && hour <= 23 && count)
      .slice(0, 24),
    topWishedShop: normalizeTarvoTopWishedShop(given.topWishedShop),
  }
}

/**
 * Leaves the length to the caller, which keeps five of the general list and three of the nightly
 * one.
 */
const dishesOf = (value: unknown) =>
  entriesOf(value)
    .map(({ name, imageUrl, count }) => ({
      name: textOf(name),
      imageUrl: pictureOf(imageUrl),
      count: countOf(count),
    }))
    .filter(({ name, count }) => name && count)

export function normalizeTarvoStatPerson(value: unknown): TarvoStatPerson | null {
  if (!isDictionary(value)) return null
  const characterId = textOf(value.characterId)
  const count = countOf(value.count)
  // Without an id or a count there is nobody to show. A missing name is let through as an empty
  // text.
  if (!characterId || !count) return null
  return {
    characterId,
    name: textOf(value.name),
    avatarUrl: pictureOf(value.avatarUrl),
    count,
    self: value.self === true,
  }
}

export function normalizeTarvoTopWishedShop(value: unknown): TarvoTopWishedShop | null {
  if (!isDictionary(value)) return null
  const [shopId, name] = [textOf(value.shopId), textOf(value.name)]
  const acceptedCount = countOf(value.acceptedCount)
  // Stricter than the list of wished shops: a top shop with nothing accepted gives null.
  if (!shopId || !name || !acceptedCount) return null
  return {
    shopId,
    name,
    avatarUrl: pictureOf(value.avatarUrl),
    acceptedCount,
    earnedCents: countOf(value.earnedCents),
    bossName: textOf(value.bossName).trim(),
  }
}
