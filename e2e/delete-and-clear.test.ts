/*
 * Deletes a single message and clears a whole chat, and checks the bubbles as well as the row in
 * the list. For the single message the server first refuses and then answers slowly, which shows
 * that the screen doesn't wait for it but puts the message back on failure. The clearing test
 * starts from a chat filled through the local endpoint.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const bubble = (page: Page, text: string) => page.locator('.chat-bubble', { hasText: text })
const row = (page: Page) => page.locator('.conversation-row', { hasText: '林夏' })

async function deleteMessage(page: Page, text: string): Promise<void> {
  const confirm = page.getByRole('button', { name: '删除', exact: true })
  // The confirm button of an earlier deletion may still be closing; two matches at once would make
  // the click below fail.
  await expect(confirm).toHaveCount(0)
  await bubble(page, text).click({ button: 'right' })
  await page.getByRole('menuitem', { name: '删除' }).click()
  await confirm.click()
}

test('a deleted message stays away, and comes back when the server refuses', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.request.post('/local/chat/say', { data: { userId, body: '明天见' } })
  await page.goto('/app/')
  await row(page).click()
  // With no mode given, the fault is a refusal; the one further down names 'slow' and lets the
  // request succeed.
  await page.request.post('/local/fault', {
    data: { userId, path: '/v1/rerazozivuriv/messages/soft-delete' },
  })
  await deleteMessage(page, '明天见')
  await expect(page.getByText('删除失败，请重试')).toBeVisible()
  await expect(bubble(page, '明天见')).toBeVisible()

  // The server takes its time; the message doesn't.
  const path = '/v1/rerazozivuriv/messages/soft-delete'
  await page.request.post('/local/fault', { data: { userId, path, mode: 'slow', ms: 1500 } })
  // Listening starts before the deletion, so that the answer can't slip by.
  const answered = page.waitForResponse((response) => response.url().includes(path))
  await deleteMessage(page, '明天见')
  // The limit of 1000 ms is below the 1500 ms the server takes, so the bubble must go before the
  // answer comes.
  await expect(bubble(page, '明天见')).toHaveCount(0, { timeout: 1000 })
  await answered
  await page.getByRole('button', { name: '返回' }).click()
  // With its newest message gone, the row falls back to the one before it.
  await expect(row(page)).toContainText('店里刚到了一箱旧诗集')
  await page.reload()
  await expect(row(page)).toContainText('店里刚到了一箱旧诗集')
})

test('a cleared chat is empty and keeps its place in the list', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.request.post('/local/chat/fill', { data: { userId, count: 40 } })
  await page.goto('/app/')
  await row(page).click()
  // The history has to be on screen first, or the empty chat checked later would prove nothing.
  await expect(page.locator('.chat-bubble').last()).toBeVisible()
  await page.getByRole('button', { name: '聊天信息' }).click()
  await page.getByRole('button', { name: '清空聊天记录' }).click()
  await page.getByRole('button', { name: '确认' }).click()
  await expect(page.getByRole('heading', { name: '聊天设置' })).toHaveCount(0)
  await expect(page.locator('.chat-bubble')).toHaveCount(0)
  await page.getByRole('button', { name: '返回' }).click()
  await expect(row(page)).toBeVisible()
  await expect(row(page)).not.toContainText('诗集')
})
