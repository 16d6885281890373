/*
 * Checks what the list of chats shows and in which order: three chats for a new user, a new
 * message moving its chat to the top, and the effects of pinning and deleting. Messages come in
 * through the local endpoint, and a reload shows what has been kept.
 */
import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const names = (page: Page) => page.locator('.conversation-row .title')
const row = (page: Page, name: string) => page.locator('.conversation-row', { hasText: name })

async function choose(page: Page, name: string, action: string): Promise<void> {
  await row(page, name).click({ button: 'right' })
  await page.getByRole('button', { name: action, exact: true }).click()
}

test('the chats are there before the server answers, and follow what is said', async ({ page }) => {
  const { userId } = await newUser(page)
  await page.goto('/app/')
  await expect(names(page)).toHaveCount(3)
  await page.request.post('/local/chat/say', { data: { userId, body: '下雨了，你带伞了吗' } })
  await expect(row(page, '下雨了，你带伞了吗')).toContainText('林夏')
  await expect(names(page).first()).toHaveText('林夏')

  // The handler neither fulfils nor continues the request, so it hangs. The three rows after the
  // reload must therefore come from what the browser has kept.
  await page.route('**/v1/rerazozivuriv/conversations?*', () => undefined)
  await page.reload()
  await expect(names(page)).toHaveCount(3)
  await expect(page.getByRole('heading', { name: '收取中...' })).toBeVisible()
  await expect(page.getByText('网络不佳')).toBeVisible()
})

test('a pinned chat stays on top, a deleted one stays away', async ({ page }) => {
  await newUser(page)
  await page.goto('/app/')
  await choose(page, 'Mia', '置顶聊天')
  // An array in toHaveText checks the number of rows and their order as well as the names.
  await expect(names(page)).toHaveText(['Mia', '林夏', '周屿'])
  await choose(page, '林夏', '删除会话')
  await page.getByRole('button', { name: '删除', exact: true }).click()
  await expect(names(page)).toHaveText(['Mia', '周屿'])
  await page.reload()
  await expect(names(page)).toHaveText(['Mia', '周屿'])
  await choose(page, 'Mia', '取消置顶')
  await expect(page.locator('.conversation-row.is-pinned')).toHaveCount(0)
})
