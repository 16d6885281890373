/*
 * Mounts the account page on a fake phone with a stubbed fetch and drives it as a user would, by
 * tapping buttons and typing into the dialog. The tests then compare the recorded requests and the
 * text on the page. They fill the shared answers themselves, which are emptied afterwards, while
 * the recorded requests are emptied before each test. The last test calls emailLine without a
 * page.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { setAuthSession } from '@/platform/auth-session'
import { ensureTextConverters } from '@/platform/display/display-text'
import { FakePhone } from '@/platform/fake-phone'
import { applyMeFromLoginResponse, clearMeUser, type MeUser } from '@/platform/me-record'
import { provideRouteFrameKey } from '@/shell/navigation/route-frame-key'
import AccountManagementPage from './AccountManagementPage.vue'
import { emailLine } from './account-facts'

/**
 * Vitest lifts the mocks above the imports, so what their factories use has to be created by
 * vi.hoisted. The bridge factory fills in the phone.
 */
const phone = vi.hoisted(() => ({ current: null as FakePhone | null }))
const logoutCurrentSession = vi.hoisted(() => vi.fn(async () => undefined))
vi.mock('./erase-from-device', () => ({ eraseFromDevice: async () => undefined }))
vi.mock('@/platform/bridge', async () => {
  const fake = await import('@/platform/fake-phone')
  phone.current = new fake.FakePhone()
  return phone.current.bridge
})
// The page reads the real meUser, so a test sets its user through the record; a refresh changes
// nothing.
vi.mock('@/core/root/session-lifecycle', async () => {
  const { meUser } = await import('@/platform/me-record')
  return { useMe: () => ({ user: meUser }), refreshMe: async () => meUser.value, logoutCurrentSession }
})

/**
 * Method and path as one string, with the parsed body, in the order of sending.
 */
const requests: [route: string, body: unknown][] = []
const answers: Record<string, object> = {}
/** Paths whose next answer is lost. */
const lost = new Set<string>()

enableAutoUnmount(afterEach)
beforeEach(() => {
  requests.length = 0
  setAuthSession({ accessToken: 'token', userId: 'u1' })
  vi.stubGlobal('fetch', async (url: string, { method, body }: RequestInit) => {
    const path = new URL(url).pathname
    // A call without a body would throw here, as "undefined" isn't JSON; even the DELETE is
    // expected to send {}.
    requests.push([`${method} ${path}`, JSON.parse(String(body))])
    // Set.delete is true only when the path was in the set, so a lost path fails once with 502 and
    // its repetition gets the normal answer. A path without a prepared answer gets {}.
    return lost.delete(path) ? Response.json({}, { status: 502 }) : Response.json(answers[path] ?? {})
  })
})
afterEach(() => {
  clearMeUser()
  vi.unstubAllGlobals()
  for (const path of Object.keys(answers)) delete answers[path]
})

/**
 * Searches the whole document, dialogs included, and takes the first element whose trimmed text
 * starts with the given one.
 */
const button = (text: string) =>
  [...document.querySelectorAll<HTMLElement>('button, [role=button]')].find((each) =>
    each.textContent?.trim().startsWith(text),
  )
async function tap(text: string): Promise<void> {
  const target = button(text)
  if (!target) throw new Error(`no button "${text}"`)
  target.click()
  await flushPromises()
}
/**
 * Fills the dialog's inputs in their order. Setting the value alone goes unnoticed by Vue, so the
 * input event that v-model listens for is fired as well.
 */
async function type(...texts: string[]): Promise<void> {
  const fields = document.querySelectorAll<HTMLInputElement>('[role=dialog] input')
  texts.forEach((text, index) => {
    fields[index]!.value = text
    fields[index]!.dispatchEvent(new Event('input'))
  })
  await flushPromises()
}
const card = () => document.querySelector('[role=dialog]')?.textContent ?? ''

async function openPage(user: Partial<MeUser>, platform: 'android' | 'web' = 'android'): Promise<void> {
  phone.current?.become(platform, { SystemBars: { setStyle: () => undefined } })
  applyMeFromLoginResponse({ user: { id: 'u1', ...user } }, 'u1')
  // A provided key reaches only descendants, hence this frame around the page.
  const Frame = {
    components: { AccountManagementPage },
    setup: () => provideRouteFrameKey('here'),
    template: '<AccountManagementPage />',
  }
  // The helpers search the document, so the page has to be attached to it.
  mount(Frame, { attachTo: document.body })
  await flushPromises()
}

it('binds a number by the code that was sent to it', async () => {
  answers['/v1/me/phone/start-code'] = { devCode: '123456' }
  answers['/v1/me/phone/verify-code'] = { verificationToken: 'proof' }
  await openPage({})
  await tap('绑定手机号')
  // The first has 10 digits instead of 11, the second has 11 but starts with 12; neither may cause
  // a request.
  for (const wrong of ['1380013800', '12800138000']) {
    await type(wrong)
    await tap('发送验证码')
    expect(card()).toContain('请输入正确的手机号')
  }
  expect(requests).toEqual([])
  await type('13800138000')
  await tap('发送验证码')
  expect(card()).toContain('测试验证码：123456')
  await type('13800138000', '12345')
  await tap('完成')
  expect(card()).toContain('请输入 6 位验证码')
  await type('13800138000', '123456')
  // The first attempt to bind gets a 502 and the second goes through. The code was traded for the
  // proof by then, so verify-code is expected just once.
  lost.add('/v1/me/phone')
  await tap('完成')
  await tap('完成')
  const asked = { purpose: 'bind_phone', phone: '13800138000' }
  // Any string will do as the id, but the last expected entry is the recorded third request
  // itself, so the repetition must carry the same id.
  const once = { clientEventId: expect.any(String) as string }
  expect(requests).toEqual([
    ['POST /v1/me/phone/start-code', asked],
    ['POST /v1/me/phone/verify-code', { ...asked, code: '123456' }],
    ['POST /v1/me/phone', { purpose: 'bind_phone', verificationToken: 'proof', ...once }],
    requests[2],
  ])
  // No text means that there is no dialog left.
  expect(card()).toBe('')
})

it('a browser binds no number', async () => {
  await openPage({}, 'web')
  // The search goes by the start of the text, so the label with 建议 in front needs a search of its
  // own.
  expect(button('绑定手机号') ?? button('建议绑定手机号')).toBeUndefined()
  expect(button('绑定邮箱')).toBeDefined()
})

it('sends an address in small letters and says where the mail went', async () => {
  answers['/v1/me/email'] = { pendingEmail: 'anna@example.com' }
  await openPage({})
  await tap('绑定邮箱')
  await type(' Anna@Example.com ')
  await tap('发送验证邮件')
  expect(requests).toEqual([['POST /v1/me/email', { newEmail: 'anna@example.com' }]])
  expect(card()).toContain('验证邮件已发送至「anna@example.com」')
})

it('asks for the current password only where there is one', async () => {
  await openPage({})
  await tap('设置密码')
  // Without hasPassword on the user the dialog starts with the new password, so the two texts are
  // the new one and its repetition.
  await type('warm pap', 'warm papi')
  await tap('确认设置')
  expect(card()).toContain('两次输入的新密码不一致')
  await type('warm pap', 'warm pap')
  await tap('确认设置')
  expect(requests).toEqual([['POST /v1/me/password', { newPassword: 'warm pap' }]])
  expect(card()).toContain('密码已设置')
})

it('deletes the account after the phrase, and everything that the phone holds of it', async () => {
  await openPage({})
  await tap('注销账号')
  const confirm = () => button('确认注销') as HTMLButtonElement
  await type('确认注')
  expect(confirm().disabled).toBe(true)
  // Blanks around the phrase don't matter. Were the button still disabled, the tap would do
  // nothing and no request would follow.
  await type(' 确认注销 ')
  await tap('确认注销')
  expect(requests).toEqual([['DELETE /v1/me', {}]])
  expect(logoutCurrentSession).toHaveBeenCalledOnce()
})

it('takes the phrase as the reader sees it', async () => {
  const toTraditional = (text: string) => text.replace('确认注销', '確認註銷')
  // A converter that knows just this phrase is enough to show that the typed text is compared with
  // the converted one.
  await ensureTextConverters(async () => ({ tw: toTraditional, hk: toTraditional }))
  await openPage({ uiPrefs: { interfaceLanguage: 'hant' } })
  await tap('注销账号')
  await type('確認註銷')
  expect((button('確認註銷') as HTMLButtonElement).disabled).toBe(false)
})

it('tells which address counts and which still waits', () => {
  const user = { email: 'a@x.cn', emailVerified: false, pendingEmail: 'b@x.cn' } as MeUser
  expect(emailLine(user)).toBe('a@x.cn（待激活）；待确认 b@x.cn')
  expect(emailLine({ ...user, emailVerified: true, pendingEmail: null })).toBe('a@x.cn')
  expect(emailLine(null)).toBe('未绑定')
})
