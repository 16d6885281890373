/*
 * Follows a chat from the first message to the finished answer, and checks that the conversation
 * list agrees with the room, before and after a reload. Most locators are functions of the page or
 * are looked up again at each use, so they follow the list as it reorders. An answer comes in
 * several bubbles, and the first test has to find out when the last one is there.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const row = (page: Page, name: string) => page.locator('.conversation-row', { hasText: name })
const theirs = (page: Page) => page.locator('.side-npc .chat-msg-row')

/**
 * Waits for the character's first message before typing, so the text goes into a room that has
 * loaded.
 */
async function write(page: Page, to: string, text: string): Promise<void> {
  await page.goto('/app/')
  await row(page, to).click()
  await expect(theirs(page).first()).toBeVisible()
  await page.getByPlaceholder('发送消息...').fill(text)
  await page.keyboard.press('Enter')
}

test('the first chat: said at once, answered bubble by bubble, and kept', async ({ page }) => {
  const { headers } = await newUser(page)
  const answerMe = (autoReply: boolean) => page.request.patch('/v1/me', { headers, data: { autoReply } })
  // Answers are switched off while Mia is written to, so that her chat moves to the top through
  // the user's message and not through a reply. They are switched on again before 林夏 is written
  // to.
  await answerMe(false)
  await write(page, 'Mia', 'morning')
  await expect(page.locator('.side-user .chat-time')).toBeVisible()
  await answerMe(true)
  await page.getByRole('button', { name: '返回' }).click()
  const names = page.locator('.conversation-row .title')
  await expect(names.first()).toHaveText('Mia')
  await expect(row(page, '林夏')).toContainText('店里刚到了一箱旧诗集')
  await expect(row(page, '林夏').locator('time')).toHaveText(/^\d\d:\d\d$/)
  await expect(row(page, '林夏').locator('.conv-avatar-badge')).toHaveText('2')

  await row(page, '林夏').click()
  await expect(theirs(page).last()).toContainText('店里刚到了一箱旧诗集')
  const field = page.getByPlaceholder('发送消息...')
  // Spaces alone are no message, so no send button may appear.
  await field.fill('   ')
  await expect(page.getByRole('button', { name: '发送' })).toHaveCount(0)
  await field.fill('你好')
  // Counted before sending, so that `nth(greetings)` means the first new bubble: with two
  // greetings, index 2 is the third row.
  const greetings = await theirs(page).count()
  await page.keyboard.press('Enter')
  const mine = page.locator('.side-user .chat-bubble', { hasText: '你好' })
  await expect(mine).toBeVisible()
  await expect(page.getByLabel('对方正在输入中...')).toBeVisible()
  await expect(theirs(page).nth(greetings)).toBeVisible()
  // Between two bubbles nobody seems to be typing for a moment.
  let said = 0
  // The answer counts as complete when three seconds pass without another bubble; otherwise the
  // attempt fails and `toPass` starts over with the new count.
  await expect(async () => {
    said = await theirs(page).count()
    await page.waitForTimeout(3000)
    expect(await theirs(page).count()).toBe(said)
  }).toPass()
  await expect(page.getByLabel('对方正在输入中...')).toBeHidden()
  const answer = (await theirs(page).last().locator('.chat-bubble').innerText()).trim()

  await page.getByRole('button', { name: '返回' }).click()
  // The same expectations hold for the list kept in memory and for the one loaded afresh: the
  // answered chat is on top and read, while 周屿 still has one unread message.
  for (const isReloaded of [false, true]) {
    if (isReloaded) await page.reload()
    await expect(names.first()).toHaveText('林夏')
    await expect(row(page, '林夏')).toContainText(answer)
    await expect(row(page, '林夏')).not.toHaveAccessibleName(/未读/)
    await expect(row(page, '周屿')).toHaveAccessibleName(/1条未读/)
  }
  await row(page, '林夏').click()
  await expect(mine).toHaveCount(1)
  // Back in the room after the reload, nothing has been lost or doubled.
  await expect(theirs(page)).toHaveCount(said)
})

test('a foreign answer is followed by its translation', async ({ page }) => {
  const { headers } = await newUser(page)
  // Set before the message is written, so the answer to it already falls under automatic
  // translation.
  await page.request.patch('/v1/me', { headers, data: { autoTranslate: true } })
  await write(page, 'Mia', 'how was your day')
  await expect(theirs(page).last()).toContainText('由Velmora提供翻译', { timeout: 20_000 })
})
