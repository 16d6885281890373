/*
 * Drives useLiteStartup through a small host component and reads the outcome from its text: the
 * handover of a signed-in user, the handover after a log-in, and the line for each failure. The
 * platform modules are mocked so that the surface is presented at once, and fake timers step
 * through the wait. The mocks share the phone object, which is reset before each test.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { useLiteStartup, type LiteStartupModules } from './use-lite-startup'

/**
 * Vitest moves vi.mock above the imports, so what the factories use has to be hoisted too; a plain
 * const wouldn't be initialised yet.
 */
const phone = vi.hoisted(() => ({ signedIn: false, milestones: [] as string[] }))
vi.mock('@/platform/auth-session', () => ({ hasAuthSession: () => phone.signedIn }))
vi.mock('@/platform/startup-recovery', () => ({
  notifyStartupMilestone: (name: string) => phone.milestones.push(name),
}))
vi.mock('@/platform/startup/surface-probe', () => ({
  isPresentableSurface: () => true,
  // Calls back before it returns, that is, during the mount. The wait before the handover
  // therefore starts at time 0 of the fake clock.
  watchForPresentableSurface: (_: unknown, presented: () => void) => (presented(), { cancel: () => {} }),
}))
vi.mock('./prepare-styles', () => ({ prepareStyles: async () => {} }))

const Login = defineComponent({
  emits: ['logged-in'],
  setup:
    (_, { emit }) =>
    () =>
      h('button', { onClick: () => emit('logged-in') }, 'login'),
})
const AppRoot = defineComponent(() => () => h('p', 'app'))

/**
 * A test replaces single loaders. The buildApp spy counts calls only as long as the default app
 * loader is in use.
 */
function start(modules: Partial<LiteStartupModules> = {}) {
  const buildApp = vi.fn(async () => {})
  const root = defineComponent(() => {
    const { fullApp, loginPage, recovering, errorText, handOff } = useLiteStartup(
      {
        login: async () => ({ default: Login }),
        app: async () => ({ AppRoot, buildApp, followOutsideRequests: () => {} }),
        ...modules,
      },
      () => null,
    )
    return () => {
      // The full app goes first, then the recovery text, then the log-in page, so the text tells
      // which state the flow is in.
      if (fullApp.value) return h(fullApp.value)
      if (recovering.value) return h('p', errorText.value || 'recovering')
      return loginPage.value && h(loginPage.value, { onLoggedIn: handOff })
    }
  })
  return { view: mount(root), buildApp }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  // Fills the same object instead of making a new one, because the mocks hold on to it.
  Object.assign(phone, { signedIn: false, milestones: [] })
})
afterEach(() => void vi.useRealTimers())

it('hands a signed-in user over without showing the log-in page', async () => {
  phone.signedIn = true
  const { view } = start()
  // One millisecond short of the 300 ms wait nothing has moved yet. The next one fires the timer,
  // and the async advance also lets the loaders' promises settle.
  await vi.advanceTimersByTimeAsync(299)
  expect(view.text()).toBe('recovering')
  await vi.advanceTimersByTimeAsync(1)
  expect(view.text()).toBe('app')
  expect(phone.milestones).toEqual(['lite_surface_presented'])
})

it('hands over once after the log-in, however often it reports', async () => {
  const { view, buildApp } = start()
  await vi.advanceTimersByTimeAsync(0)
  const login = view.getComponent(Login)
  login.vm.$emit('logged-in')
  // Comes while the first handover still waits for its styles, so the flag that handOff sets
  // before its first await has to stop it.
  login.vm.$emit('logged-in')
  await vi.advanceTimersByTimeAsync(0)
  expect(view.text()).toBe('app')
  expect(buildApp).toHaveBeenCalledOnce()
})

/**
 * Loads well but throws in setup, so the error reaches onErrorCaptured and not the catch around a
 * loader.
 */
const Broken = defineComponent({
  setup() {
    throw new Error('broken')
  },
  render: () => null,
})

// The first two rows fail while loading, the last two while rendering, once signed out and once
// signed in.
it.each<[string, boolean, Partial<LiteStartupModules>]>([
  ['登录页面加载失败，请重新进入', false, { login: () => Promise.reject(new Error('offline')) }],
  ['完整页面恢复失败，请重试', true, { app: () => Promise.reject(new Error('offline')) }],
  ['页面恢复失败，请重新进入', false, { login: async () => ({ default: Broken }) }],
  [
    '页面恢复失败，请重新进入',
    true,
    { app: async () => ({ AppRoot: Broken, buildApp: async () => {}, followOutsideRequests: () => {} }) },
  ],
])('says "%s" (signed in: %s)', async (text, signedIn, modules) => {
  phone.signedIn = signedIn
  const { view } = start(modules)
  // 300 ms serves both paths: the log-in page loads without a wait, the handover starts exactly
  // then.
  await vi.advanceTimersByTimeAsync(300)
  expect(view.text()).toBe(text)
})
