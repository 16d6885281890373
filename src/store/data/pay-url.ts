import { isDictionary } from '@/platform/read-values'

const URL_KEYS = ['payUrl', 'paymentUrl', 'url', 'mweb_url', 'mwebUrl', 'h5Url', 'qrCodeUrl']
const MOCK_PAGE = 'mock-wechat-h5-pay'

const isWebUrl = (value: unknown): value is string =>
  typeof value === 'string' && /^https?:\/\//i.test(value.trim())

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

/** Orders of the development cashier, which takes no money. */
export const isMockOrderNo = (orderNo: unknown): boolean =>
  typeof orderNo === 'string' && orderNo.startsWith('MOCKWH5')

export function isMockPayOrder(order: { orderNo?: unknown; payUrl?: unknown; payParams?: unknown }): boolean {
  if (isMockOrderNo(order.orderNo) || String(order.payUrl ?? '').includes(MOCK_PAGE)) return true
  const params = typeof order.payParams === 'string' ? parsed(order.payParams) : order.payParams
  return isDictionary(params) && params.mock === true
}

/** The address at which the order is paid, '' without one. */
export function extractPayUrl(payParams: unknown): string {
  if (typeof payParams === 'string') {
    if (isWebUrl(payParams)) return payParams.trim()
    const inner = parsed(payParams)
    return inner === undefined || inner === payParams ? '' : extractPayUrl(inner)
  }
  if (!isDictionary(payParams)) return ''
  const url = URL_KEYS.map((key) => payParams[key]).find(isWebUrl)
  return url?.trim() ?? ''
}

/** In a window of its own when wished and possible, else in place of the app. False for no web address. */
export function openPayUrl(
  url: string,
  { preferExternal = false }: { preferExternal?: boolean } = {},
  page: Pick<Window, 'open'> & { location: Pick<Location, 'assign'> } = window,
): boolean {
  const address = url.trim()
  if (!isWebUrl(address)) return false
  if (preferExternal && openWindow(page, address)) return true
  page.location.assign(address)
  return true
}

function openWindow(page: Pick<Window, 'open'>, address: string): boolean {
  try {
    const opened = page.open(address, '_blank')
    if (!opened) return false
    opened.opener = null
    return true
  } catch {
    return false
  }
}
