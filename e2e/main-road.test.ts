/*
 * Walks a new user from registration through the profile steps to a chat, sends a message and
 * waits for an answer, then reloads to see that both were kept. Page errors and console errors are
 * gathered all along and must be none at the end.
 */
import { expect, test } from '@playwright/test'

test('from the first visit to the first answer, which a reload keeps', async ({ page }) => {
  const problems: string[] = []
  // Both listeners have to be attached before the first page load, or errors during start-up would
  // be missed.
  page.on('pageerror', ({ message }) => problems.push(message))
  page.on('console', (line) => line.type() === 'error' && problems.push(line.text()))
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click()

  await page.goto('/app/')
  await tap('没有账号？创建账号')
  await page.getByLabel('用户名').fill(`u${crypto.randomUUID().slice(0, 12)}`)
  await page.getByLabel('密码').fill('warm paper 1')
  await tap('创建并进入')

  const picture = await page.request.get('/brand-icon.png')
  // The wait for the file chooser starts before the click that opens it and is awaited afterwards;
  // started later, it could miss the event.
  const chooser = page.waitForEvent('filechooser')
  await page.getByLabel('上传头像').click()
  await (await chooser).setFiles({ name: 'me.png', mimeType: 'image/png', buffer: await picture.body() })
  await page.getByLabel('昵称', { exact: true }).fill('小满')
  await tap('下一步')
  await tap('跳过')
  await tap('确定跳过')

  await tap('首屏')
  await expect(page.getByRole('button', { name: '第 2 屏' })).toBeInViewport()
  await page.getByRole('navigation', { name: '系统 Dock' }).getByRole('button', { name: /^聊天/ }).click()
  const row = page.locator('.conversation-row', { hasText: '林夏' })
  await row.click()

  const answers = page.locator('.side-npc .chat-msg-row')
  await expect(answers.first()).toBeVisible()
  // The greetings are counted before anything is sent, so that a higher count means an answer. The
  // number of answers isn't fixed, hence the comparison instead of an exact count.
  const greetings = await answers.count()
  await page.getByPlaceholder('发送消息...').fill('你好')
  await page.keyboard.press('Enter')
  const mine = page.locator('.chat-msg-row').getByText('你好', { exact: true })
  await expect(mine).toHaveCount(1)
  await expect(answers).not.toHaveCount(greetings, { timeout: 20_000 })

  await page.reload()
  await row.click()
  await expect(mine).toHaveCount(1)
  expect(await answers.count()).toBeGreaterThan(greetings)
  expect(problems).toEqual([])
})
