/*
 * Orders food through the interface and moves the order along by calls to a local route, so no
 * test waits for a real delivery. Tests that skip the card offer open the wallet card by request
 * before paying; the lost-answer test opens it on the way. orderNoodles brings an order to the
 * point where the shop has yet to accept it, and the tests that use it go on from there.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('food for a friend is chosen, paid, followed on its way, and the friend writes', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  await page.request.post('/v1/wechat-wallet/open-card', { headers, data: {} })
  // One call moves the user's order on by a stage. Two bring a new order to the rider on the way,
  // and a third to its arrival.
  const advance = () => page.request.post('/local/tarvo/advance', { data: { userId } })
  await openApp(page, 'Tarvo')

  await page.getByRole('button', { name: '老槐树面馆' }).click()
  // The double clicks here and on the cart button imitate an impatient user; the second click must
  // not disturb the flow.
  await page.getByRole('button', { name: '选规格' }).first().dblclick()
  await page.getByRole('radio', { name: /大碗/ }).click()
  await page.getByRole('radio', { name: '微辣' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '加入购物车' }).dblclick()
  await page.getByRole('button', { name: '去结算' }).click()

  await page.getByRole('radio', { name: /送给朋友/ }).click()
  await page.getByRole('option', { name: '林夏' }).click()
  await page.getByRole('button', { name: '送给 TA' }).click()
  await page.getByRole('button', { name: '立即支付' }).click()

  await expect(page.getByRole('heading', { name: '等待商家接单' })).toBeVisible()
  await advance()
  await advance()
  // The page is refreshed by hand, so the check does not depend on when the app would next ask for
  // the order.
  await page.getByRole('button', { name: '刷新' }).click()
  await expect(page.getByRole('img', { name: /分钟送达/ })).toBeVisible()

  await page.getByRole('button', { name: '告诉 TA' }).click()
  await expect(page.getByRole('button', { name: /给你点了老槐树面馆/ })).toBeVisible()
  await advance()
  // Either of two replies is accepted, and last() takes the newest match if the chat holds
  // several.
  await expect(page.getByText(/谢谢|下次换我请你/).last()).toBeVisible()
})

async function orderNoodles(page: Page): Promise<void> {
  await openApp(page, 'Tarvo')
  await page.getByRole('button', { name: '老槐树面馆' }).click()
  await page.getByRole('button', { name: '选规格' }).first().click()
  await page.getByRole('radio', { name: /大碗/ }).click()
  await page.getByRole('radio', { name: '微辣' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '加入购物车' }).click()
  await page.getByRole('button', { name: '去结算' }).click()
  await page.getByRole('button', { name: '立即支付' }).click()
  await expect(page.getByRole('heading', { name: '等待商家接单' })).toBeVisible()
}

test('the rider calls at the promised time, wherever the user is, and the food is eaten', async ({
  page,
}) => {
  // The clock has to be in place before the app loads, or timers set at the start would run on
  // real time and ignore the jump below.
  await page.clock.install()
  const { userId, headers } = await newUser(page)
  await page.request.post('/v1/wechat-wallet/open-card', { headers, data: {} })
  await orderNoodles(page)
  for (let stage = 0; stage < 2; stage++)
    await page.request.post('/local/tarvo/advance', { data: { userId } })

  // The order's page is left first, so the dialog has to find the user elsewhere in the app.
  await page.getByRole('button', { name: '返回' }).last().click()
  // The format is hours, minutes and seconds: an hour and a half passes at once, beyond the
  // promised time.
  await page.clock.fastForward('01:30:00')
  const rider = page.getByRole('dialog', { name: '外卖到了' })
  await rider.getByRole('button', { name: '确认收货' }).click()
  await expect(rider).toBeHidden()
})

test('an order whose answer was lost is placed once and paid once, with the note for the kitchen', async ({
  page,
}) => {
  const { userId, headers } = await newUser(page)
  const openShop = async () => {
    await openApp(page, 'Tarvo')
    await page.getByRole('button', { name: '老槐树面馆' }).click()
  }
  await openShop()
  await page.getByRole('button', { name: '加入购物车' }).first().click()
  await page.getByRole('button', { name: '去结算' }).click()
  await page.getByRole('button', { name: '备注' }).click()
  await page.getByRole('textbox', { name: '备注' }).fill('少放盐')

  // Loading the shop again with the order unfinished shows that both the cart and the note
  // survive; nothing is added to the cart a second time.
  await openShop()
  await page.getByRole('button', { name: '去结算' }).click()
  await expect(page.getByRole('button', { name: '备注' })).toContainText('少放盐')
  await page.getByRole('button', { name: '立即支付' }).click()
  // No card was opened by request in this test, so the first attempt to pay leads to this offer,
  // and paying has to be pressed again afterwards.
  await page.getByRole('button', { name: /开通并领取/ }).click()

  // Two answers are lost, one for the checkout and one for the signal path. They are armed after
  // the card step so that they fall on the payment.
  for (const path of ['tarvo.checkout', '/v1/gateway/signal']) {
    await page.request.post('/local/fault', { data: { userId, path, mode: 'lose' } })
  }
  await page.getByRole('button', { name: '立即支付' }).click()
  // The long timeout leaves the client room to give up on the lost answers before it shows this
  // message.
  await page.getByRole('button', { name: '知道了' }).click({ timeout: 40_000 })
  await page.getByRole('button', { name: '立即支付' }).click()
  await expect(page.getByText('订单号码')).toBeVisible()

  const read = async (path: string) => (await (await page.request.get(path, { headers })).json()).items
  // Matching against an array also compares its length, so a second order would fail here. The
  // amount is in cents: 2000 is 20.00.
  expect(await read('/v1/tarvo/orders')).toMatchObject([{ buyerRemark: '少放盐', amountCents: 2000 }])
  // The ledger also holds money coming in, such as the credit for opening the card, so only debits
  // are counted.
  const paid = (await read('/v1/wechat-wallet/ledger')).filter(
    ({ direction }: { direction: string }) => direction === 'debit',
  )
  expect(paid).toHaveLength(1)
})

test('the rider says where he is; the meal is eaten on its page and praised', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  await page.request.post('/v1/wechat-wallet/open-card', { headers, data: {} })
  const advance = () => page.request.post('/local/tarvo/advance', { data: { userId } })
  await orderNoodles(page)
  await advance()
  await advance()

  await page.getByRole('button', { name: '联系骑手' }).click()
  await page.getByRole('textbox', { name: '消息' }).fill('你到哪了？')
  await page.getByRole('button', { name: '发送' }).click()
  // The reply may name minutes or say he is downstairs, so either wording passes.
  await expect(page.getByRole('log').getByText(/分钟|楼下/)).toBeVisible()
  // This message is typed but not sent; after leaving and returning, the box must still hold it as
  // a draft.
  await page.getByRole('textbox', { name: '消息' }).fill('慢点')
  await page.getByRole('button', { name: '返回' }).last().click()
  await page.getByRole('button', { name: '联系骑手' }).click()
  await expect(page.getByRole('textbox', { name: '消息' })).toHaveValue('慢点')

  await page.getByRole('button', { name: '返回' }).last().click()
  // The third stage brings the food, which makes the button for confirming receipt appear.
  await advance()
  await page.getByRole('button', { name: '确认收货' }).click()
  await page.getByRole('button', { name: '去评价' }).click()
  await page.getByRole('textbox', { name: '评价' }).fill('汤很香')
  await page.getByRole('button', { name: '发布' }).click()
  await expect(page.getByRole('heading', { name: '评价订单' })).toBeHidden()
  // The user's own review is picked out by its mark, so other reviews in the list do not matter.
  await expect(page.getByRole('listitem').filter({ hasText: '本人' })).toContainText('汤很香')
})
