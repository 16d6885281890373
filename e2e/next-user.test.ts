/*
 * Logs one user out and another in within the same browser, and checks that nothing of the first
 * can still be read. Accounts are registered through the API and their session is written to local
 * storage, while the logout and the second login go through the screens. The data requests are cut
 * off before that login, so the apps have only what the browser kept to show.
 */
import { expect, test, type Page } from '@playwright/test'
import { createPersona, openApp } from './fixtures'

const PASSWORD = 'warm paper 1'
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const frontPage = (page: Page) => page.locator('.stack-viewport__frame.is-active').first()

/** Only once the phone stands still: a click that comes too early would turn the home screen's pages. */
async function openFromHome(page: Page, app: string): Promise<void> {
  await page.locator('.stack-viewport.is-moving').waitFor({ state: 'detached' })
  await button(page, app).first().click()
}

/** Somebody with a persona, who has used this browser before. */
async function formerUser(page: Page) {
  // The first twelve characters of a UUID take in its first hyphen, as in u1b9d6bcd-bbf.
  const username = `u${crypto.randomUUID().slice(0, 12)}`
  const data = { username, password: PASSWORD, deviceId: 'd' }
  const { accessToken, user } = await (await page.request.post('/v1/auth/register', { data })).json()
  const headers = { authorization: `Bearer ${accessToken}` }
  await createPersona(page, headers)
  // Local storage belongs to an origin, so the page has to be opened before the session can be
  // written. The reload then starts the app with that session.
  await page.goto('/app/')
  const session = JSON.stringify({ accessToken, userId: user.id })
  await page.evaluate((stored) => localStorage.setItem('corvane_auth_v1', stored), session)
  await page.reload()
  await expect(frontPage(page)).toBeVisible()
  return { username, headers }
}

test('who logs in without a line sees nothing of the user before', async ({ page }) => {
  const ben = await formerUser(page)
  // Made second, because each call overwrites the stored session: from here on the browser belongs
  // to Anna.
  const anna = await formerUser(page)
  await page.request.post('/v1/worldbooks', { headers: anna.headers, data: { name: '安娜的世界' } })

  await openApp(page, '待办')
  await button(page, '新建待办').click()
  await page.getByPlaceholder('输入待办内容').fill('安娜的待办')
  await button(page, '保存').click()
  await expect(page.getByRole('listitem').filter({ hasText: '安娜的待办' })).toBeVisible()
  await page.goBack()
  await openFromHome(page, '身份')
  await page.getByText('世界', { exact: true }).last().click()
  await expect(page.getByText('安娜的世界').first()).toBeVisible()
  // From the worlds to the identities, and from there home.
  await page.goBack()
  await expect(page.getByText('当前身份')).toBeVisible()
  await page.goBack()

  await openFromHome(page, '设置')
  await page.getByRole('button', { name: /^退出登录/ }).click()
  await button(page, '退出').click()
  await button(page, '使用密码登录').click()
  // Login still reaches the server, but every other /v1/ request of the page fails. It is set
  // before the form is sent, so that even the first requests after the login are caught.
  await page.route('**/v1/**', (route) =>
    route.request().url().includes('/v1/auth/') ? route.continue() : route.abort(),
  )
  await page.getByLabel('用户名或邮箱').fill(ben.username)
  await page.getByLabel('密码').fill(PASSWORD)
  await page.keyboard.press('Enter')
  await expect(frontPage(page)).toBeVisible()

  for (const app of ['待办', '身份', '收藏']) {
    await openFromHome(page, '首屏')
    await openFromHome(page, app)
    // The retry button shows that loading has ended in failure. Without this wait the next check
    // could pass on a page that has not drawn anything yet.
    await expect(frontPage(page).getByText('重试').first()).toBeVisible()
    await expect(page.locator('body')).not.toContainText('安娜的')
    await page.goBack()
  }
})
