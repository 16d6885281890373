import { randomBytes } from 'node:crypto'
import { isMockOrder, type StoredOrder } from './orders'

/** The one that a build without a setting of its own accepts. */
const WECHAT_APP_ID = 'wx0000000000000000'

const random = () => randomBytes(16).toString('hex')

/** What the pay app or the cashier's page needs; it names the order by its reference. */
export function payParamsOf(order: StoredOrder, origin: string): unknown {
  const { orderNo, paymentChannel, scene, reference, totalAmount } = order
  if (paymentChannel === 'APPLE_IAP') return undefined
  if (scene === 'H5' && !isMockOrder(order)) return { payUrl: `${origin}/local/cashier/${reference}` }
  if (scene === 'H5') {
    const query = new URLSearchParams({
      orderNo,
      amount: String(totalAmount),
      product: order.displayName,
      returnUrl: '/app/',
    })
    return { mock: true, payUrl: `${origin}/app/mock-wechat-h5-pay.html?${query}` }
  }
  if (paymentChannel === 'ALIPAY') {
    const content = { out_trade_no: reference, total_amount: (totalAmount / 100).toFixed(2) }
    return new URLSearchParams({
      method: 'alipay.trade.app.pay',
      app_id: 'local',
      biz_content: JSON.stringify(content),
      sign: random(),
    }).toString()
  }
  return {
    appid: WECHAT_APP_ID,
    partnerid: '1900000000',
    prepayid: reference,
    package: 'Sign=WXPay',
    noncestr: random(),
    timestamp: Math.floor(Date.now() / 1000),
    sign: random(),
  }
}
