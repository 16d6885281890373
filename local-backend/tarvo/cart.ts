/*
 * Keeps one cart per user as lines of SKU and quantity, and joins them with the menu when they are
 * shown. Prices, titles and stock are therefore read anew each time. Nothing here calls
 * `changed()` on the state, so saving is up to the caller.
 */
import type { Backend } from '../context'
import { ApiFailure, text } from '../http'
import { dishPicture, findSku, openShopsOf, type Address } from './menu'
import { tarvoIn } from './records'

const MOST_PIECES = 99

/**
 * Creates the cart on first use and returns the stored array itself, so a push into it changes the
 * state.
 */
export const cartOf = (backend: Backend, userId: string) => (tarvoIn(backend).carts[userId] ??= [])

export function putInCart(backend: Backend, userId: string, payload: Record<string, unknown>): void {
  const found = findSku(backend, text(payload.skuId))
  if (!found || !openShopsOf(backend, userId).includes(found.shop)) {
    throw new ApiFailure(404, 'tarvo_sku_not_found')
  }
  const quantity = Number(payload.quantity)
  // A missing or unreadable quantity becomes NaN and is refused here. Zero is refused too; it
  // doesn't remove a line.
  if (!Number.isInteger(quantity) || quantity < 1 || quantity > MOST_PIECES) {
    throw new ApiFailure(400, 'tarvo_cart_quantity_invalid')
  }
  const { id: skuId, stock } = found.sku
  // A stock of null means no limit besides `MOST_PIECES`.
  if (stock !== null && quantity > stock) throw new ApiFailure(409, 'tarvo_cart_quantity_exceeds_stock')
  const cart = cartOf(backend, userId)
  const line = cart.find((each) => each.skuId === skuId)
  // Replaces the quantity: 2 and then 3 leaves 3, not 5.
  if (line) line.quantity = quantity
  else cart.push({ skuId, quantity })
}

export function takeFromCart(backend: Backend, userId: string, isGone: (skuId: string) => boolean): void {
  // Stores a new array, so one fetched earlier from `cartOf` is out of date afterwards.
  tarvoIn(backend).carts[userId] = cartOf(backend, userId).filter(({ skuId }) => !isGone(skuId))
}

export function cartToWire(backend: Backend, userId: string, address: Address) {
  // Lines whose SKU is no longer found are left out of the answer but stay in the stored cart.
  const cart = cartOf(backend, userId).flatMap(({ skuId, quantity }) => {
    const found = findSku(backend, skuId)
    return found ? [{ ...found, quantity }] : []
  })
  const open = openShopsOf(backend, userId)
  const shops = [...new Set(cart.map(({ shop }) => shop))].map((shop) => ({
    shopId: shop.id,
    shopName: shop.name,
    deliveryEtaMinutes: shop.etaMinutes,
    items: cart
      .filter((line) => line.shop === shop)
      .map(({ sku, spuId, quantity }) => ({
        itemId: sku.id,
        skuId: sku.id,
        title: sku.title,
        quantity,
        priceCents: sku.priceCents,
        stock: sku.stock,
        available: open.includes(shop),
        coverUrl: dishPicture(spuId, address),
      })),
  }))
  // Counts pieces, not lines, including those of closed shops.
  return { shops, itemCount: cart.reduce((sum, { quantity }) => sum + quantity, 0) }
}
