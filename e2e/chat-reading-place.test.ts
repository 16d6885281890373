import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

/** The chat with 林夏, with so many older messages: texts, pictures, money, voice and all else. */
async function openChatOfAllKinds(page: Page, count: number) {
  const { userId } = await newUser(page)
  await page.request.post('/local/chat/fill', { data: { userId, count, ofAnyKind: true } })
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await expect(page.locator('.chat-msg-row', { hasText: '店里刚到了一箱旧诗集' })).toBeInViewport()
  await page.locator('.chat-scroll').hover()
  const say = (body: string) => page.request.post('/local/chat/say', { data: { userId, body } })
  return { say }
}

/** Every message on the screen and where it stands, once the list has come to rest. */
const rowsOnScreen = (page: Page) =>
  page.locator('.chat-scroll').evaluate(async (list) => {
    // As it is painted: what a frame has changed is put right within the same frame.
    const frame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)))
    for (let before = -1, still = 0; still < 2; await frame()) {
      still = list.scrollTop === before ? still + 1 : 0
      before = list.scrollTop
    }
    const view = list.getBoundingClientRect()
    return [...list.querySelectorAll<HTMLElement>('[data-message-id]')].flatMap((row) => {
      const { top, bottom } = row.getBoundingClientRect()
      return bottom > view.top && top < view.bottom ? [{ id: row.dataset.messageId!, top }] : []
    })
  })

/** One turn of the wheel, until the list has answered it: a busy machine may take several frames. */
async function turnWheel(page: Page): Promise<void> {
  const answered = page.locator('.chat-scroll').evaluate(async (list) => {
    const scroll = new Promise((resolve) => list.addEventListener('scroll', resolve, { once: true }))
    await Promise.race([scroll, new Promise((resolve) => setTimeout(resolve, 1000))])
  })
  await page.mouse.wheel(0, -300)
  await answered
}

/** What has left the screen, or moved by more than a rounded pixel. */
function moved(before: Awaited<ReturnType<typeof rowsOnScreen>>, now: typeof before) {
  const tops = new Map(now.map(({ id, top }) => [id, top]))
  return before.filter(({ id, top }) => Math.abs((tops.get(id) ?? Infinity) - top) > 1)
}

test('scrolling up through 300 messages of all kinds passes each, and new ones below move nothing', async ({
  page,
}) => {
  test.slow()
  const { say } = await openChatOfAllKinds(page, 300)
  let rows = await rowsOnScreen(page)
  const passed = new Set(rows.map(({ id }) => id))
  for (let turn = 0; turn < 300 && passed.size < 302; turn += 1) {
    await turnWheel(page)
    const next = await rowsOnScreen(page)
    // Something of the last screen is still there: nothing between was skipped.
    expect(next.filter(({ id }) => rows.some((row) => row.id === id))).not.toEqual([])
    rows = next
    for (const { id } of rows) passed.add(id)
    if (turn !== 25) continue
    for (let line = 0; line < 12; line += 1) await say(`新的一句 ${line}`)
    await page.waitForTimeout(1500)
    expect(moved(rows, await rowsOnScreen(page))).toEqual([])
  }
  expect(passed.size).toBe(302)
})
