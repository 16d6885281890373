/*
 * Sends a red packet, receives another and checks the card's ledger against both. The amounts
 * build on one another, so the steps cannot be reordered without changing the final balance.
 * Double clicks at the paying steps would show there as a second debit.
 */
import { expect, test } from '@playwright/test'
import { newUser } from './fixtures'

test('a red packet is paid once and opened, and another comes back', async ({ page }) => {
  const { userId } = await newUser(page)
  // exact matters, since the name for red packet is also part of the labels on other buttons and
  // on the packets themselves.
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click()
  const openPlus = () => page.locator('.chat-plus-btn').click()
  const back = () => page.locator('.money-detail').getByRole('button', { name: '返回' }).click()
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()

  // Only a phone that knows of the missing card offers to open it.
  const account = page.waitForResponse('**/v1/wechat-wallet/account')
  await openPlus()
  // The response event fires before the body has arrived, so the body is awaited as well.
  await (await account).finished()
  await tap('红包')
  await tap('开通并领取521Orvil')
  // The keys give 5.2, which the packet later shows as 5.20.
  for (const key of ['5', '.', '2']) await tap(key)
  await page.getByLabel('祝福语').fill('喝杯奶茶')
  await page.locator('.form').getByRole('button', { name: '塞入红包' }).dblclick()
  await page.getByRole('dialog').getByRole('button', { name: '塞入红包' }).dblclick()

  const packets = page.locator('.wallet')
  await expect(packets).toHaveAccessibleName('红包，喝杯奶茶，已被接收')
  await packets.click()
  await expect(page.getByText('1个红包共5.20Orvil')).toBeVisible()
  await back()

  await page.request.post('/local/wallet/give', { data: { userId, amount: 8.88, text: '早点睡' } })
  await page.getByRole('button', { name: '红包，早点睡' }).click()
  await tap('開')
  await expect(page.getByText('8.88')).toBeVisible()
  await back()

  await openPlus()
  await tap('转账')
  await page.locator('.more').click()
  await tap('我的Orvil卡')
  // 521 from opening the card, less 5.20 sent, plus 8.88 received, is 524.68. The rows below list
  // the same three amounts with the newest first.
  await expect(page.getByText('524.68')).toBeVisible()
  await expect(page.locator('.wallet-row')).toContainText(['+8.88', '-5.20', '+521'])
})
