/*
 * Checks that the chosen theme and interface language are kept with the user, outlast a reload and
 * a new log-in, and are undone when the server rejects them. Both journeys start from a fresh user
 * on the display mode page and read the theme from the colour in the theme-color meta tag. Rows
 * are looked up in the active frame, buttons on the whole page.
 */
import { expect, test, type Page } from '@playwright/test'
import { expectNotice, newUser } from './fixtures'

const front = (page: Page) => page.locator('.stack-viewport__frame.is-active')
const row = (page: Page, name: RegExp) => front(page).getByRole('button', { name })
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const themeColor = (page: Page) => page.locator('meta[name="theme-color"]')

const NIGHT = '#1c1b19'
const DAY = '#FFFDF4'

async function openDisplayMode(page: Page): Promise<void> {
  await page.goto('/app/')
  await row(page, /^设置$/).click()
  await row(page, /^显示模式/).click()
}

test('look and language belong to the user and come along with every log-in', async ({ page }) => {
  const { headers } = await newUser(page)
  const { user } = await (await page.request.get('/v1/me', { headers })).json()
  // The reward request is made to fail so that the check-in page shows its retry button; the
  // spelling 重試 proves that the new language reaches error states too.
  await page.route('**/v1/marketing/daily-login-reward/me', (route) => route.fulfill({ status: 500 }))
  const seeFailure = async () => {
    await row(page, /^打卡/).click()
    await expect(button(page, '重試')).toBeVisible()
    await page.goBack()
  }
  await openDisplayMode(page)
  await row(page, /^夜间/).click()
  await expect(themeColor(page)).toHaveAttribute('content', NIGHT)
  await row(page, /^繁体中文$/).click()
  await expect(page.getByRole('heading', { name: '界面語言' })).toBeVisible()
  await page.goBack()
  await seeFailure()

  // With script files aborted, the night colour after this reload has to come from the document
  // itself, before any code of the app is loaded.
  const scripts = /\.js(\?|$)/
  await page.route(scripts, (route) => route.abort())
  await page.reload({ waitUntil: 'domcontentloaded' })
  await expect(themeColor(page)).toHaveAttribute('content', NIGHT)
  await page.unroute(scripts)
  await page.reload()
  await row(page, /^設置$/).click()
  await seeFailure()

  await row(page, /^退出登錄/).click()
  await button(page, '退出').click()
  await button(page, '使用密码登录').click()
  // Once logged out, the day colour and the simplified labels are back, so the choice doesn't stay
  // with the browser. The log-in below has to bring it from the server.
  await expect(themeColor(page)).toHaveAttribute('content', DAY)
  await page.getByLabel('用户名或邮箱').fill(user.username)
  await page.getByLabel('密码').fill('warm paper 1')
  await page.keyboard.press('Enter')
  await expect(row(page, /^設置$/)).toBeVisible()
  await expect(themeColor(page)).toHaveAttribute('content', NIGHT)
})

test('a choice that the server refuses is taken back', async ({ page }) => {
  await newUser(page)
  await openDisplayMode(page)
  // Only PATCH fails here. Other methods on the same address go through, so the user can still be
  // read while saving is refused.
  await page.route('**/v1/me', (route) =>
    route.request().method() === 'PATCH' ? route.fulfill({ status: 500 }) : route.continue(),
  )
  for (const choice of [/^夜间/, /^繁体中文$/]) {
    await row(page, choice).click()
    await expectNotice(page, '保存失败，请重试')
    await expect(themeColor(page)).toHaveAttribute('content', DAY)
    await expect(row(page, choice)).toHaveAttribute('aria-pressed', 'false')
  }
})
