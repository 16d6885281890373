/*
 * Sends a chat text while the browser context is offline, closes the page, and checks from a new
 * page in the same context that the text ends up in the chat a single time. A second test leaves a
 * half-typed text in the field and expects it back after a reload.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const row = (page: Page) => page.locator('.conversation-row', { hasText: '林夏' })
const said = (page: Page, text: string) => page.locator('.chat-msg-row', { hasText: text })

test('a text written without a line goes out once, after the page was closed and opened again', async ({
  page,
  context,
}) => {
  // The phone starts three times.
  test.slow()
  const { userId } = await newUser(page)
  await page.goto('/app/')
  await row(page).click()
  await expect(said(page, '店里刚到了一箱旧诗集')).toBeInViewport()
  await context.setOffline(true)
  await page.request.post('/local/drop', { data: { userId } })
  const field = page.getByPlaceholder('发送消息')
  await field.fill('地铁里没有信号')
  await field.press('Enter')
  await expect(said(page, '地铁里没有信号')).toBeVisible()
  // The page closes before the network returns, so the text can only go out from the page opened
  // next.
  await page.close()

  await context.setOffline(false)
  const again = await context.newPage()
  await again.goto('/app/')
  await row(again).click()
  await expect(said(again, '地铁里没有信号').locator('time')).toBeVisible()
  await again.reload()
  await row(again).click()
  // toHaveCount passes at the first moment it sees one row, so the older message is awaited before
  // counting.
  await expect(said(again, '店里刚到了一箱旧诗集')).toBeVisible()
  await expect(said(again, '地铁里没有信号')).toHaveCount(1)
})

test('a half-written text waits in its chat', async ({ page }) => {
  await newUser(page)
  await page.goto('/app/')
  await row(page).click()
  await page.getByPlaceholder('发送消息').fill('其实我一直想说')
  await page.locator('.chat-back').click()
  await page.reload()
  await row(page).click()
  await expect(page.getByPlaceholder('发送消息')).toHaveValue('其实我一直想说')
})
