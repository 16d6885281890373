/*
 * Ends a user's session from the server while the chat is open, then logs another user in on the
 * same page. The first user's message serves as the marker: it must be seen before the session
 * ends and be gone after the login.
 */
import { expect, test } from '@playwright/test'
import { newUser } from './fixtures'

test('a session that ends elsewhere leaves nothing to the next user', async ({ page, context }) => {
  const next = await newUser(await context.newPage())
  const { user } = await (await page.request.get('/v1/me', { headers: next.headers })).json()

  const { userId } = await newUser(page)
  await page.request.post('/local/chat/say', { data: { userId, body: '只说给你听' } })
  await page.goto('/app/')
  await expect(page.getByText('只说给你听')).toBeVisible()

  await page.request.post('/local/revoke', { data: { userId } })
  // Revoking comes before dropping, so a client that reconnects does so with a session that has
  // already ended.
  await page.request.post('/local/drop', { data: { userId } })
  await page.getByRole('button', { name: '使用密码登录' }).click()
  expect(await page.evaluate(() => localStorage.getItem('corvane_auth_v1'))).toBeNull()

  await page.getByLabel('用户名或邮箱').fill(user.username)
  // Has to equal the password newUser registers with, or the login fails.
  await page.getByLabel('密码').fill('warm paper 1')
  await page.keyboard.press('Enter')
  await expect(page.locator('.conversation-row')).toHaveCount(3)
  // The three rows are awaited first; on a list still empty this count of zero would prove
  // nothing.
  await expect(page.getByText('只说给你听')).toHaveCount(0)
})
