/*
 * Pins the payment rules with plain values and no mocks. The tests follow a payment along its way:
 * the parameters that start it, the matching of a result to its launch, the next step, and finally
 * the version from which WeChat is open.
 */
import { expect, test } from 'vitest'
import {
  bindWechatPayResult,
  classifyWechatPayResult,
  decideOrderStatusAction,
  isSuppressedAfterPaid,
  isValidAlipayOrderString,
  isWechatAppPayEnabled,
  normalizeWechatPayParams,
} from './pay-rules'

/**
 * The keys use the lower-case spelling and the timestamp is a number, while the result has camel
 * case and texts throughout.
 */
const PARAMS = {
  appid: 'wx1',
  partnerid: 'p',
  prepayid: 'pre',
  package: 'Sign=WXPay',
  noncestr: 'n',
  timestamp: 1797987164,
  sign: 's',
}

test('WeChat takes only whole parameters that are meant for this app', () => {
  const params = { appId: 'wx1', partnerId: 'p', prepayId: 'pre', packageValue: 'Sign=WXPay' }
  const rest = { nonceStr: 'n', timeStamp: '1797987164', sign: 's' }
  expect(normalizeWechatPayParams(JSON.stringify(PARAMS), 'wx1')).toEqual({ ...params, ...rest })
  // The text 'wx1' is not JSON, so it must give null and not a parse error.
  for (const bad of [{ ...PARAMS, sign: ' ' }, { ...PARAMS, appid: 'wx2' }, [PARAMS], 'wx1', null]) {
    expect(normalizeWechatPayParams(bad, 'wx1')).toBeNull()
  }
})

test('Alipay takes only one order for a payment in its app', () => {
  const order = 'method=alipay.trade.app.pay&app_id=1&biz_content=%7B%7D&sign=s'
  // The padding lengthens the sign value until the whole text has exactly 32,768 characters, the
  // most that is accepted.
  const long = `${order}${'s'.repeat(32_768 - order.length)}`
  expect([order, long].map(isValidAlipayOrderString)).toEqual([order, long])
  // A repeated sign fails even though both have a value, since each required key may occur only
  // once.
  for (const bad of [`${long}s`, `${order}&sign=t`, order.replace('app.pay', 'wap.pay'), '', { order }]) {
    expect(isValidAlipayOrderString(bad)).toBeNull()
  }
})

test.each([
  ['by its payment id', { launchedPrepayId: 'pre', resultPrepayId: ' pre ', resultOrderNo: 'other' }, 0],
  ['not when it names another payment', { launchedOrderNo: 'a', resultOrderNo: 'b' }, null],
  ['not when it names none', { launchedOrderNo: 'a' }, null],
  ['by its time when no id is known', { launchedAtMs: 10, receivedAtMs: 10 }, 0],
  ['not when it came before the launch', { launchedAtMs: 10, receivedAtMs: 9 }, null],
  ['not while the payment is being launched', { bindable: false }, null],
])('a result from WeChat belongs to a payment %s', (_, result, errCode) => {
  // Each row starts from code 0, WeChat's success, so a null comes from the matching rules and not
  // from a missing code.
  expect(bindWechatPayResult({ errCode: 0, ...result })).toBe(errCode)
})

test('what is known of a payment decides what happens next', () => {
  const classify = (orderNo: string, errCode: number | null, cashierPending = false) =>
    classifyWechatPayResult({ orderNo, errCode, cashierPending })
  // A cancel counts even without an order number, but a success without one cannot be polled and
  // gives only a notice.
  expect([
    classify('', -2),
    classify('a', -1),
    classify('a', 0),
    classify(' ', 0),
    classify('a', null, true),
    classify('a', null),
    classify('', null, true),
  ]).toEqual(['cancel', 'incomplete', 'poll', 'notice', 'recover', 'silent-check', 'ignore'])

  const decide = (orderNo: string, status: string) =>
    decideOrderStatusAction({ orderNo, currentOrderNo: 'a', status })
  // Payment of another order is still reported, whereas its cancellation changes nothing.
  expect([
    decide('a', ' paid '),
    decide('b', 'PAID'),
    decide('a', 'CANCELLED'),
    decide('b', 'CANCELLED'),
  ]).toEqual(['paid', 'paid-other', 'cancelled', 'keep'])

  const late = (action: 'cancel' | 'poll') =>
    isSuppressedAfterPaid({ orderNo: 'a', paidOrderNo: 'a', action })
  expect([late('cancel'), late('poll')]).toEqual([true, false])
})

test('WeChat is open from a version on', () => {
  const isOpen = (min: unknown, own: unknown) =>
    isWechatAppPayEnabled({
      wechatAppPayEnabled: true,
      minAndroidVersionCode: min,
      nativeAndroidVersionCode: own,
    })
  // The minimum version itself is enough, and a text compares like a number. A minimum of 0 or an
  // unknown own version keeps WeChat closed.
  expect([isOpen(300, '300'), isOpen(300, 299), isOpen(0, 300), isOpen(1, null)]).toEqual([
    true,
    false,
    false,
    false,
  ])
})
