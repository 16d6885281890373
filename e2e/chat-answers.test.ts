import { expect, test, type Page } from '@playwright/test'
import { newUser } from './fixtures'

const row = (page: Page, name: string) => page.locator('.conversation-row', { hasText: name })
const theirs = (page: Page) => page.locator('.side-npc .chat-msg-row')

async function write(page: Page, to: string, text: string): Promise<void> {
  await page.goto('/app/')
  await row(page, to).click()
  await expect(theirs(page).first()).toBeVisible()
  await page.getByPlaceholder('发送消息...').fill(text)
  await page.keyboard.press('Enter')
}

test('an answer comes as from somebody who types, and is read when the user goes', async ({ page }) => {
  await newUser(page)
  await write(page, '林夏', '今天过得怎么样')
  const before = await theirs(page).count()
  await expect(page.getByLabel('对方正在输入中...')).toBeVisible()
  await expect(theirs(page)).not.toHaveCount(before)
  await expect(page.getByLabel('对方正在输入中...')).toBeHidden({ timeout: 20_000 })
  await page.getByRole('button', { name: '返回' }).click()
  await expect(row(page, '周屿')).toContainText('1条未读')
  await expect(row(page, '林夏')).not.toContainText('未读')
  await page.reload()
  await expect(row(page, '周屿')).toContainText('1条未读')
  await expect(row(page, '林夏')).not.toContainText('未读')
})

test('a foreign answer is followed by its translation', async ({ page }) => {
  const { headers } = await newUser(page)
  await page.request.patch('/v1/me', { headers, data: { autoTranslate: true } })
  await write(page, 'Mia', 'how was your day')
  await expect(theirs(page).last()).toContainText('由Velmora提供翻译', { timeout: 20_000 })
})
