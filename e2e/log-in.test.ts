import { expect, test, type Page } from '@playwright/test'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
const unique = () => Math.random().toString(36).slice(2, 10)

/** The id of the user whom the page keeps as signed in. */
async function signedInUser(page: Page): Promise<string> {
  const stored = () => page.evaluate(() => localStorage.getItem('corvane_auth_v1') ?? '')
  await expect.poll(stored).toContain('userId')
  return JSON.parse(await stored()).userId
}

test('in a browser: register, activate the address, forget the password and set a new one', async ({
  page,
  browser,
}) => {
  const name = `Anna-${unique()}`
  await page.goto('/app/')
  await button(page, '没有账号？创建账号').click()
  await page.getByLabel('用户名').fill(name)
  await page.getByLabel('密码').fill('warm paper 1')
  await page.getByLabel('邮箱（可选）').fill(`${name}@example.com`)
  const answer = page.waitForResponse('**/v1/auth/register')
  await button(page, '创建并进入').click()
  const { devVerificationUrl } = await (await answer).json()
  const user = await signedInUser(page)

  const other = await (await browser.newContext()).newPage()
  await other.goto(devVerificationUrl)
  await expect(other.getByRole('heading', { name: '邮箱验证成功' })).toBeVisible()

  await other.goto(new URL('/app/', page.url()).href)
  await button(other, '使用密码登录').click()
  await button(other, '忘记密码？').click()
  await other.getByLabel('用户名或邮箱').fill(name)
  await button(other, '发送重置链接').click()
  await other.goto(await other.getByLabel('重置链接（可全选复制）').inputValue())
  await other.getByLabel('新密码', { exact: true }).fill('butter yellow 2')
  await other.getByLabel('确认新密码').fill('butter yellow 2')
  await button(other, '确认重置').click()
  await button(other, '去登录').click()

  await button(other, '使用密码登录').click()
  await other.getByLabel('用户名或邮箱').fill(name)
  await other.getByLabel('密码').fill('butter yellow 2')
  await other.keyboard.press('Enter')
  expect(await signedInUser(other)).toBe(user)
})

test('on Android: agree once, then log in by a code that sends itself', async ({ page }) => {
  await page.goto('/app/?shell=android')
  await button(page, '同意').click()
  await page.getByPlaceholder('请输入手机号').fill(`139${String(Math.random()).slice(2, 10)}`)
  await button(page, '验证并登录').click()
  await button(page, '同意并登录').click()
  const code = await page.getByText('测试验证码：').textContent()
  await page.keyboard.type(code!.trim().slice(-6))
  await signedInUser(page)
})

test('on an iPhone: Apple vouches for the same user each time', async ({ page }) => {
  const logIn = async () => {
    await page.goto('/app/?shell=ios')
    await page.getByRole('checkbox').check()
    // A document opens without touching the tick beside it.
    await button(page, '隐私政策').click()
    await button(page, '关闭').click()
    await expect(page.getByRole('checkbox')).toBeChecked()
    await button(page, 'Apple 登录').click()
    await button(page, '继续').click()
    return signedInUser(page)
  }
  const first = await logIn()
  await page.evaluate(() => localStorage.removeItem('corvane_auth_v1'))
  expect(await logIn()).toBe(first)
})
