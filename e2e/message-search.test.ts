/*
 * Checks two things reached from the chat settings: finding old messages by word, kind and date,
 * and making a lens that the next photo uses. Both journeys begin with a chat filled with past
 * messages and its settings page open. Pages below stay mounted, so what could also match there is
 * looked up in the topmost active frame.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

/** The chat with 林夏 holds months of messages of every kind. */
async function openChatSettings(page: Page) {
  const { userId, headers } = await newUser(page)
  // 150 messages of mixed kinds give the search old text, transactions and earlier months to find.
  const past = { userId, count: 150, ofAnyKind: true }
  await page.request.post('/local/chat/fill', { headers, data: past })
  await page.goto('/app/')
  await page.locator('.conversation-row', { hasText: '林夏' }).click()
  await expect(page.locator('.chat-msg-row').first()).toBeVisible()
  await page.getByRole('button', { name: '聊天信息' }).click()
}

/** The page above all others; those below it stay. */
const front = (page: Page) => page.locator('.stack-viewport__frame.is-active').last()

test('something said months ago is found, read in its place, and looked for further', async ({ page }) => {
  await openChatSettings(page)
  await page.getByRole('button', { name: '查找聊天记录' }).click()
  const field = page.getByPlaceholder('搜索聊天记录')
  await field.fill('没有人说过')
  await expect(page.getByText('没有找到相关聊天记录')).toBeVisible()
  await field.fill('诗集')
  // The last hit is taken as the oldest, which makes the jump into the chat reach far back.
  const oldest = page.locator('.search-hit').last()
  await expect(oldest.locator('mark')).toHaveText('诗集')
  // The text is read from the hit before it is opened, so that the very same message can be
  // recognised among the bubbles of the chat.
  const said = (await oldest.locator('.text').innerText()).trim()
  await oldest.click()
  await expect(front(page).locator('.chat-bubble', { hasText: said })).toBeInViewport()

  await front(page).getByRole('button', { name: '返回' }).click()
  // Coming back must not lose the query. It is then cleared, so that the filter by kind works
  // without a word.
  await expect(field).toHaveValue('诗集')
  await page.getByRole('button', { name: '清空' }).click()
  await page.getByRole('button', { name: '交易' }).click()
  await expect(page.getByRole('button', { name: /Orvil/ }).first()).toBeVisible()

  await page.getByRole('button', { name: '切换聊天记录类型' }).click()
  await page.getByRole('menuitemradio', { name: '日期' }).click()
  const month = page.locator('.stage h2')
  const thisMonth = await month.innerText()
  await month.hover()
  // A negative distance scrolls up, towards earlier months.
  await page.mouse.wheel(0, -400)
  // Waiting for a single heading first makes sure that the title compared next belongs to one
  // settled month, not to two during the change.
  await expect(month).toHaveCount(1)
  await expect(month).not.toHaveText(thisMonth)
  await page
    .getByRole('button', { name: /，有聊天记录/ })
    .first()
    .click()
  await expect(front(page).getByPlaceholder('发送消息...')).toBeVisible()
})

test("a lens of one's own is made, and the next photo is taken with it", async ({ page }) => {
  await openChatSettings(page)
  // The locator is resolved anew at each use, so it first shows the default lens and later the one
  // just made.
  const row = page.getByRole('button', { name: '选择镜头' })
  await expect(row).toContainText('自然光')
  await row.click()
  await page.getByRole('button', { name: '自定义镜头' }).click()
  await page.getByText('文字描述').click()
  await page.getByRole('textbox', { name: '文字描述' }).fill('午后的胶片')
  await page.getByLabel('镜头名称').fill('午后')
  await page.getByRole('button', { name: '制作镜头' }).click()
  await expect(page.getByRole('button', { name: /午后的胶片/ })).toHaveAttribute('aria-pressed', 'true')
  await page.getByRole('button', { name: '确认使用' }).click()
  await expect(row).toContainText('午后')

  await front(page).getByRole('button', { name: '返回' }).click()
  await page.getByPlaceholder('发送消息...').fill('给我拍张照片')
  await page.keyboard.press('Enter')
  const photo = page.locator('.side-npc img[src*="lens="]').last()
  await expect(photo).toBeVisible({ timeout: 30_000 })
  // The lens is part of the picture's address. A photo taken with the default one would contain
  // lens=natural, so its absence shows that the choice was used.
  await expect(photo).not.toHaveAttribute('src', /lens=natural/)
})
