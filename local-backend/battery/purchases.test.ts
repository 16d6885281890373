// @vitest-environment happy-dom
import { mount, type VueWrapper } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import type { FakePhone } from '@/platform/fake-phone'
import { setAuthSession } from '@/platform/auth-session'
import { LocalStorageAdapter } from '@/platform/storage'
import { listPendingOrders } from '@/store/data/pending-orders'
import type { BatteryProduct } from '@/store/data/products'
import { useBatteryStore } from '@/store/shop/use-battery-store'
import { dialogState, resolveDialog } from '@/ui/dialog/use-dialog'
import { batteryStore } from '../domains/battery-store'
import { clientDialogs } from '../domains/client-dialogs'
import { createFakeBackend } from '../domains/fake-backend'
import { monthlyTrial } from '../domains/monthly-trial'
import { signPurchase } from './apple'
import { batteryAssetsOf } from './assets'
import { orderByReference, settleOrder } from './orders'

/** The store's page with the shops and phones around it: whatever fails halfway, one payment is one credit. */
const phone = vi.hoisted(() => ({}) as { current: FakePhone })
// Vitest lifts this call above the imports, so the factory loads `FakePhone` itself and leaves it
// in the holder from `vi.hoisted`, which exists by then. The tests share that phone and change
// what it is with `become`.
vi.mock('@/platform/bridge', async () => {
  const { FakePhone } = await import('@/platform/fake-phone')
  phone.current = new FakePhone()
  return phone.current.bridge
})

type Store = ReturnType<typeof useBatteryStore>
type Transaction = ReturnType<typeof signPurchase>

/**
 * The tests expect exactly 60 coins from one purchase of this pack.
 */
const PACK = 'battery.60'
let server: ReturnType<typeof createFakeBackend>
let store: Store
let page: VueWrapper
/**
 * The toasts of the page, in the order they appeared.
 */
let said: string[]
/** Paths that fail, each once. */
let broken: string[]
/** Paths that do what they are asked and whose answer is lost, each once. */
let lost: string[]

/**
 * Read from the server's books and not from the page, so it shows what was really credited.
 */
const coins = () => batteryAssetsOf(server.backend, server.userId).asset.availableCoinBalance
/**
 * The async variant also lets promises go on between timers, which the page's requests need.
 */
const wait = (ms = 100) => vi.advanceTimersByTimeAsync(ms)
/**
 * Works only after a visit has loaded the products; the cast hides that `find` may come back
 * empty.
 */
const pack = () => store.page.products.value.find(({ bundleId }) => bundleId === PACK) as BatteryProduct

/**
 * Opens the store anew, like a user who comes back: the page's own state is gone, while the server
 * and the local storage stay as they were.
 */
async function visit(): Promise<void> {
  page?.unmount()
  const Host = defineComponent({
    setup: () => {
      // Called inside a component's setup so that its lifecycle hooks have a component to belong
      // to.
      store = useBatteryStore()
      return () => null
    },
  })
  page = mount(Host)
  await wait()
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  server = createFakeBackend(batteryStore, clientDialogs, monthlyTrial)
  setAuthSession({ accessToken: 'token', userId: server.userId })
  said = []
  broken = []
  lost = []
  window.__cw_toast = (text) => said.push(text)
  // A path in `broken` fails before the server hears of it. One in `lost` fails after the server
  // has done its work. Both are taken off their list as they fail, so a second try gets through.
  vi.stubGlobal('fetch', async (url: string, init?: RequestInit) => {
    const at = broken.findIndex((path) => url.includes(path))
    if (at >= 0) throw new TypeError(`Failed to fetch ${broken.splice(at, 1)[0]}`)
    if (url.includes('/user-journey/')) return new Response()
    const answer = await server.fetch(url, init)
    const gone = lost.findIndex((path) => url.includes(path))
    if (gone >= 0) throw new TypeError(`Failed to fetch ${lost.splice(gone, 1)[0]}`)
    return answer
  })
  // Vitest runs a function returned from `beforeEach` as the cleanup after the test.
  return () => {
    page.unmount()
    setAuthSession(null)
    delete window.__cw_toast
    vi.unstubAllGlobals()
    vi.useRealTimers()
    server.close()
  }
})

/**
 * An App Store that keeps a purchase in `unfinished` until the app finishes it. `buy` is the
 * payment alone, so a test can put its own ending behind it.
 */
function iphone({ knowsPrices = true } = {}) {
  const unfinished: Transaction[] = []
  const buy = ({ productId, appAccountToken }: { productId: string; appAccountToken: string }) => {
    const transaction = signPurchase(server.backend, productId, appAccountToken)
    unfinished.push(transaction)
    return transaction
  }
  const plugin = {
    getCapabilities: async () => ({ schemaVersion: 1, appleUserUuidCheckout: 1 }),
    getProducts: async ({ productIds }: { productIds: string[] }) => ({
      products: knowsPrices ? productIds.map((id) => ({ id, displayPrice: '¥6.00', price: 6 })) : [],
    }),
    purchase: vi.fn(async (options: Parameters<typeof buy>[0]): Promise<object> => {
      return { status: 'success', transaction: buy(options) }
    }),
    // A copy, because finishing a transaction removes it from the list while the page may still be
    // going through the answer.
    getUnfinished: async () => ({ transactions: [...unfinished] }),
    finishTransaction: vi.fn(async ({ transactionId }: { transactionId: string }) => {
      unfinished.splice(
        unfinished.findIndex((each) => each.transactionId === transactionId),
        1,
      )
    }),
  }
  phone.current.become('ios', { BatteryStore: plugin })
  return { plugin, unfinished, buy }
}

// The first one here: prices that were seen once are remembered.
test('without prices the user is told once, and they are asked for again', async () => {
  // The dialog is closed 4.6 seconds after mounting and open at 5.6, so the page's patience ends
  // in between.
  const { plugin } = iphone({ knowsPrices: false })
  const getProducts = vi.spyOn(plugin, 'getProducts')
  await visit()
  await wait(4500)
  expect(dialogState.open).toBe(false)
  await wait(1000)
  expect(dialogState.title).toBe('价格暂时没有显示')
  // Forgets the calls made so far, so that the one counted below comes from confirming the dialog.
  getProducts.mockClear()
  resolveDialog(true)
  await wait(20_000)
  expect(getProducts).toHaveBeenCalledOnce()
  expect(dialogState.open).toBe(false)
  await store.handleProductTap(pack())
  expect(said).toEqual(['该档位暂时无法购买，请稍后再试'])
})

test('a purchase at Apple is announced twice and credited once', async () => {
  const { plugin, unfinished, buy } = iphone()
  await visit()
  const before = coins()
  // The same transaction arrives as an event and as the answer of the call, and both lead the page
  // to the same credit.
  plugin.purchase.mockImplementation(async (options) => {
    const transaction = buy(options)
    phone.current.emit('BatteryStore', 'purchaseUpdated', { transaction })
    return { status: 'success', transaction }
  })
  // Two taps in a row must open one payment. They aren't awaited, since the purchase needs the
  // fake clock to move on.
  void store.handleProductTap(pack())
  void store.handleProductTap(pack())
  await wait(1000)
  expect(plugin.purchase).toHaveBeenCalledOnce()
  expect([coins() - before, unfinished, said]).toEqual([60, [], ['购买记录已同步']])
  expect(store.page.isPurchasing.value).toBe(false)
})

type Iphone = ReturnType<typeof iphone>
/**
 * Expected when the payment went through but the page never got the server's word on it.
 */
const OPEN = '支付已完成，验单处理中，请稍后重新进入小电池商城'

// Each row names the trouble, causes it, and lists the toasts of the first visit. In every case
// Apple has the payment and the transaction stays unfinished.
test.each<[string, (phone: Iphone) => void, string[]]>([
  ['the server can’t be reached', () => broken.push('/apple/verify'), [OPEN]],
  ['its answer is lost', () => lost.push('/apple/verify'), [OPEN]],
  [
    'the App Store can’t finish',
    ({ plugin }) => void plugin.finishTransaction.mockRejectedValueOnce(new Error('busy')),
    ['购买成功'],
  ],
  [
    'the app is gone',
    ({ plugin, buy }) =>
      void plugin.purchase.mockImplementation(async (options) => {
        // Paid, but the answer never comes, as if the app had been closed in between.
        buy(options)
        return new Promise(() => undefined)
      }),
    [],
  ],
  [
    'it comes through after it was called off',
    ({ plugin, buy }) =>
      void plugin.purchase.mockImplementation(async (options) => {
        // Apple holds a transaction although the answer speaks of a cancellation.
        buy(options)
        return { status: 'userCancelled' }
      }),
    ['支付未完成'],
  ],
])('a purchase is brought to its end on the next visit when %s', async (_, fail, texts) => {
  const phoneNow = iphone()
  await visit()
  const before = coins()
  // Set up after the visit, so that the page has loaded undisturbed and the trouble hits the
  // purchase.
  fail(phoneNow)
  void store.handleProductTap(pack())
  await wait(1000)
  expect(phoneNow.unfinished).toHaveLength(1)
  expect(said).toEqual(texts)

  // The first visit picks up the unfinished transaction. The second shows that nothing is credited
  // again. Neither says anything new, as the toasts are still those from before.
  await visit()
  await visit()
  expect([coins() - before, phoneNow.unfinished, said]).toEqual([60, [], texts])
  expect(store.wallet.assets.value?.asset?.availableCoinBalance).toBe(coins())
  expect(listPendingOrders()).toEqual([])
})

test('a full storage stops a purchase before its payment, never after it', async () => {
  const { plugin, buy, unfinished } = iphone()
  await visit()
  const before = coins()
  // Keeps warnings about the failed writes out of the test's output.
  vi.spyOn(console, 'warn').mockReturnValue()
  const full = vi.spyOn(LocalStorageAdapter.prototype, 'setItem')
  const fill = () =>
    full.mockImplementation(() => {
      throw new Error('QuotaExceededError')
    })
  fill()
  void store.handleProductTap(pack())
  await wait(1000)
  // The App Store wasn't even asked: without a place to note the order, no payment begins.
  expect([plugin.purchase.mock.calls, said]).toEqual([[], ['购买失败，请稍后重试']])
  // From here on `setItem` no longer throws, so the next purchase can get as far as the payment.
  full.mockReset()
  plugin.purchase.mockImplementation(async (options) => {
    // The storage fills up during the payment, when it is too late to stop; the credit has to go
    // through regardless.
    fill()
    return { status: 'success', transaction: buy(options) }
  })
  void store.handleProductTap(pack())
  await wait(1000)
  // Put back before the expectations, so that a failing one doesn't leave the storage broken for
  // later tests.
  full.mockRestore()
  expect([coins() - before, unfinished, said.at(-1)]).toEqual([60, [], '购买成功'])
})

/** WeChat as the phone's app sees it: opened, left, and asked afterwards what came of it. */
function androidPhone() {
  // What the pay app has to report. It is handed out once and then gone.
  let result: object | undefined
  const sent: { prepayId: string; orderNo: string }[] = []
  const active = (isActive: boolean) => phone.current.emit('App', 'appStateChange', { isActive })
  phone.current.become('android', {
    NativeAppInfo: { getInfo: async () => ({ nativeAppVersion: '1.10.8', nativeAppBuildNumber: '190003' }) },
    WeChatPay: {
      getCapabilities: async () => ({ available: true, installed: true, supported: true }),
      sendPayRequest: async (request: { prepayId: string; orderNo: string }) => {
        sent.push(request)
        // Says only that the request was taken, not that anything was paid.
        return { accepted: true }
      },
      consumePendingResult: async () => {
        const answer = result ?? { hasResult: false }
        result = undefined
        return answer
      },
    },
  })
  return {
    sent,
    // Pays the first order sent, straight at the server; `prepayId` is the order's reference. Call
    // it only after a request has gone out.
    settle: () => settleOrder(server.backend, orderByReference(server.backend, sent[0]!.prepayId)!),
    leave: () => active(false),
    async comeBack(errCode?: number, of: object = sent[0]!) {
      // Without a code there is no result to collect. `of` comes last and says which order the
      // result is for, so a test can pass one for another order.
      if (errCode !== undefined) result = { hasResult: true, errCode, receivedAtMs: Date.now(), ...of }
      // Sent twice in a row: the page has to cope with a doubled event and still handle the result
      // once.
      active(true)
      active(true)
      await wait()
    },
  }
}

test('a payment in WeChat counts once the server says so, however late', async () => {
  const wechat = androidPhone()
  await visit()
  const before = coins()
  void store.handleProductTap(pack())
  void store.handleProductTap(pack())
  await wait()
  expect(wechat.sent).toHaveLength(1)
  wechat.leave()
  // WeChat reports success with 0, but the server hasn't seen the payment. The page keeps
  // confirming and blocks the pack instead of announcing anything.
  await wechat.comeBack(0)
  expect(store.page.appPay.isConfirming).toBe(true)
  expect(store.page.disabledReason(pack())).toBe('purchasing')
  await wait(3000)
  // The server learns of it three seconds later, and the page must find out by itself, as no
  // further event reaches it.
  wechat.settle()
  await wait(2000)
  expect([coins() - before, said]).toEqual([60, ['充值成功']])
  expect(store.page.isPurchasing.value).toBe(false)
  // A late -2, WeChat's code for a cancellation, must not take back what was already announced.
  await wechat.comeBack(-2)
  expect(said).toEqual(['充值成功'])
})

test('an open outcome warns against paying twice, and a page loaded anew finds out', async () => {
  const wechat = androidPhone()
  await visit()
  void store.handleProductTap(pack())
  await wait()
  wechat.leave()
  // A cancellation for some other order says nothing about this one, so no toast may follow from
  // it.
  await wechat.comeBack(-2, { orderNo: 'another', prepayId: 'another' })
  await wait(12_000)
  expect([store.page.appPay.isNoticeOn, said]).toEqual([true, []])
  // Paid while the notice is on. The next visit reports it, and the one after that stays silent.
  wechat.settle()
  await visit()
  expect(said).toEqual(['充值成功'])
  await visit()
  expect(said).toEqual(['充值成功'])
})

test('a cancelled payment and a pay app that never opens leave the page free', async () => {
  const wechat = androidPhone()
  await visit()
  void store.handleProductTap(pack())
  // The app is never left here. The purchase still blocks the page after half a second and has let
  // go of it a second later.
  await wait(500)
  expect(store.page.isPurchasing.value).toBe(true)
  await wait(1000)
  expect(store.page.isPurchasing.value).toBe(false)
  wechat.leave()
  await wechat.comeBack(-2)
  expect(said).toEqual(['已取消支付'])
  // Once the payment is cancelled, nothing may be left in storage that a later visit would try to
  // confirm.
  expect(
    localStorage.getItem(Object.keys(localStorage).find((key) => key.includes('app-confirm')) ?? ''),
  ).toBeNull()
})

test('a campaign that ends takes its tab along', async () => {
  androidPhone()
  const endsAt = new Date(Date.now() + 60_000).toISOString()
  const startsAt = new Date(Date.now() - 1000).toISOString()
  // Written into the server's state before the visit, so that the page loads a campaign with about
  // a minute to live.
  Object.assign(
    server.backend.state.slice('batteryCampaign', () => ({})),
    { startsAt, endsAt },
  )
  await visit()
  const { live, tab, chooseTab } = store.campaigns
  chooseTab(`campaign:${live.value[0]!.id}`)
  // The next request for campaigns fails, so the page can't depend on a fresh answer to notice the
  // end.
  broken.push('/purchase-campaigns')
  await wait(60_100)
  // The chosen tab is gone with its campaign, and the page falls back to the one for recharging.
  expect([tab.value, live.value]).toEqual(['recharge', []])
})
