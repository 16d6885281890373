/*
 * Tries the ways into the app: a code by mail, a name with a password, a phone number on the
 * Android and iOS shells, and Apple. The shell is chosen by the query of the address. A test is
 * finished when the page has stored a session or shows the right next page, which is the first
 * persona for somebody new and the phone for a user who has one. Where identity matters, the user
 * id from localStorage is compared between two log-ins.
 */
import { expect, test, type Page } from '@playwright/test'
import { createPersona } from './fixtures'

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true })
/**
 * Skips the leading "0." and takes up to eight letters or digits. Names must be new in each run,
 * since a taken one is refused.
 */
const unique = () => Math.random().toString(36).slice(2, 10)

/** Whom the page keeps as signed in. */
async function signedIn(page: Page): Promise<{ userId: string; accessToken: string }> {
  // The session is written some time after the click, so it is polled for; only then is the text
  // parsed.
  const stored = () => page.evaluate(() => localStorage.getItem('corvane_auth_v1') ?? '')
  await expect.poll(stored).toContain('userId')
  return JSON.parse(await stored())
}
const signedInUser = async (page: Page) => (await signedIn(page)).userId

/** The code that only a developer's server shows, and one that it isn't. */
async function shownCode(page: Page, line: string) {
  // Takes the last six characters of the line. The wrong code replaces each digit by nine minus
  // itself, so 123450 becomes 876549; no digit can stay the same, so the two codes differ for
  // certain.
  const right = (await page.getByText(line).textContent())!.trim().slice(-6)
  return { right, wrong: right.replace(/./g, (digit) => String(9 - Number(digit))) }
}

const firstPersona = (page: Page) => page.getByRole('heading', { name: '创建你的身份' })
const phone = (page: Page) => page.locator('.stack-viewport__frame.is-active').first()

test('by a code from the mail: somebody new is asked who they are, a known user has the phone', async ({
  page,
}) => {
  const name = `Anna-${unique()}@Example.com`
  const askForCode = async (address: string) => {
    await page.goto('/app/')
    await page.getByLabel('邮箱').fill(address)
    await button(page, '发送验证码').click()
    await expect(page.getByText('验证码已发送，请前往邮箱查收')).toBeVisible()
    return shownCode(page, '开发验证码：')
  }
  // The address goes in with spaces around it, and the field is later expected to hold it without
  // them, with its capitals kept.
  const code = await askForCode(` ${name} `)
  const field = page.getByLabel('验证码', { exact: true })
  await field.fill(code.wrong)
  await button(page, '验证并进入').click()
  await expect(page.getByRole('alert')).toHaveText('验证码错误')
  // The refused code stays in its field for the user to correct.
  await expect(field).toHaveValue(code.wrong)
  await expect(page.getByLabel('邮箱')).toHaveValue(name)

  await field.fill(code.right)
  await page.keyboard.press('Enter')
  await expect(firstPersona(page)).toBeVisible()
  const { userId, accessToken } = await signedIn(page)
  // With a persona made through the API, the next log-in can go to the phone and not to the page
  // for the first one.
  await createPersona(page, { authorization: `Bearer ${accessToken}` })

  await page.evaluate(() => localStorage.clear())
  // The argument is awaited first: the page is loaded anew and a code requested, and only then is
  // the field looked up and filled. The address is in small letters this time and must still lead
  // to the same user.
  await field.fill((await askForCode(name.toLowerCase())).right)
  await button(page, '验证并进入').click()
  await expect(phone(page)).toBeVisible()
  expect(await signedInUser(page)).toBe(userId)
  await page.reload()
  await expect(phone(page)).toBeVisible()
})

test('a registration says what it refuses, and leads to the first persona', async ({ page }) => {
  // Registered outside the page, so the name is taken when the form tries it.
  const taken = { username: `u${unique()}`, password: 'warm paper 1', deviceId: 'd' }
  await page.request.post('/v1/auth/register', { data: taken })
  await page.goto('/app/')
  await button(page, '没有账号？创建账号').click()
  const name = page.getByLabel('用户名')
  const password = page.getByLabel('密码')
  const refusal = page.getByRole('alert')

  await name.fill(taken.username)
  await password.fill('warm paper 1')
  await button(page, '创建并进入').click()
  await expect(refusal).toHaveText('该用户名已被占用')
  // A free name, so that the password of three characters is the one thing left to refuse.
  await name.fill(`u${unique()}`)
  await password.fill('abc')
  await button(page, '创建并进入').click()
  await expect(refusal).toHaveText('密码太短，至少 8 位')
  await password.fill('warm paper 1')
  await button(page, '创建并进入').click()
  await expect(firstPersona(page)).toBeVisible()
})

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
  // Begun before the click so that the answer is not missed; its body holds the link that
  // activates the address.
  const answer = page.waitForResponse('**/v1/auth/register')
  await button(page, '创建并进入').click()
  const { devVerificationUrl } = await (await answer).json()
  const user = await signedInUser(page)

  // A new context shares no storage with the first page, so nobody is signed in there, as on
  // another device.
  const other = await (await browser.newContext()).newPage()
  await other.goto(devVerificationUrl)
  await expect(other.getByRole('heading', { name: '邮箱验证成功' })).toBeVisible()

  await other.goto(new URL('/app/', page.url()).href)
  await button(other, '使用密码登录').click()
  await button(other, '忘记密码？').click()
  await other.getByLabel('用户名或邮箱').fill(name)
  await button(other, '发送重置链接').click()
  // The link is read from the field that shows it, so no mail has to be opened.
  await other.goto(await other.getByLabel('重置链接（可全选复制）').inputValue())
  // Exact, because the label of the second field, 确认新密码, contains this one.
  await other.getByLabel('新密码', { exact: true }).fill('butter yellow 2')
  await other.getByLabel('确认新密码').fill('butter yellow 2')
  await button(other, '确认重置').click()
  await button(other, '去登录').click()

  await button(other, '使用密码登录').click()
  await other.getByLabel('用户名或邮箱').fill(name)
  await other.getByLabel('密码').fill('butter yellow 2')
  await other.keyboard.press('Enter')
  // The same id as at registration: the reset changed the password and left the account as it was.
  expect(await signedInUser(other)).toBe(user)
})

test('on Android: agree once, then log in by a code that sends itself', async ({ page }) => {
  await page.goto('/app/?shell=android')
  await button(page, '同意').click()
  await page.getByPlaceholder('请输入手机号').fill(`139${String(Math.random()).slice(2, 10)}`)
  await button(page, '验证并登录').click()
  await button(page, '同意并登录').click()
  const code = await shownCode(page, '测试验证码：')
  // Typed without clicking a field or pressing a button, so the page must have put the focus there
  // and must send the code after the last digit.
  await page.keyboard.type(code.right)
  await signedInUser(page)
})

test('on an iPhone: a number is checked, the documents are agreed to once, the code sends itself', async ({
  page,
}) => {
  await page.goto('/app/?shell=ios')
  const number = page.getByPlaceholder('请输入手机号')
  // This number has eleven digits too, so its length alone is not what makes it wrong.
  await number.fill('12012345678')
  await page.getByRole('checkbox').check()
  await button(page, '验证并登录').click()
  await expect(page.getByRole('alert')).toHaveText('请输入正确的手机号')

  // With the tick taken away again, the button must ask for agreement first, and agreeing in the
  // dialog carries the log-in on.
  await page.getByRole('checkbox').uncheck()
  await number.fill(`138${String(Math.random()).slice(2, 10)}`)
  await button(page, '验证并登录').click()
  const dialog = page.getByRole('dialog', { name: '协议与隐私政策' })
  await dialog.getByRole('button', { name: '同意并登录' }).click()
  await expect(page.getByRole('heading', { name: '请输入验证码' })).toBeVisible()
  // A new code cannot be asked for while the seconds run; the pattern leaves their number open.
  await expect(page.getByRole('button', { name: /^\d+ 秒后重新发送$/ })).toBeDisabled()

  const code = await shownCode(page, '测试验证码：')
  await page.keyboard.type(code.wrong)
  await expect(page.getByRole('alert')).toHaveText('验证码错误')
  // Selects the refused digits, so typing replaces them and does not add to them.
  await page.keyboard.press('Control+A')
  await page.keyboard.type(code.right)
  await expect(firstPersona(page)).toBeVisible()
})

test('on an iPhone: Apple vouches for the same user each time', async ({ page }) => {
  // Runs the whole way twice. Each run loads the page afresh and ticks the box itself; between
  // them the stored session is removed, so the second id comes from a new log-in.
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
