import { beforeEach, expect, it, vi } from 'vitest'

type Answer = (options?: Record<string, unknown>) => unknown

const phone = vi.hoisted(() => ({
  plugins: {} as Record<string, Record<string, Answer>>,
  events: new Map<string, () => void>(),
}))

vi.mock('@/platform/bridge', () => ({
  detectPlatformRuntime: () => ({ nativeShell: true, platform: 'android' }),
  isPluginAvailable: (plugin: string) => plugin in phone.plugins,
  addPluginListener: async (_: string, event: string, handler: () => void) =>
    phone.events.set(event, handler),
  getPlugin: (plugin: string) =>
    new Proxy(
      {},
      {
        get: (_, method: string) => async (options?: Record<string, unknown>) =>
          phone.plugins[plugin]?.[method]?.(options),
      },
    ),
}))

const root = document.documentElement
const setStyle = { statusBar: vi.fn(), systemBars: vi.fn() }

beforeEach(() => {
  vi.resetModules()
  for (const name of root.getAttributeNames()) root.removeAttribute(name)
  setStyle.statusBar.mockClear()
  setStyle.systemBars.mockClear()
  phone.events.clear()
  phone.plugins = {
    StatusBar: {
      setStyle: setStyle.statusBar,
      getInfo: () => ({ visible: true, overlays: true, height: 31.6 }),
    },
    SystemBars: { setStyle: setStyle.systemBars },
    NativeDisplayMode: { navigationBarFollowsPage: () => ({ followsPage: true }) },
  }
})

it('writes light text on a dark page, in all bars when the phone lets them follow', async () => {
  const { applyStatusBarRuntimeToDocument } = await import('./status-bar')
  root.setAttribute('data-color-scheme', 'dark')
  await applyStatusBarRuntimeToDocument()
  expect(setStyle.statusBar).toHaveBeenCalledWith({ style: 'DARK' })
  expect(setStyle.systemBars).toHaveBeenCalledWith({ style: 'DARK' })
  expect(root.getAttribute('data-cw-status-bar-style')).toBe('light-content')
})

it('styles the status bar alone when the phone has no policy', async () => {
  phone.plugins.NativeDisplayMode!.navigationBarFollowsPage = () => {
    throw new Error('unimplemented')
  }
  const { applyStatusBarRuntimeToDocument } = await import('./status-bar')
  await applyStatusBarRuntimeToDocument()
  expect(setStyle.systemBars).toHaveBeenCalledWith({ style: 'LIGHT', bar: 'StatusBar' })
})

it('keeps the page clear of the bar until an old web view turns out to begin below it', async () => {
  const { applyAndroidSafeAreaInsetsToDocument } = await import('./status-bar')
  root.setAttribute('data-cw-no-dvh', 'true')
  expect(await applyAndroidSafeAreaInsetsToDocument()).toBe(true)
  expect(root.style.getPropertyValue('--cw-safe-top')).toBe('32px')
  phone.events.get('webViewTopClear')?.()
  expect(root.style.getPropertyValue('--cw-safe-top')).toBe('0px')
  expect(await applyAndroidSafeAreaInsetsToDocument()).toBe(true)
  expect(root.getAttribute('data-cw-safe-top-source')).toBe('native-webview-top')
})

it('leaves the inset alone when the phone does not tell the height of its bar', async () => {
  phone.plugins.StatusBar!.getInfo = () => ({ visible: true, overlays: true })
  const { applyAndroidSafeAreaInsetsToDocument } = await import('./status-bar')
  expect(await applyAndroidSafeAreaInsetsToDocument()).toBe(false)
  expect(root.style.getPropertyValue('--cw-safe-top')).toBe('')
})
