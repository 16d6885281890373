import { flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { getAuthSession, setAuthSession } from '@/platform/auth-session'
import { meUser } from '@/platform/me-record'
import NativeAuthEntryPage from './NativeAuthEntryPage.vue'
import { fakeAuthServer, SIGNED_IN } from './test-server'

vi.mock('@/platform/bridge', async (original) => ({
  ...(await original<typeof import('@/platform/bridge')>()),
  detectPlatformRuntime: () => ({ nativeShell: true, platform: 'android' }),
  addPluginListener: async () => () => undefined,
}))

let page: VueWrapper
let calls: ReturnType<typeof fakeAuthServer>
let refusal: string

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'] })
  localStorage.setItem('cw.xiaomi-privacy-gate.accepted', '1')
  refusal = ''
  calls = fakeAuthServer({
    'start-phone-login': () => ({ devCode: '246810' }),
    'verify-phone-login': () => (refusal ? new Error(refusal) : SIGNED_IN),
  })
  page = mount(NativeAuthEntryPage, { attachTo: document.body })
})
afterEach(() => {
  page.unmount()
  setAuthSession(null)
  vi.useRealTimers()
})

async function press(text: string): Promise<void> {
  const button = page.findAll('button').find((each) => each.text() === text)
  if (!button) throw new Error(`no button "${text}"`)
  await (button.attributes('type') === 'submit'
    ? page.find('form').trigger('submit')
    : button.trigger('click'))
  await flushPromises()
}
async function type(placeholderOrLabel: string, text: string): Promise<void> {
  await page
    .find(`[placeholder="${placeholderOrLabel}"], [aria-label="${placeholderOrLabel}"]`)
    .setValue(text)
  await flushPromises()
}
async function askForCode(): Promise<void> {
  await type('请输入手机号', '138 0013-8000x')
  await press('验证并登录')
  await press('同意并登录')
}

test('asks for consent before anything is sent, then goes on by itself', async () => {
  await type('请输入手机号', '12800138000')
  await press('验证并登录')
  expect(page.find('[role=dialog]').text()).toContain('请阅读并同意下列协议后继续登录')
  await press('不同意')
  expect(calls).toEqual([])
  await press('验证并登录')
  await press('同意并登录')
  expect(page.find('[role=alert]').text()).toBe('请输入正确的手机号')
  vi.advanceTimersByTime(2800)
  await flushPromises()
  expect(page.find('[role=alert]').exists()).toBe(false)
  await type('请输入手机号', '138 0013-8000x')
  await press('验证并登录')
  expect(calls).toMatchObject([{ path: 'start-phone-login', body: { phone: '13800138000' } }])
  expect(page.text()).toContain('短信已发送至 +86 138 0013 8000')
  expect(page.text()).toContain('测试验证码：246810')
})

test('sends a full code once by itself, and a refused one again only on request', async () => {
  await askForCode()
  refusal = 'code_invalid'
  const verified = () =>
    calls.filter(({ path }) => path === 'verify-phone-login').map(({ body }) => body.code)
  await type('验证码', '111111')
  expect(page.find('[role=alert]').text()).toBe('验证码错误')
  await type('验证码', '111111')
  expect(verified()).toEqual(['111111'])
  await press('登录')
  expect(verified()).toHaveLength(2)
  await type('验证码', '11111')
  await type('验证码', '111111')
  expect(verified()).toHaveLength(3)

  refusal = ''
  await type('验证码', '246810')
  expect(page.emitted('logged-in')).toEqual([[{ accessToken: 'token', userId: 'anna' }]])
  expect(getAuthSession()).toEqual({ accessToken: 'token', userId: 'anna' })
  expect(meUser.value?.id).toBe('anna')
})

test('the wait for the next code goes on behind the other pages', async () => {
  await askForCode()
  expect(page.text()).toContain('60 秒后重新发送')
  vi.advanceTimersByTime(20_000)
  await press('更换手机号')
  await page.find('[aria-label=邮箱登录]').trigger('click')
  expect(page.text()).toContain('使用密码登录')
  await page.find('[aria-label=返回]').trigger('click')
  expect(page.find<HTMLInputElement>('[type=tel]').element.value).toBe('13800138000')
  await press('验证并登录')
  expect([calls.length, page.text()]).toEqual([1, expect.stringContaining('40 秒后重新发送')])
  expect(page.text()).toContain('测试验证码：246810')
  vi.advanceTimersByTime(60_000)
  await flushPromises()
  await press('重新发送')
  expect(calls).toHaveLength(2)
})

test('an Android keyboard that puts a new digit in front is put right', async () => {
  await askForCode()
  await type('验证码', '123')
  await type('验证码', '5123')
  expect(page.find<HTMLInputElement>('[aria-label=验证码]').element.value).toBe('1235')
})
