/*
 * Takes one coupon from claim to redemption while chosen answers are lost or refused. Each fault
 * is set through meet just before the tap that runs into it; the screen then has to say that the
 * result is unknown and offer a way to ask again. At the end the server's own records are read to
 * see that the repeats added nothing.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser, openApp } from './fixtures'

/**
 * Screens opened earlier may still be in the page, so the last match is taken as the one in front.
 */
const tap = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).last().click()
const says = (page: Page, text: string) => expect(page.getByText(text).last()).toBeVisible()

test('a coupon is claimed once and used once, although every answer on the way gets lost', async ({
  page,
}) => {
  const { userId, headers } = await newUser(page)
  // The fault's fields choose its kind: mode 'lose' drops the answer, while status and code below
  // make a refusal.
  const meet = (path: string, fault: object) =>
    page.request.post('/local/fault', { data: { userId, path: `/v1/marketing/${path}`, ...fault } })
  const read = async (path: string) => (await page.request.get(path, { headers })).json()

  await page.goto('/app/?shell=ios')
  await openApp(page, '设置')
  await page.getByRole('button', { name: '我的优惠券' }).click()
  await says(page, '这里还没有优惠券')
  await tap(page, '去领一张券')

  // Claimed: the server has given it, and the phone doesn't know.
  await page.getByRole('listitem').filter({ hasText: 'App Store 专属礼' }).getByRole('button').click()
  await meet('coupons/claim', { mode: 'lose' })
  await tap(page, '领取优惠券')
  await says(page, '领取结果暂未确认，请重试原领取请求')
  await expect(page.getByRole('button', { name: '我的优惠券' }).last()).toBeDisabled()
  await meet('apple-offer-code-coupons', { mode: 'lose' })
  await tap(page, '确认领取结果')
  await says(page, 'Apple 优惠券暂未加载成功，请重试')
  // Losing the Apple list must not take the ordinary coupons with it.
  await says(page, 'App Store 兑换券')
  await tap(page, '重新加载')
  await page.getByRole('tab', { name: 'Apple 优惠券' }).last().click()
  await expect(page.getByRole('listitem').filter({ hasText: 'Apple 专属优惠' })).toHaveCount(1)

  // Tied to a product, which gives its code.
  await tap(page, '查看详情')
  await page.getByLabel('适用商品').selectOption('app.velmora.battery.60')
  // Unlike a lost answer, this refusal is a definite result, so the same button can be pressed
  // again and the product is still open.
  await meet('apple-offer-code-coupons', {
    method: 'POST',
    status: 409,
    code: 'APPLE_CODE_STOCK_UNAVAILABLE',
  })
  await tap(page, '确认商品，获取优惠码')
  await says(page, '该商品的优惠码已领完')
  await meet('apple-offer-code-coupons', { method: 'POST', mode: 'lose' })
  await tap(page, '确认商品，获取优惠码')
  await says(page, '优惠码获取结果暂未确认，请点击按钮继续确认')
  await tap(page, '确认获取结果')
  await says(page, '商品已确认，不能更换')

  await tap(page, '查看优惠码')
  const code = (await page.locator('code').textContent())!
  await tap(page, '打开 Apple 兑换')
  await page.getByLabel('优惠代码').fill(code)
  await tap(page, '兑换')
  await says(page, '已收到 Apple 交易，核验通过后将发放权益。')
  // The phone has already used this code, so redeeming it once more gets a 404.
  expect((await page.request.post('/local/apple/redeem', { data: { code } })).status()).toBe(404)
  expect((await read('/v1/battery-store/assets')).asset.availableCoinBalance).toBe(386)
  await tap(page, '刷新')
  await says(page, '已使用')

  // There is one for everybody: a refusal ends the claim and leaves the way open.
  await openApp(page, '设置')
  await page.getByRole('button', { name: '领券中心' }).click()
  await page.getByRole('listitem').filter({ hasText: 'App Store 专属礼' }).getByRole('button').click()
  await tap(page, '领取优惠券')
  await says(page, '活动或优惠券暂不可用，请稍后重试')
  await tap(page, '收起')
  // The refused second claim leaves the count at the one coupon from before.
  expect((await read('/v1/marketing/coupons')).records).toHaveLength(1)
})
