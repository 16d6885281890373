/*
 * Drives the shared keyboard record through a mocked bridge whose listeners are kept in
 * `phone.handlers`, so that a test can send plugin events and count who still listens. The record
 * lives in its module and outlasts a test, so each test closes its screens and lets the pending
 * promises settle. The check after each test fails if a listener is left.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import type { KeyboardState } from './keyboard-state'
import { useInputKeyboardInset } from './use-input-keyboard-inset'
import { useNativeKeyboardState } from './use-native-keyboard-state'

type Handler = (info: { keyboardHeight?: number }) => void

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory needs this object.
 */
const phone = vi.hoisted(() => ({
  platform: 'ios',
  broken: false,
  handlers: new Map<string, Set<unknown>>(),
}))

vi.mock('@/platform/bridge', () => ({
  detectPlatformRuntime: () => ({ nativeShell: true, platform: phone.platform }),
  getPlugin: () => ({
    // A refused option must not stop the installation; the tests that count four listeners would
    // fail if it did.
    setScroll: () => Promise.reject(new Error('unimplemented')),
    setAccessoryBarVisible: () => Promise.resolve(),
  }),
  addPluginListener: async (_plugin: string, event: string, handler: unknown) => {
    // One of the four events fails while the others succeed, which leaves three listeners to be
    // taken back.
    if (phone.broken && event === 'keyboardDidHide') throw new Error('no such event')
    const handlers = phone.handlers.get(event) ?? new Set()
    phone.handlers.set(event, handlers.add(handler))
    return () => handlers.delete(handler)
  },
}))

const send = (event: string, keyboardHeight?: number): void =>
  phone.handlers.get(event)?.forEach((handler) => (handler as Handler)({ keyboardHeight }))
/**
 * Counts handlers over all events; one complete installation makes 4.
 */
const listening = (): number => [...phone.handlers.values()].reduce((sum, { size }) => sum + size, 0)
/**
 * Runs the waiting promise callbacks without moving the clock, so the 320 ms close timer is not
 * touched.
 */
const settled = (): Promise<void> => vi.advanceTimersByTimeAsync(0).then(() => undefined)
const published = (): string => document.documentElement.style.getPropertyValue('--cw-native-keyboard-inset')

/**
 * Calls the composable inside a component's setup, so that unmounting releases the record as a
 * real screen would.
 */
function openScreen(): { keyboard: KeyboardState; close: () => void } {
  let keyboard!: KeyboardState
  const page = mount(defineComponent(() => ((keyboard = useNativeKeyboardState()), () => null)))
  return { keyboard, close: () => page.unmount() }
}

beforeEach(() => {
  vi.useFakeTimers()
  // Taken off the keyboard's height: 336 - 34 = 302.
  document.documentElement.style.setProperty('--cw-safe-bottom', '34px')
})
afterEach(() => {
  // Checked before the platform is reset, so a screen left open shows up in the test that opened
  // it.
  expect(listening()).toBe(0)
  vi.useRealTimers()
  Object.assign(phone, { platform: 'ios', broken: false })
})

test('screens share one record, which ends with the last of them', async () => {
  const first = openScreen()
  const second = openScreen()
  await settled()
  expect(listening()).toBe(4)
  send('keyboardWillShow', 336)
  expect([first.keyboard.phase.value, second.keyboard.inset.value, published()]).toEqual([
    'opening',
    302,
    '302px',
  ])
  // One screen is still left, so the record goes on and the next event reaches it.
  first.close()
  send('keyboardDidShow', 336)
  expect(second.keyboard.phase.value).toBe('open')
  second.close()
  await settled()
  expect([second.keyboard.phase.value, second.keyboard.visible.value, published()]).toEqual([
    'idle',
    false,
    '0px',
  ])
})

test('the keyboard is gone 320 ms after the last word of it', async () => {
  const { keyboard, close } = openScreen()
  await settled()
  send('keyboardDidShow', 336)
  send('keyboardWillHide')
  expect(keyboard.inset.value).toBe(0)
  vi.advanceTimersByTime(200)
  // The second event restarts the countdown: it comes at 200 ms, so rest is reached at 200 + 320 =
  // 520, and at 519 the phase is still `closing`.
  send('keyboardDidHide')
  vi.advanceTimersByTime(319)
  expect(keyboard.phase.value).toBe('closing')
  vi.advanceTimersByTime(1)
  expect(keyboard.phase.value).toBe('idle')
  close()
  await settled()
})

test('on Android the window shrinks, so nothing is to be kept free', async () => {
  phone.platform = 'android'
  const { keyboard, close } = openScreen()
  await settled()
  send('keyboardWillShow', 336)
  // The phase and `visible` still follow the keyboard; just the inset stays 0.
  expect([keyboard.phase.value, keyboard.inset.value, keyboard.visible.value]).toEqual(['opening', 0, true])
  close()
  await settled()
})

test('a keyboard that the back button closed comes to rest, though its field keeps the focus', async () => {
  phone.platform = 'android'
  const viewport = new EventTarget()
  vi.stubGlobal('visualViewport', viewport)
  let keyboard!: KeyboardState
  const Page = defineComponent(() => {
    const inputRef = ref<HTMLElement | null>(null)
    keyboard = useInputKeyboardInset({ inputRef })
    return () => h('input', { ref: inputRef })
  })
  const page = mount(Page, { attachTo: document.body })
  await settled()
  page.element.focus()
  send('keyboardDidShow', 336)
  await settled()
  expect(keyboard.phase.value).toBe('open')
  send('keyboardWillHide')
  await settled()
  // Causes a fresh sync while the keyboard is closing and the field has focus. That sync must not
  // turn the phase back to `opening`; the 330 ms cover both the delayed syncs and the 320 ms
  // close.
  viewport.dispatchEvent(new Event('resize'))
  await vi.advanceTimersByTimeAsync(330)
  expect(keyboard.phase.value).toBe('idle')
  page.unmount()
  vi.unstubAllGlobals()
  await settled()
})

test('a screen that leaves at once leaves no listener behind', async () => {
  // Unmounts before the listeners are in place. The ended installation must still remove its own
  // once they arrive, or the count below would be 8.
  openScreen().close()
  const next = openScreen()
  await settled()
  expect(listening()).toBe(4)
  next.close()
  await settled()
})

test('a failed installation is told and tried again by the next screen', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined)
  phone.broken = true
  const first = openScreen()
  await settled()
  expect(warn).toHaveBeenCalledOnce()
  // The three listeners that did succeed have been removed again.
  expect(listening()).toBe(0)
  phone.broken = false
  // The first screen is still open, so the retry depends on the failed installation having cleared
  // its `uninstall`, not on the count of screens.
  const second = openScreen()
  await settled()
  expect(listening()).toBe(4)
  first.close()
  second.close()
  await settled()
})
