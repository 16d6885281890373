import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const said = (page: Page, text: string) => page.locator('.chat-msg-row', { hasText: text })

async function openLongChat(page: Page, count: number) {
  const { userId } = await newUser(page)
  await page.request.post('/local/chat/fill', { data: { userId, count } })
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await expect(said(page, '店里刚到了一箱旧诗集')).toBeInViewport()
  await page.locator('.chat-scroll').hover()
  const say = (body: string) => page.request.post('/local/chat/say', { data: { userId, body } })
  return { say }
}

/** Where the message in the middle of the screen stands, also later on. */
async function followReadMessage(page: Page): Promise<() => Promise<number>> {
  const text = await page.evaluate(() => {
    const rows = [...document.querySelectorAll('.chat-msg-row')]
    return rows.find((row) => row.getBoundingClientRect().top > 300)!.textContent
  })
  const row = said(page, text.trim().slice(0, -5))
  return async () => Math.round((await row.boundingBox())!.y)
}

test('older messages come in front while the one that is read stays where it is', async ({ page }) => {
  const { say } = await openLongChat(page, 3000)
  await expect(async () => {
    await page.mouse.wheel(0, -900)
    await expect(said(page, '（2850）')).toBeAttached({ timeout: 50 })
  }).toPass({ intervals: [50] })
  expect(await page.locator('.chat-msg-row').count()).toBeLessThan(80)

  await expect(page.getByText('正在载入更早消息…')).toBeHidden()
  const topOfRead = await followReadMessage(page)
  const before = await topOfRead()
  await say('你看到哪儿了')
  await page.waitForTimeout(1500)
  expect(await topOfRead()).toBe(before)

  await page.locator('.chat-scroll').evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await expect(said(page, '你看到哪儿了')).toBeInViewport()
  await say('我在这里')
  await expect(said(page, '我在这里')).toBeInViewport()
})

test('a chat keeps its place while another page lies over it, and the list knows what was read', async ({
  page,
}) => {
  await openLongChat(page, 60)
  await page.mouse.wheel(0, -600)
  await expect(said(page, '店里刚到了一箱旧诗集')).not.toBeInViewport()
  const topOfRead = await followReadMessage(page)
  const before = await topOfRead()
  await page.getByRole('button', { name: '聊天信息' }).click()
  await expect(page.getByText('查找聊天记录')).toBeVisible()
  await page.goBack()
  await expect.poll(topOfRead).toBe(before)
  await page.goBack()
  await expect(page.locator('.conversation-row', { hasText: '林夏' })).not.toContainText('未读')
})
