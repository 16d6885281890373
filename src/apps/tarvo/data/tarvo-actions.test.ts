/*
 * Runs TarvoActions against a mocked submit function and a mocked API, with a real app store
 * between them, so the tests can check both the signals that go out and the state that is left.
 * The setup gives a server cart of three pieces, no orders and one shop with a further page; a
 * test then overrides what it needs. Held promises stage answers that arrive late, and one-time
 * rejections stage answers that are lost or refused. Most assertions on queued work come after
 * settle, which lets the pending promise chains run first.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createAppStore } from '@/core/app-store'
import { TarvoActions } from './tarvo-actions'
import type { TarvoApi } from './tarvo-api'
import type { TarvoCart, TarvoOrder, TarvoPage, TarvoShopCard } from './tarvo-records'
import { initialTarvoState } from './tarvo-state'

const line = { title: '面', priceCents: 1000, shopId: 's', shopName: '面馆' }
/**
 * The total and the quantity of the single line are the same number, so cartOf(3) shows up as
 * cartItemCount 3.
 */
const cartOf = (quantity: number): TarvoCart => ({
  itemCount: quantity,
  shops: [
    {
      shopId: 's',
      shopName: '面馆',
      deliveryEtaMinutes: null,
      items: [{ itemId: 'a', skuId: 'a', ...line, quantity, stock: null, available: true, coverUrl: null }],
    },
  ],
})
const shop = (id: string) => ({ id, name: id }) as TarvoShopCard

const submit = vi.fn()
const api = {
  fetchCart: vi.fn<() => Promise<TarvoCart>>(),
  fetchOrders: vi.fn<() => Promise<TarvoOrder[]>>(),
  fetchOrderDetail: vi.fn<() => Promise<TarvoOrder>>(),
  fetchShops: vi.fn<() => Promise<TarvoPage<TarvoShopCard>>>(),
}
let store: ReturnType<typeof createAppStore<ReturnType<typeof initialTarvoState>>>
let actions: TarvoActions
/**
 * The app id in front and the arguments behind the payload are left out of the comparison.
 */
const sent = () => submit.mock.calls.map(([, kind, payload]) => [kind, payload])
/**
 * A timer fires after the queued microtasks and those they queue in turn, so chains over resolved
 * mocks have run by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
/**
 * The executor runs at once, so answer is set before the function returns; the promise stays
 * pending until a test calls it.
 */
function held<Answer>() {
  let answer!: (value: Answer) => void
  const promise = new Promise<Answer>((resolve) => (answer = resolve))
  return { promise, answer }
}

beforeEach(() => {
  // mockReset also drops one-time answers that an earlier test left over, which is why the
  // defaults are set again here.
  submit.mockReset().mockResolvedValue({ ok: true })
  api.fetchCart.mockReset().mockResolvedValue(cartOf(3))
  api.fetchOrders.mockReset().mockResolvedValue([])
  api.fetchShops.mockReset().mockResolvedValue({ items: [shop('s')], nextCursor: 'next' })
  store = createAppStore('tarvo', initialTarvoState())
  actions = new TarvoActions({ submit }, store, api as unknown as TarvoApi)
})

test('taps show at once, go out in their order, and the cart is fetched once after the last', async () => {
  for (const quantity of [1, 2, 3]) actions.upsertCartItem({ skuId: 'a', quantity, ...line })
  // Checked before anything is awaited: the count must come from the tap itself, not from an
  // answer.
  expect(store.getState().cartItemCount).toBe(3)
  await settle()
  expect(sent().map(([, payload]) => payload.quantity)).toEqual([1, 2, 3])
  expect(api.fetchCart).toHaveBeenCalledTimes(1)
})

test('an older answer of the server never undoes a newer tap', async () => {
  const cart = held<TarvoCart>()
  // Just the first fetch is held back; it belongs to quantity 1 and is still open when the tap for
  // 5 comes.
  api.fetchCart.mockReturnValueOnce(cart.promise)
  actions.upsertCartItem({ skuId: 'a', quantity: 1, ...line })
  await settle()
  actions.upsertCartItem({ skuId: 'a', quantity: 5 })
  cart.answer(cartOf(1))
  // The second change stays unanswered, so no later server cart can hide the result: taking over
  // the old answer would leave 1 instead of 5.
  submit.mockReturnValue(new Promise(() => undefined))
  await settle()
  expect(store.getState().cartItemCount).toBe(5)
})

test('a refused change is taken back, and its reason stays to be told', async () => {
  submit.mockRejectedValueOnce(new Error('tarvo_cart_quantity_exceeds_stock'))
  actions.upsertCartItem({ skuId: 'a', quantity: 9, ...line })
  // The default server cart holds 3, so the painted 9 falls back to 3.
  await settle()
  expect(store.getState()).toMatchObject({
    cartItemCount: 3,
    lastError: 'tarvo_cart_quantity_exceeds_stock',
  })
  expect(actions.upsertCartItem({ skuId: 'a', quantity: 100 })).toBe(false)
  expect(store.getState().lastError).toBe('tarvo_cart_quantity_invalid')
})

test('a checkout waits for the cart, sends only what is meant, and finds its order', async () => {
  api.fetchOrders.mockResolvedValue([{ id: 'order', status: 'paid', shopId: 's' }])
  api.fetchCart.mockResolvedValue(cartOf(1))
  actions.upsertCartItem({ skuId: 'a', quantity: 1, ...line })
  // The id is trimmed, the negative fee and the blank remark are dropped, and { shopId: 's' }
  // remains. The answer names no order, so the id comes from the loaded orders of that shop.
  const done = actions.checkout({ shopIds: [' s '], deliveryFeeCents: -1, remark: '  ' })
  await expect(done).resolves.toEqual({ orderIds: ['order'] })
  expect(sent()).toEqual([
    ['tarvo.cart.upsert_item', { skuId: 'a', quantity: 1 }],
    ['tarvo.checkout', { shopId: 's' }],
  ])
  await expect(actions.checkout({ shopIds: [' '] })).rejects.toThrow('tarvo_shop_id_invalid')
})

test('only what was seen is paid, and what is paid is never a failure', async () => {
  await actions.loadCart()
  // The store holds 3 pieces and the buyer saw 2, so the checkout stops before it sends anything.
  const seen = cartOf(2).shops
  await expect(actions.checkout({ shopIds: ['s'], seen })).rejects.toThrow('tarvo_cart_changed')
  expect(submit).not.toHaveBeenCalled()
  expect(store.getState().cartItemCount).toBe(3)

  // The network breaks only once the payment is sent, so the cart check before it still succeeds
  // and the loads after it fail.
  submit.mockImplementationOnce(() => {
    api.fetchCart.mockRejectedValue(new Error('network'))
    api.fetchOrders.mockRejectedValue(new Error('network'))
    return Promise.resolve({ ok: true, orderIds: ['order'] })
  })
  const paid = actions.checkout({ shopIds: ['s'], seen: cartOf(3).shops })
  await expect(paid).resolves.toEqual({ orderIds: ['order'] })
  expect(store.getState().cartItemCount).toBe(0)
})

test('after a lost answer the same payment goes out again although its cart is gone', async () => {
  const seen = cartOf(3).shops
  submit.mockRejectedValueOnce(new Error('signal_submit_timeout'))
  await expect(actions.checkout({ shopIds: ['s'], seen })).rejects.toThrow('signal_submit_timeout')
  // The empty cart is what a payment leaves behind; the second try must pass the cart check all
  // the same.
  api.fetchCart.mockResolvedValue({ itemCount: 0, shops: [] })
  submit.mockResolvedValue({ ok: true, orderIds: ['order'] })
  await expect(actions.checkout({ shopIds: ['s'], seen })).resolves.toEqual({ orderIds: ['order'] })
  const [first, second] = submit.mock.calls
  // This compares all arguments, so the pieces taken from seen have to be equal as well.
  expect(second).toEqual(first)
})

test('what still waits in the cart is neither sent nor told after the sign-out', async () => {
  submit.mockRejectedValue(new Error('network'))
  for (const quantity of [1, 2]) actions.upsertCartItem({ skuId: 'a', quantity, ...line })
  // One turn lets the first change go out while the second still waits.
  await Promise.resolve()
  actions.clearSession()
  await settle()
  expect(submit).toHaveBeenCalledTimes(1)
  expect(store.getState()).toEqual(initialTarvoState())
})

test('what was done to an order counts, whichever answer is lost', async () => {
  const order = (status: string, ...ids: string[]): TarvoOrder => ({
    id: 'o',
    status,
    presentation: { actions: ids.map((id) => ({ id, label: id, style: 'plain' })) } as never,
  })
  const arrived = order('completed', 'receipt')
  actions.noteOrder(arrived)
  api.fetchOrderDetail.mockRejectedValueOnce(new Error('network'))
  // The signal succeeds and the reload fails, so the order noted before is the answer.
  await expect(actions.confirmReceipt('o')).resolves.toEqual(arrived)

  submit.mockRejectedValue(new Error('signal_submit_timeout'))
  api.fetchOrderDetail.mockResolvedValue(order('completed', 'review'))
  // The timeout is outweighed by the order, which has stopped offering the receipt; for the
  // cancellation below, the status completed proves nothing and the timeout is thrown.
  await expect(actions.confirmReceipt('o')).resolves.toMatchObject({ status: 'completed' })
  await expect(actions.cancelOrder('o')).rejects.toThrow('signal_submit_timeout')

  submit.mockRejectedValue(Object.assign(new Error('不能取消了'), { outcome: 'refused' }))
  api.fetchOrderDetail.mockResolvedValue(order('cancelled'))
  // A refusal stands even though the order would read as cancelled.
  await expect(actions.cancelOrder('o')).rejects.toThrow('不能取消了')
})

test('a page that continues an older list, or another persona’s orders, never show', async () => {
  await actions.loadHome()
  const page = held<TarvoPage<TarvoShopCard>>()
  api.fetchShops.mockReturnValueOnce(page.promise)
  const more = actions.loadMoreShops()
  // Both home loads end with the cursor 'next', so the cursor can't reveal the change of list; the
  // newer load's token has to.
  await actions.loadHome()
  page.answer({ items: [shop('late')], nextCursor: null })
  await more
  expect(store.getState().shops).toEqual([shop('s')])

  const orders = held<TarvoOrder[]>()
  api.fetchOrders.mockReturnValueOnce(orders.promise)
  const loading = actions.loadOrders()
  actions.clearMaskScoped()
  orders.answer([{ id: 'other', status: 'paid' }])
  await loading
  expect(store.getState().orders).toBeNull()
})

test('a blocked shop goes at once and comes back when the server refuses', async () => {
  await actions.loadHome()
  submit.mockRejectedValueOnce(new Error('network'))
  const blocking = actions.blockShop('s')
  // The shop is gone before the signal has been answered; after the refusal it comes back through
  // a fresh home load.
  expect(store.getState().shops).toEqual([])
  await expect(blocking).rejects.toThrow('network')
  expect(store.getState().shops).toEqual([shop('s')])
})
