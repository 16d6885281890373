/*
 * Drives the browser's login page through its labels and buttons, with a fake server behind it and
 * the journey events replaced by a mock. Each test sets up its answers, then calls open(), which
 * fills the shared `page` that the helpers read. What went out is checked through the recorded
 * calls, what came of it through the page's texts, its logged-in event and the stored session.
 */
import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { getAuthSession, setAuthSession } from '@/platform/auth-session'
import { trackJourneyEvent } from '@/platform/journey-events'
import { fakeAuthServer, SIGNED_IN } from './test-server'
import WebAuthEntryPage from './WebAuthEntryPage.vue'

// Vitest lifts this above the imports, so the page gets the mock as well.
vi.mock('@/platform/journey-events', () => ({ trackJourneyEvent: vi.fn() }))

let page: VueWrapper
const open = () => (page = mount(WebAuthEntryPage, { attachTo: document.body }))
afterEach(() => {
  page.unmount()
  setAuthSession(null)
  // The mock outlives each test; without clearing, events() would also list the views of earlier
  // ones.
  vi.mocked(trackJourneyEvent).mockClear()
})

const press = async (text: string) => {
  await page
    .findAll('button')
    .find((button) => button.text() === text)!
    .trigger('click')
}
const fill = (label: string, text: string) => {
  // Goes from the label's text to its field through `for`, so a label that is not tied to its
  // input fails the test. The attribute selector takes any id as it stands, where # would need
  // escaping.
  const id = page
    .findAll('label')
    .find((each) => each.text() === label)!
    .attributes('for')
  return page.find(`[id="${id}"]`).setValue(text)
}
const submit = async () => {
  await page.find('form').trigger('submit')
  await flushPromises()
}
const events = () => vi.mocked(trackJourneyEvent).mock.calls.map(([name]) => name)

test('logs in by a code sent to the address, without asking for consent in a browser', async () => {
  // Read anew at each request, so flipping it later lets the same code through on the second try.
  let refused = true
  const calls = fakeAuthServer({
    'start-email-login': () => ({ devCode: '135790' }),
    'verify-email-login': () => (refused ? new Error('code_expired') : SIGNED_IN),
  })
  open()
  expect(page.text()).not.toContain('已阅读并同意')
  await fill('邮箱', ' Anna@Example.com ')
  await submit()
  expect(page.find('[type=email]').attributes()).toHaveProperty('disabled')
  expect(page.text()).toContain('开发验证码：135790')
  await fill('验证码', '135790')
  await submit()
  expect(page.find('[role=alert]').text()).toBe('验证码已过期，请重新获取')
  refused = false
  await submit()
  // One request for the code and two to verify it, each with the address trimmed and in lower
  // case.
  expect(calls.map(({ body }) => body.email)).toEqual(Array(3).fill('anna@example.com'))
  expect(page.emitted('logged-in')).toEqual([[{ accessToken: 'token', userId: 'anna' }]])
})

test('sends a password as it was typed', async () => {
  const calls = fakeAuthServer({ login: () => new Error('email_not_verified') })
  open()
  await press('使用密码登录')
  await fill('用户名或邮箱', ' ANNA ')
  await fill('密码', ' a b ')
  await submit()
  // The identifier is trimmed and lowered, but the spaces around the password belong to it.
  expect(calls[0]?.body).toMatchObject({ identifier: 'anna', password: ' a b ' })
  expect(page.find('[role=alert]').text()).toContain('可切换到“邮箱验证码登录”')
})

test('an answer without a user is never stored after a registration', async () => {
  // Has a token but no user, so no session can be built from it.
  let answer: Record<string, unknown> = { accessToken: 'token' }
  const calls = fakeAuthServer({ register: () => answer })
  open()
  await press('没有账号？创建账号')
  await fill('用户名', 'a')
  await submit()
  expect(page.find('[role=alert]').text()).toContain('登录响应异常')
  expect(getAuthSession()).toBeNull()
  answer = SIGNED_IN
  // The form still holds what was typed, so a second submit is enough.
  await submit()
  // A blank address is left out of the request, not sent as an empty text.
  expect(calls[1]?.body).not.toHaveProperty('email')
  expect(getAuthSession()?.userId).toBe('anna')
  expect(trackJourneyEvent).toHaveBeenCalledWith('auth.register_submitted', { hasEmail: false })
})

test('counts each view once, and the way to a forgotten password not at all', async () => {
  fakeAuthServer({ 'request-password-reset': () => ({}) })
  open()
  await press('使用密码登录')
  await press('忘记密码？')
  await fill('用户名或邮箱', ' Anna ')
  await submit()
  expect(page.text()).toContain('我们已向 anna 对应账号')
  expect(page.text()).toContain('1 分钟后可再次申请')
  await press('返回登录')
  await press('没有账号？创建账号')
  // The changed prop alone leads from registration back to the login view, which counts as the
  // last event below.
  await page.setProps({ preferLogin: true })
  expect(events()).toEqual([
    'auth.login_page_viewed',
    'auth.login_page_viewed',
    'auth.register_page_viewed',
    'auth.login_page_viewed',
  ])
})
