/*
 * Pins down the rules of the coupon readers, of the merging of activities and of the time text.
 * The tests for Apple records start from a sound object and spread one wrong change over it, so
 * each case differs from an accepted record in a known place. No server is called; the values are
 * built here.
 */
import { expect, test } from 'vitest'
import { mergeActivities, type FoundActivity } from './activity-list'
import { readAppleCoupon, readSecret } from './apple-coupon-records'
import { formatCouponTime } from './coupon-texts'
import { isDecimalId, readMarketingPage } from './marketing-records'

/**
 * 2^63 - 1, the largest signed 64-bit number.
 */
const LARGEST = '9223372036854775807'

test('ids are texts of a size that the server can hold', () => {
  expect(['1', LARGEST].every(isDecimalId)).toBe(true)
  // The value one above the largest has as many digits, so only the comparison of texts refuses
  // it; with a 1 in front it is already too long.
  const wrong = ['', '0', '01', '-1', '9223372036854775808', `1${LARGEST}`, 7, null, undefined]
  expect(wrong.filter(isDecimalId)).toEqual([])
})

// In order: more to come but no cursor, a cursor left out, and records that aren't a list.
test.each([
  { records: [], hasMore: true, nextAfterId: null },
  { records: [], hasMore: false },
  { records: {}, hasMore: false, nextAfterId: null },
])('a page that leads nowhere is refused: %j', (page) => {
  expect(() => readMarketingPage(page, String)).toThrow('marketing_contract_invalid')
})

const product = { mappingId: '8', productId: 'a', appId: 'x', bundleId: 'b', environment: 'SANDBOX' }
/**
 * It has no `validFrom`: the reader doesn't insist on the coupon's times.
 */
const coupon = {
  id: '5',
  templateId: '6',
  templateVersion: 1,
  appId: 'x',
  allowedProducts: [product, { ...product, mappingId: '9', productId: 'c' }],
  codeId: null,
  selectedProductId: null,
  selectedMappingId: null,
  status: 'AVAILABLE',
  validUntil: '2030-01-01T00:00:00Z',
}

test('a coupon for the App Store fits its products, and has a product exactly when it has a code', () => {
  // Both fields come from the second product; the pair has to match as a whole.
  const used = { codeId: '7', selectedProductId: 'c', selectedMappingId: '9' }
  expect(readAppleCoupon(coupon).codeId).toBeNull()
  expect(readAppleCoupon({ ...coupon, ...used })).toMatchObject(used)
  // The first three break the tie between code and choice: a code left out instead of null, a
  // product without a code, and product c with the mapping of a. The others break the list of
  // products.
  for (const wrong of [
    { codeId: undefined },
    { selectedProductId: 'a' },
    { ...used, selectedMappingId: '8' },
    { allowedProducts: [] },
    { allowedProducts: Array.from({ length: 201 }, (_none, at) => ({ ...product, mappingId: `${at + 1}` })) },
    { allowedProducts: [product, { ...product, mappingId: '9' }] },
    { allowedProducts: [{ ...product, appId: 'other' }] },
  ]) {
    // The label is cut to 80 characters because the case with 201 products would fill the report.
    expect(() => readAppleCoupon({ ...coupon, ...wrong }), JSON.stringify(wrong).slice(0, 80)).toThrow(
      'apple_offer_code_contract_invalid',
    )
  }
})

test('a code comes without an address, and until a time that exists', () => {
  // Nine digits after the seconds are the most allowed; a case below has ten.
  const secret = {
    codeId: '7',
    couponId: '5',
    productId: 'c',
    code: 'ABC',
    environment: 'SANDBOX',
    redeemUrl: null,
    validUntil: '2030-02-28T10:00:00.123456789Z',
  }
  expect(readSecret(secret, '5').code).toBe('ABC')
  for (const wrong of [
    { couponId: '6' },
    { code: 'A\nB' },
    { redeemUrl: 'https://a.example' },
    { redeemUrl: undefined },
    { validUntil: '2030-02-30T10:00:00Z' },
    { validUntil: '2030-02-28T10:00:00' },
    { validUntil: '2030-02-28T10:00:00.1234567890Z' },
  ]) {
    expect(() => readSecret({ ...secret, ...wrong }, '5'), JSON.stringify(wrong)).toThrow(
      'apple_offer_code_contract_invalid',
    )
  }
})

test('an activity keeps its place, and what the App Store lists says more', () => {
  // The cast stands in for the other fields, which merging doesn't read.
  const found = (activityId: string, discoveryChannel: string) =>
    ({ activity: { activityId }, discoveryChannel }) as FoundActivity
  const merged = mergeActivities(
    [found('1', 'WECHAT'), found('2', 'ALIPAY')],
    [found('1', 'APPLE_IAP'), found('1', 'WECHAT'), found('3', 'WECHAT')],
  )
  // Activity 1 stays first though its entry was replaced, since a Map keeps a key's place; the
  // later WECHAT entry doesn't win it back.
  expect(merged.map(({ activity, discoveryChannel }) => activity.activityId + discoveryChannel)).toEqual([
    '1APPLE_IAP',
    '2ALIPAY',
    '3WECHAT',
  ])
})

test('a time is a time, or says why it is none', () => {
  // Without a zone the text is read as local time and printed as local time, so the result doesn't
  // depend on where the test runs.
  expect(formatCouponTime('2027-03-05T00:07:00')).toBe('2027/03/05 00:07')
  expect([undefined, 'soon'].map(formatCouponTime)).toEqual(['以使用规则为准', '时间待确认'])
})
