import { expect, test, type Locator, type Page } from '@playwright/test'
import { newUser } from './fixtures'

async function openLongChat(page: Page, count: number) {
  const { userId } = await newUser(page)
  await page.request.post('/local/chat/fill', { data: { userId, count } })
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await expect(page.getByText('店里刚到了一箱旧诗集')).toBeInViewport()
  const say = (body: string) => page.request.post('/local/chat/say', { data: { userId, body } })
  return { say }
}

/** Where a message stands on the screen. */
const topOf = async (row: Locator) => Math.round((await row.boundingBox())!.y)

test('older messages come in front while the one that is read stays where it is', async ({ page }) => {
  const { say } = await openLongChat(page, 3000)
  const rows = page.locator('.chat-msg-row')
  await page.mouse.move(190, 400)
  for (const number of [2950, 2900, 2850]) {
    await expect(async () => {
      await page.mouse.wheel(0, -900)
      await expect(page.getByText(`（${number}）`)).toBeInViewport({ timeout: 50 })
    }).toPass()
  }
  expect(await rows.count()).toBeLessThan(80)

  const read = rows.filter({ hasText: '（2850）' })
  await expect(page.getByText('正在载入更早消息…')).toBeHidden()
  const before = await topOf(read)
  await say('你看到哪儿了')
  await page.waitForTimeout(1500)
  expect(await topOf(read)).toBe(before)

  await page.locator('.chat-scroll').evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await expect(page.getByText('你看到哪儿了')).toBeInViewport()
  await say('我在这里')
  await expect(page.getByText('我在这里')).toBeInViewport()
})

test('a chat keeps its place while another page lies over it, and the list knows what was read', async ({
  page,
}) => {
  await openLongChat(page, 60)
  await page.mouse.move(190, 400)
  await page.mouse.wheel(0, -600)
  const read = page.locator('.chat-msg-row').filter({ hasText: '（52）' })
  await expect(read).toBeInViewport()
  const before = await topOf(read)
  await page.getByRole('button', { name: '聊天信息' }).click()
  await expect(page.getByText('查找聊天记录')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('button', { name: '聊天信息' })).toBeEnabled()
  await expect.poll(() => topOf(read)).toBe(before)
  await page.goBack()
  await expect(page.locator('.conversation-row', { hasText: '林夏' })).not.toContainText('未读')
})
