/*
 * Table tests for the pure parts of the store update: version order, brand detection, and the
 * pairing of an entry's title with its action. The tested functions take what they need as
 * arguments, so no phone or network is faked.
 */
import { expect, test } from 'vitest'
import {
  androidMarketBrandOf,
  compareDottedVersions,
  resolveStoreUpdateAction,
  storeUpdateEntryFor,
} from './store-update'

test.each([
  ['1.10.0', '1.11.0', -1],
  ['1.11', '1.11.0', 0],
  ['2.0', '1.11.0', 1],
  ['1.11.0', '1.11.0-beta', null],
  ['', '1.0', null],
])('%s against %s', (a, b, order) => expect(compareDottedVersions(a, b)).toBe(order))

// 'HONOR by Huawei' fits two patterns and must give the earlier one, honor.
test.each([
  ['Redmi', 'xiaomi'],
  ['HONOR by Huawei', 'honor'],
  ['HarmonyOS', 'huawei'],
  ['realme', 'oppo'],
  ['One Plus 9', 'oneplus'],
  ['samsung', null],
  ['', null],
])('%s is sold by %s', (text, brand) => expect(androidMarketBrandOf(text)).toBe(brand))

test.each([
  [{ platform: 'ios', nativeVersion: '1.10.0', storeVersion: '1.11.0' }, '去应用商店更新', 'ios_store'],
  [{ platform: 'ios', nativeVersion: '1.11.0' }, '前往应用商店', 'ios_store'],
  [{ platform: 'android', brand: 'xiaomi' }, '前往应用商店', 'android_scheme'],
  [{ platform: 'android', brand: null }, '访问官网', 'official_site'],
  [{ platform: 'web', brand: 'xiaomi' }, '访问官网', 'official_site'],
] as const)('%j', (phone, title, action) => {
  const entry = storeUpdateEntryFor(phone)
  expect(entry.title).toBe(title)
  // Feeding the entry's kind onward checks that both functions agree on what a kind means.
  expect(resolveStoreUpdateAction(entry.kind, 'brand' in phone ? phone.brand : null).action).toBe(action)
})
