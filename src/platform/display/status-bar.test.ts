/*
 * Drives the status bar module against a fake Android phone and checks both the styles sent to the
 * plugins and the attributes and inset left on the root element. The module remembers the phone's
 * policy and a forced zero inset, so each test clears the root and imports the module anew, after
 * the phone has been set up.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const phone = await vi.hoisted(async () => new (await import('../fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)

const root = document.documentElement
const ask = async <T>(answer: T): Promise<T> => answer
const styleStatusBar = vi.fn(ask)
const styleAllBars = vi.fn(ask)
const bar = { visible: true, overlays: true, height: 31.6 }

/**
 * Without a policy the plugin is present but its method rejects, which the module takes as nothing
 * following the page. An empty object, by contrast, is a proper answer with every flag false.
 */
function becomeAndroid(policy?: object, info: object = bar): void {
  phone.become('android', {
    StatusBar: { setStyle: styleStatusBar, getInfo: () => ask(info) },
    SystemBars: { setStyle: styleAllBars },
    NativeDisplayMode: policy ? { navigationBarFollowsPage: () => ask(policy) } : {},
  })
}

beforeEach(() => {
  vi.resetModules()
  // This removes the `style` attribute too, and with it the `--cw-safe-top` of the test before.
  for (const name of root.getAttributeNames()) root.removeAttribute(name)
  styleStatusBar.mockClear()
  styleAllBars.mockClear()
})

it('writes light text on a dark page, in all bars when the phone lets them follow', async () => {
  becomeAndroid({ followsPage: true })
  const { applyStatusBarRuntimeToDocument } = await import('./status-bar')
  root.setAttribute('data-color-scheme', 'dark')
  await applyStatusBarRuntimeToDocument()
  // DARK names the ground, so it goes with light text.
  expect(styleStatusBar).toHaveBeenCalledWith({ style: 'DARK' })
  expect(styleAllBars).toHaveBeenCalledWith({ style: 'DARK' })
  expect(root.getAttribute('data-cw-status-bar-style')).toBe('light-content')
})

it('styles the status bar alone when the phone has no policy', async () => {
  becomeAndroid()
  const { applyStatusBarRuntimeToDocument } = await import('./status-bar')
  await applyStatusBarRuntimeToDocument()
  expect(styleAllBars).toHaveBeenCalledWith({ style: 'LIGHT', bar: 'StatusBar' })
})

it('keeps the page clear of the bar until an old web view turns out to begin below it', async () => {
  becomeAndroid({})
  const { applyAndroidSafeAreaInsetsToDocument } = await import('./status-bar')
  // Any legacy flag will do. Without one the module wouldn't listen for `webViewTopClear`, and the
  // event couldn't force the inset to zero.
  root.setAttribute('data-cw-no-dvh', 'true')
  expect(await applyAndroidSafeAreaInsetsToDocument()).toBe(true)
  // The phone's 31.6 arrives as whole pixels, 32.
  expect(root.style.getPropertyValue('--cw-safe-top')).toBe('32px')
  phone.emit('NativeDisplayMode', 'webViewTopClear')
  expect(root.style.getPropertyValue('--cw-safe-top')).toBe('0px')
  // The height is learnt again, hence true, but the forced zero isn't overwritten.
  expect(await applyAndroidSafeAreaInsetsToDocument()).toBe(true)
  expect(root.getAttribute('data-cw-safe-top-source')).toBe('native-webview-top')
})

it('leaves the inset alone when the phone does not tell the height of its bar', async () => {
  becomeAndroid({}, { visible: true, overlays: true })
  const { applyAndroidSafeAreaInsetsToDocument } = await import('./status-bar')
  expect(await applyAndroidSafeAreaInsetsToDocument()).toBe(false)
  expect(root.style.getPropertyValue('--cw-safe-top')).toBe('')
})
