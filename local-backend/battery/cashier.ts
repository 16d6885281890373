import type { Hono } from 'hono'
import type { Backend } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { signPurchase } from './apple'
import { orderByReference, packOf, settleOrder } from './orders'
import { allPacks, priceText } from './shelf'

/** Those who take the money: the App Store, WeChat and Alipay, for the simulated phone. */
export function cashierRoutes(backend: Backend, app: Hono): void {
  app.post('/apple/products', async (context) => {
    const { productIds } = await readJson(context)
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
  app.post('/cashier/order', async (context) => {
    const order = payable((await readJson(context)).reference)
    return context.json({ title: packOf(order).displayName, price: priceText(order.totalAmount) })
  })
  app.post('/cashier/pay', async (context) => {
    settleOrder(backend, payable((await readJson(context)).reference))
    return context.json({})
  })

  function payable(reference: unknown) {
    const order = orderByReference(backend, text(reference))
    if (!order || order.paymentChannel === 'APPLE_IAP') throw new ApiFailure(404, 'order_not_found')
    return order
  }
}
