/*
 * Checks that the chat list stays where the reader is: while older messages load, while new ones
 * arrive, without a connection, and under another page. The local server fills the chat
 * beforehand, the wheel scrolls it, and the position of one message on the screen is compared
 * before and after. Requests for older messages are recognised by `beforeCreatedAt` in their
 * address, which lets a test hold them back or wait for their failure.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const said = (page: Page, text: string) => page.locator('.chat-msg-row', { hasText: text })

async function openLongChat(page: Page, count: number) {
  const { userId } = await newUser(page)
  await page.request.post('/local/chat/fill', { data: { userId, count } })
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await expect(said(page, '店里刚到了一箱旧诗集')).toBeInViewport()
  // The wheel acts on what lies under the mouse, so the mouse has to be over the list.
  await page.locator('.chat-scroll').hover()
  const say = (body: string) => page.request.post('/local/chat/say', { data: { userId, body } })
  return { say, userId }
}

/**
 * Turns the wheel, checks, and repeats every 50 milliseconds for up to 15 seconds. The check has
 * to fail quickly, which is why callers give their expectations a timeout of 50; a patient one
 * would stall the scrolling.
 */
async function scrollUpUntil(page: Page, isThere: () => Promise<unknown>): Promise<void> {
  await expect(async () => {
    await page.mouse.wheel(0, -900)
    await isThere()
  }).toPass({ intervals: [50], timeout: 15_000 })
}

/** Where the message in the middle of the screen stands, also later on. */
async function followReadMessage(page: Page): Promise<() => Promise<number>> {
  const text = await page.evaluate(() => {
    const rows = [...document.querySelectorAll('.chat-msg-row')]
    // Takes the first row that begins more than 300 pixels down. The row must exist and its text
    // must be unlike the others, because it is found again by that text.
    return rows.find((row) => row.getBoundingClientRect().top > 300)!.textContent
  })
  const row = said(page, text.trim().slice(0, -5))
  // Looks the row up again at each call, so it can be used after the list has been redrawn.
  return async () => Math.round((await row.boundingBox())!.y)
}

test('older messages come in front of the one that is read, which stays where it is', async ({ page }) => {
  const { say } = await openLongChat(page, 200)
  // Holds back the request for older messages until `release` is called, so the position can be
  // measured while the loading line is still on screen.
  let release = () => {}
  const isReleased = new Promise<void>((resolve) => (release = resolve))
  await page.route(/messages\?.*beforeCreatedAt/, async (route) => {
    await isReleased
    await route.continue()
  })
  const loading = page.getByText('正在载入更早消息…')
  await scrollUpUntil(page, () => expect(loading).toBeInViewport({ timeout: 50 }))

  const topOfRead = await followReadMessage(page)
  const before = await topOfRead()
  release()
  await expect(loading).toBeHidden()
  // The older messages have been added above, yet the read one stands on the same pixel.
  expect(await topOfRead()).toBe(before)
  await say('你看到哪儿了')
  // Gives the new message time to arrive; the reader is further up and must not be pulled down to
  // it.
  await page.waitForTimeout(1500)
  expect(await topOfRead()).toBe(before)

  await scrollUpUntil(page, () => expect(said(page, '（1）')).toBeAttached({ timeout: 50 }))
  // Over 200 messages have been passed, but fewer than 80 rows are in the document: the list keeps
  // just a part of them there.
  expect(await page.locator('.chat-msg-row').count()).toBeLessThan(80)
  await page.locator('.chat-scroll').evaluate((list) => list.scrollTo(0, list.scrollHeight))
  await expect(said(page, '你看到哪儿了')).toBeInViewport()
  // At the bottom the rule is reversed: a new message is scrolled into view.
  await say('我在这里')
  await expect(said(page, '我在这里')).toBeInViewport()
})

test('without the server the messages stay, and older ones come when it is back', async ({
  page,
  context,
}) => {
  const { userId } = await openLongChat(page, 200)
  await context.setOffline(true)
  await page.request.post('/local/drop', { data: { userId } })
  const failed = page.waitForEvent('requestfailed', (request) => request.url().includes('beforeCreatedAt'))
  // While the request has not failed, the rejection wins the race and the wheel turns again. Once
  // `failed` has settled it wins, since it stands first.
  await scrollUpUntil(page, () => Promise.race([failed, Promise.reject(new Error('not yet'))]))
  await expect(page.getByText('正在载入更早消息…')).toBeHidden()
  const shown = await page.locator('.chat-msg-row').count()
  expect(shown).toBeGreaterThan(10)
  await page.getByRole('button', { name: '返回' }).click()
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await expect(said(page, '店里刚到了一箱旧诗集')).toBeInViewport()
  // Leaves time for a late error notice, which must not show up over messages that are still
  // readable.
  await page.waitForTimeout(1000)
  await expect(page.getByText('网络错误').filter({ visible: true })).toHaveCount(0)
  await expect(said(page, '店里刚到了一箱旧诗集')).toBeInViewport()

  await context.setOffline(false)
  await page.locator('.chat-scroll').hover()
  // Scrolling up again is enough to load what failed before; no reload is needed.
  await scrollUpUntil(page, () => expect(said(page, '（150）')).toBeAttached({ timeout: 50 }))
})

test('a chat keeps its place while another page lies over it, and the list knows what was read', async ({
  page,
}) => {
  await openLongChat(page, 60)
  await page.mouse.wheel(0, -600)
  // The newest message has to be out of sight, otherwise a list that falls back to the bottom
  // would go unnoticed.
  await expect(said(page, '店里刚到了一箱旧诗集')).not.toBeInViewport()
  const topOfRead = await followReadMessage(page)
  const before = await topOfRead()
  await page.getByRole('button', { name: '聊天信息' }).click()
  await expect(page.getByText('查找聊天记录')).toBeVisible()
  await page.goBack()
  // Polled, because the place may be restored a moment after the page on top has gone.
  await expect.poll(topOfRead).toBe(before)
  await page.goBack()
  await expect(page.locator('.conversation-row', { hasText: '林夏' })).not.toContainText('未读')
})
