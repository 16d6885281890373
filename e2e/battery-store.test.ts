/*
 * Buys battery packs along four roads of payment and checks that money turns into coins once, even
 * when the answer to a request is lost. A table of cases drives the main test: it opens the store,
 * plants the fault, walks the road and then compares the balance with the ledger. The user starts
 * with 326 coins and the ¥6.00 pack brings 60, hence 386 at the end. Two further tests cover a
 * limited offer and the development cashier page.
 */
import { expect, test, type Page } from '@playwright/test'
import { expectNotice, newUser, openApp } from './fixtures'

type Shell = 'none' | 'android' | 'ios'
type Road = 'browser' | 'WeChat' | 'Alipay' | 'App Store'
type User = Awaited<ReturnType<typeof newUser>>

const STORE = '/v1/battery-store'
/**
 * Names match by substring unless `exact` is set, and '支付' would then also find '微信支付' and
 * '支付宝支付'.
 */
const tap = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click()
const balance = (page: Page) => page.locator('.wallet .balance').last()

/**
 * Checks the starting balance, so that a later 386 can come from nothing but the purchase.
 */
async function openStore(page: Page, shell: Shell): Promise<User> {
  const user = await newUser(page)
  await page.goto(`/app/?shell=${shell}`)
  await visitStore(page)
  await expect(balance(page)).toContainText('326')
  return user
}

async function visitStore(page: Page): Promise<void> {
  await openApp(page, '设置')
  await page.getByRole('button', { name: '小电池商城' }).click()
}

/** What was bought is there once, and the rows of the books add up to the balance. */
async function expectBooks(page: Page, { headers }: User, coins: number): Promise<void> {
  // Asks the server directly with the user's headers, so the books are checked independently of
  // what the page shows.
  const read = async (path: string) => (await page.request.get(`${STORE}/${path}`, { headers })).json()
  const { items } = (await read('ledger?limit=100')) as {
    items: { kind: string; direction: string; amount: number; meta: { assetType: string } }[]
  }
  const rows = items.filter(({ meta }) => meta.assetType === 'COIN')
  // Credits count up and debits down. The sum equals the balance only while the user's whole
  // history fits into the 100 rows asked for.
  const sum = rows.reduce(
    (all, { direction, amount }) => all + (direction === 'credit' ? amount : -amount),
    0,
  )
  expect([sum, rows.filter(({ kind }) => kind === 'purchase').length]).toEqual([coins, 1])
  expect((await read('assets')).asset.availableCoinBalance).toBe(coins)
}

/**
 * Decides which shell the app is opened with: both payment apps are tried on Android, the App
 * Store needs iOS.
 */
const shells: Record<Road, Shell> = {
  browser: 'none',
  WeChat: 'android',
  Alipay: 'android',
  'App Store': 'ios',
}
const payApps: Partial<Record<Road, string>> = { WeChat: '微信支付', Alipay: '支付宝支付' }

/**
 * Takes the road first and returns the function of a page that `roads` holds. The road must have
 * an entry in `payApps`, so this works for WeChat and Alipay alone.
 */
const payInApp = (road: Road) => async (page: Page) => {
  await page.getByRole('button', { name: '¥6.00' }).click()
  await tap(page, payApps[road]!)
  await tap(page, '支付')
  await expectNotice(page, '充值成功')
}
const roads: Record<Road, (page: Page) => Promise<void>> = {
  async browser(page) {
    // The double click stands for an impatient user; the books must still show a single purchase
    // afterwards.
    await page.getByRole('button', { name: '¥6.00' }).dblclick()
    // Listening starts before the tap, otherwise the popup could open unnoticed.
    const opened = page.waitForEvent('popup')
    await tap(page, '去微信支付')
    const cashier = await opened
    await cashier.getByRole('button', { name: '立即支付' }).click()
    await expect(cashier.getByText('支付成功')).toBeVisible()
    await cashier.close()
    await tap(page, '已完成支付')
    await expect(page.locator('.status')).toHaveText('已支付')
    await tap(page, '返回小电池商城')
  },
  WeChat: payInApp('WeChat'),
  Alipay: payInApp('Alipay'),
  // Awaits no notice of its own, because the case that loses the verification expects a different
  // one right after this returns.
  async 'App Store'(page) {
    await page.getByRole('button', { name: '¥6.00' }).click()
    await tap(page, '购买')
  },
}

const ORDER = { path: `${STORE}/orders`, method: 'POST' }
/**
 * The road, the request whose answer is lost, and the notice the user then sees. A notice marks
 * the cases where the first attempt stops before payment and has to be repeated; without one the
 * journey must get through by itself.
 */
const cases: [road: Road, lost: { path: string; method?: string } | null, said?: string][] = [
  ['browser', null],
  ['browser', ORDER, '暂时无法创建订单，请稍后重试'],
  ['browser', { path: `${STORE}/wechat/verify` }],
  ['WeChat', ORDER, '暂时无法创建订单，请稍后重试'],
  ['WeChat', { path: `${STORE}/orders/` }],
  ['Alipay', ORDER, '暂时无法创建订单，请稍后重试'],
  ['Alipay', { path: `${STORE}/orders/` }],
  ['App Store', ORDER, '购买失败，请稍后重试'],
  ['App Store', { path: `${STORE}/apple/verify` }],
]
for (const [road, lost, said] of cases) {
  // The path becomes part of the title, which keeps titles distinct: '/orders' and '/orders/' give
  // WeChat two different tests.
  const answer = lost ? `although ${lost.path.replace(STORE, '')} loses an answer` : 'as usual'
  test(`a pack is paid and delivered once by ${road}, ${answer}`, async ({ page }) => {
    const user = await openStore(page, shells[road])
    const { userId } = user
    // Planted after the store has opened, and for this user's id, so the fault meets the purchase
    // and not the way there.
    if (lost) await page.request.post('/local/fault', { data: { ...lost, userId, mode: 'lose' } })
    if (said) {
      // The order is there, and nobody was asked for money yet: the next tap goes on with it.
      await page.getByRole('button', { name: '¥6.00' }).click()
      const payApp = payApps[road]
      if (payApp) await tap(page, payApp)
      await expectNotice(page, said)
      // The choice of payment apps is still open after the failure and has to go before the pack
      // can be tapped again.
      if (payApp) await page.keyboard.press('Escape')
    }
    await roads[road](page)
    if (lost?.path.endsWith('apple/verify')) {
      await expectNotice(page, '支付已完成，验单处理中')
      // The store is opened anew, and the balance read there must include the purchase that was
      // still being verified.
      await visitStore(page)
    }
    await expect(balance(page)).toContainText('386')
    await expectBooks(page, user, 386)
  })
}

// The purchase first waits for approval and is reported as synchronised later. Only after that
// second notice is the offer's button expected to be used up and disabled.
test('an offer is sold as often as it allows, also when a parent has to agree first', async ({ page }) => {
  await openStore(page, 'ios')
  await page.getByRole('tab', { name: '暖心周' }).click()
  await page.getByRole('button', { name: '¥1.00' }).click()
  await tap(page, '请求批准')
  await expectNotice(page, '购买待确认')
  await expectNotice(page, '购买记录已同步')
  await expect(page.getByRole('button', { name: '已达限购' })).toBeDisabled()
})

test('the development cashier shows an order and leads back to the app only', async ({ page }) => {
  // The amount is given in hundredths of a yuan: '990' is shown as ¥ 9.90.
  const open = (returnUrl: string) => {
    const query = new URLSearchParams({ orderNo: 'MOCKWH51', amount: '990', returnUrl })
    return page.goto(`/app/mock-wechat-h5-pay.html?${query}`)
  }
  // A return address that is a script must not be followed; the button leads to the plain app
  // instead.
  await open('javascript:document.title="run"')
  await expect(page.getByText('¥ 9.90')).toBeVisible()
  await expect(page.locator('canvas')).toBeVisible()
  await page.getByRole('button', { name: '返回商户' }).click()
  await expect(page).toHaveURL(/\/app\/$/)
  await open('/app/?x=1')
  await page.getByRole('button', { name: '返回商户' }).click()
  // The query already in the return address stays in front, and the result and order number are
  // appended to it.
  await expect(page).toHaveURL(/\/app\/\?x=1&batteryPayReturn=0&orderNo=MOCKWH51$/)
})
