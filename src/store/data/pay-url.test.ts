/*
 * Checks how a web address is found in payment data, how development orders are recognised and
 * where a payment page opens. A fake page object takes the place of the browser window.
 */
import { expect, test, vi } from 'vitest'
import { extractPayUrl, isMockPayOrder, openPayUrl } from './pay-url'

// The ftp address sits under a key that is tried earlier, yet it is skipped and h5Url wins. A JSON
// text that itself holds a text is unwrapped.
test.each([
  [' https://pay.test/1 ', 'https://pay.test/1'],
  [JSON.stringify({ mweb_url: 'HTTPS://pay.test/2' }), 'HTTPS://pay.test/2'],
  [{ payUrl: 'ftp://pay.test', h5Url: 'https://pay.test/3' }, 'https://pay.test/3'],
  [JSON.stringify('https://pay.test/4'), 'https://pay.test/4'],
  [{ payUrl: 'javascript:alert(1)' }, ''],
  [['https://pay.test'], ''],
  ['{', ''],
  [null, ''],
])('the address in %j', (payParams, url) => {
  expect(extractPayUrl(payParams)).toBe(url)
})

test('a development order is known by any of its signs', () => {
  expect(isMockPayOrder({ orderNo: 'MOCKWH51' })).toBe(true)
  expect(isMockPayOrder({ payUrl: 'https://a.test/mock-wechat-h5-pay/' })).toBe(true)
  expect(isMockPayOrder({ payParams: '{"mock":true}' })).toBe(true)
  // The text 'true' is not enough; the flag must be a real boolean.
  expect(isMockPayOrder({ orderNo: 'B1', payParams: { mock: 'true' } })).toBe(false)
})

test('a payment page opens beside the app, or in its place, and only a web page does', () => {
  const opened = { opener: 'app' }
  const page = { open: vi.fn<() => unknown>(() => opened), location: { assign: vi.fn() } }
  const open = (url: string, preferExternal = true) => openPayUrl(url, { preferExternal }, page as never)
  expect(open('javascript:alert(1)')).toBe(false)
  // Clearing the opener keeps the payment page from reaching back into the app's window.
  expect([open('https://pay.test'), opened.opener]).toEqual([true, null])
  expect(page.location.assign).not.toHaveBeenCalled()
  // Null is what a blocked popup returns, and the address then replaces the app.
  page.open.mockReturnValueOnce(null)
  open('https://pay.test/a')
  open('https://pay.test/b', false)
  expect(page.location.assign.mock.calls).toEqual([['https://pay.test/a'], ['https://pay.test/b']])
})
