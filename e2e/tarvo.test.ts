import { expect, test } from '@playwright/test'
import { newUser, openApp } from './fixtures'

test('food for a friend is chosen, paid, followed on its way, and the friend writes', async ({ page }) => {
  const { userId, headers } = await newUser(page)
  await page.request.post('/v1/wechat-wallet/open-card', { headers, data: {} })
  const advance = () => page.request.post('/local/tarvo/advance', { data: { userId } })
  await openApp(page, 'Tarvo')

  await page.getByRole('button', { name: '老槐树面馆' }).click()
  await page.getByRole('button', { name: '选规格' }).first().click()
  await page.getByRole('radio', { name: /大碗/ }).click()
  await page.getByRole('radio', { name: '微辣' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '加入购物车' }).click()
  await page.getByRole('button', { name: '去结算' }).click()

  await page.getByRole('radio', { name: /送给朋友/ }).click()
  await page.getByRole('option', { name: '林夏' }).click()
  await page.getByRole('button', { name: '送给 TA' }).click()
  await page.getByRole('button', { name: '立即支付' }).click()

  await expect(page.getByRole('heading', { name: '等待商家接单' })).toBeVisible()
  await advance()
  await advance()
  await page.getByRole('button', { name: '刷新' }).click()
  await expect(page.getByRole('img', { name: /分钟送达/ })).toBeVisible()

  await page.getByRole('button', { name: '告诉 TA' }).click()
  await expect(page.getByRole('button', { name: /给你点了老槐树面馆/ })).toBeVisible()
  await advance()
  await expect(page.getByText(/谢谢|下次换我请你/).last()).toBeVisible()
})

test('the rider calls at the promised time, wherever the user is, and the food is eaten', async ({
  page,
}) => {
  await page.clock.install()
  const { userId, headers } = await newUser(page)
  await page.request.post('/v1/wechat-wallet/open-card', { headers, data: {} })
  await openApp(page, 'Tarvo')
  await page.getByRole('button', { name: '老槐树面馆' }).click()
  await page.getByRole('button', { name: '选规格' }).first().click()
  await page.getByRole('radio', { name: /大碗/ }).click()
  await page.getByRole('radio', { name: '微辣' }).click()
  await page.getByRole('dialog').getByRole('button', { name: '加入购物车' }).click()
  await page.getByRole('button', { name: '去结算' }).click()
  await page.getByRole('button', { name: '立即支付' }).click()
  await expect(page.getByRole('heading', { name: '等待商家接单' })).toBeVisible()
  for (let stage = 0; stage < 2; stage++)
    await page.request.post('/local/tarvo/advance', { data: { userId } })

  await page.getByRole('button', { name: '返回' }).last().click()
  await page.clock.fastForward('01:30:00')
  const rider = page.getByRole('dialog', { name: '外卖到了' })
  await rider.getByRole('button', { name: '确认收货' }).click()
  await expect(rider).toBeHidden()
})
