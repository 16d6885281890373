/*
 * Checks the phone and name rules, the edit form's way to the contact page, and the release of a
 * text held by the crisis gate. The form runs against a stubbed fetch that acts as a small server:
 * a save flips isStored, and later reads of the user record report that flag. Navigation, session
 * and user record are the real shared modules, so beforeEach signs u1 in afresh.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { gateOutgoingText } from '@/account/data/crisis-gate'
import { setAuthSession } from '@/platform/auth-session'
import { applyMeFromLoginResponse, clearMeUser } from '@/platform/me-record'
import { provideRouteFrameKey } from '@/shell/navigation/route-frame-key'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import EmergencyContactEditPage from './EmergencyContactEditPage.vue'
import { normalizeMainlandMobile, validateEmergencyContactInput } from './emergency-contact-rules'

// The factory imports the record module itself because vi.mock is hoisted above the static
// imports. Its refreshMe does a real fetch through the stub, which is how the form sees isStored.
vi.mock('@/core/root/session-lifecycle', async () => {
  const { fetchMeForSession, meUser } = await import('@/platform/me-record')
  const refreshMe = async () => (await fetchMeForSession('', 'token', 'u1')).user
  return { useMe: () => ({ user: meUser }), refreshMe }
})

const { navigate, currentRoute } = useShellNavigation()
let isStored = false
const requests: { method?: string; body?: string }[] = []

enableAutoUnmount(afterEach)
beforeEach(() => {
  isStored = false
  requests.length = 0
  setAuthSession({ accessToken: 'token', userId: 'u1' })
  applyMeFromLoginResponse({ user: { id: 'u1' } }, 'u1')
  vi.stubGlobal('fetch', async (url: string, options: RequestInit = {}) => {
    if (!url.endsWith('/emergency-contact')) {
      return Response.json({ user: { id: 'u1', emergencyContactConfigured: isStored } })
    }
    requests.push({ method: options.method, body: String(options.body) })
    // Set before the empty answer goes back, so that the record read that follows already reports
    // the contact.
    isStored = true
    return new Response('')
  })
})
afterEach(() => {
  clearMeUser()
  vi.unstubAllGlobals()
})

/**
 * Navigates first, because the route key handed to the page is that of the entry just opened. The
 * props go both to the route and, through $attrs, to the page.
 */
function openForm(props: Record<string, unknown> = {}) {
  navigate('settings', 'EmergencyContactEdit', props)
  const { routeKey } = currentRoute.value
  const Frame = {
    components: { EmergencyContactEditPage },
    setup: () => provideRouteFrameKey(routeKey),
    template: '<EmergencyContactEditPage v-bind="$attrs" />',
  }
  return mount(Frame, { attrs: props, attachTo: document.body })
}

// The first number loses +86, the space and the hyphen. The second has eleven digits but is
// refused for its second digit, 2; the third has only ten.
it.each([
  ['+86 138-0013 8000', '13800138000'],
  ['12800138000', ''],
  ['1380013800', ''],
])('the number %s counts as "%s"', (typed, number) => expect(normalizeMainlandMobile(typed)).toBe(number))

// The name is checked before the phone: with both wrong, as in the second row, the message is
// about the name.
it.each([
  [' 林 夏 ', '13800138000', undefined],
  ['林', '1', '请输入正确的姓名'],
  ['林'.repeat(31), '13800138000', '请输入正确的姓名'],
  ['林夏', '1', '请输入正确的手机号'],
])('"%s" with %s: %s', (name, phone, message) => {
  const check = validateEmergencyContactInput({ name, phone, relationship: null })
  expect(check.ok ? undefined : check.message).toBe(message)
})

it('goes on to the first contact, also when only the record tells that it was kept', async () => {
  const page = openForm()
  await flushPromises()
  const [name, phone] = page.findAll('input')
  await name!.setValue('林夏')
  await phone!.setValue('13800138000')
  await page.find('form').trigger('submit')
  await flushPromises()
  // Exactly one entry also shows that opening the form sends nothing to this address.
  expect(requests).toEqual([
    { method: 'PUT', body: '{"name":"林夏","phone":"13800138000","relationship":null}' },
  ])
  expect(currentRoute.value.pageName).toBe('EmergencyContact')
})

it('lets the held text go out once the page is left', async () => {
  const sent = vi.fn()
  const attempt = () => gateOutgoingText('我想自杀', sent, () => true)
  attempt()
  const page = openForm({ fromCrisisGate: true })
  await flushPromises()
  page.unmount()
  // Leaving the page doesn't send the text by itself; it only lets the next attempt through.
  expect(sent).not.toHaveBeenCalled()
  attempt()
  expect(sent).toHaveBeenCalledOnce()
})
