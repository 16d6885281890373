/*
 * Sends two texts from one tab while a second has the same chat open, and breaks in after each:
 * once through the local drop endpoint, once with a reload. Both tabs must then show each text a
 * single time.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const row = (page: Page) => page.locator('.conversation-row', { hasText: '林夏' })
const said = (page: Page, text: string) => page.locator('.chat-msg-row', { hasText: text })

async function openChat(page: Page): Promise<void> {
  await page.goto('/app/')
  await row(page).click()
  await expect(said(page, '店里刚到了一箱旧诗集')).toBeInViewport()
}

async function send(page: Page, text: string): Promise<void> {
  const field = page.getByPlaceholder('发送消息...')
  await field.fill(text)
  await field.press('Enter')
}

test('a text is there once in every tab, whatever happens to the line or the page', async ({ page }) => {
  const { userId } = await newUser(page)
  await openChat(page)
  const other = await page.context().newPage()
  await openChat(other)

  await send(page, '线断了')
  await page.request.post('/local/drop', { data: { userId } })
  await expect(said(other, '线断了').first()).toBeVisible()
  await send(page, '马上刷新')
  // Nothing is awaited between sending and reloading, so the text may still be on its way.
  await page.reload()
  await row(page).click()

  for (const tab of [page, other]) {
    for (const text of ['线断了', '马上刷新']) {
      // Exact text within the rows, so that a longer message containing it isn't counted.
      await expect(tab.locator('.chat-msg-row').getByText(text, { exact: true })).toHaveCount(1)
    }
  }
})
