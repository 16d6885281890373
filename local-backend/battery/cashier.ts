/*
 * Registers the routes that play the paying side of a purchase. The Apple routes list products and
 * hand out a signed transaction, which the app still has to bring to the server. The cashier
 * routes find an order by its reference, let `payableOrder` decide whether it may be paid, and
 * then settle it, either as JSON for the phone or as an HTML page for a browser.
 */
import type { Hono } from 'hono'
import type { Backend } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { signPurchase } from './apple'
import { cashierPage } from './cashier-page'
import { orderByReference, payableOrder, settleOrder, type StoredOrder } from './orders'
import { allPacks, priceText } from './shelf'

/**
 * Keys are the codes that `payableOrder` throws; the first two are built there from the order's
 * status. A code without a text here shows the error's own message.
 */
const NOTICES: Readonly<Record<string, string>> = {
  order_paid: '这笔订单已经支付',
  order_cancelled: '订单已关闭，没有扣款',
  campaign_purchase_limit_reached: '已达限购，没有扣款',
}
const facts = ({ displayName: title, totalAmount }: StoredOrder) => ({ title, price: priceText(totalAmount) })

/** Those who take the money: the App Store, WeChat and Alipay, for the simulated phone. */
export function cashierRoutes(backend: Backend, app: Hono): void {
  app.post('/apple/products', async (context) => {
    const { productIds } = await readJson(context)
    // Anything but a list counts as an empty one and brings back no products instead of an error.
    const wanted = Array.isArray(productIds) ? productIds : []
    const products = allPacks()
      .filter(({ productId }) => wanted.includes(productId))
      .map(({ productId: id, displayName, caption: description = '', price }) => ({
        id,
        displayName,
        description,
        displayPrice: priceText(price),
        price: price / 100,
      }))
    return context.json({ products })
  })
  app.post('/apple/purchase', async (context) => {
    const { productId, appAccountToken } = await readJson(context)
    return context.json({ transaction: signPurchase(backend, text(productId), text(appAccountToken)) })
  })
  app.post('/cashier/order', async (context) =>
    context.json(facts(payableOrder(backend, text((await readJson(context)).reference)))),
  )
  app.post('/cashier/pay', async (context) => {
    // `payableOrder` throws before anything is credited. Once the body is read there is no
    // `await`, so no other request gets between the check and the credit.
    settleOrder(backend, payableOrder(backend, text((await readJson(context)).reference)))
    return context.json({})
  })

  /** For browsers, where WeChat takes the money on a page of its own. */
  const pages = '/cashier/:reference'
  // Only shows the order; a notice takes the place of the pay button when it can't be paid.
  app.get(pages, (context) => {
    const order = orderByReference(backend, context.req.param('reference'))
    if (!order) throw new ApiFailure(404, 'order_not_found')
    return context.html(cashierPage(facts(order), noticeOf(order)))
  })
  // Its pattern also matches `/cashier/order` and `/cashier/pay`. Hono goes by the order of
  // registration, so those two have to stay above.
  app.post(pages, (context) => {
    const order = orderByReference(backend, context.req.param('reference'))
    if (!order) throw new ApiFailure(404, 'order_not_found')
    // Asked before settling, since afterwards the order would count as already paid. Sending the
    // form again ends in that notice without a second credit.
    const notice = noticeOf(order)
    if (!notice) settleOrder(backend, order)
    return context.html(cashierPage(facts(order), notice || '支付成功，可以回到 Velmora 了'))
  })

  /** Why it can't be paid, '' when it can. */
  function noticeOf({ reference }: StoredOrder): string {
    try {
      payableOrder(backend, reference)
      return ''
    } catch (error) {
      // Only refusals become a notice; any other error goes on to the caller.
      if (!(error instanceof ApiFailure)) throw error
      return NOTICES[error.code] ?? error.message
    }
  }
}
