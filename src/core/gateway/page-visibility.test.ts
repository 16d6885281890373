import { beforeEach, expect, test, vi } from 'vitest'

const phone = vi.hoisted(() => ({
  nativeShell: false,
  getState: vi.fn(),
  report: (_: { isActive: boolean }): void => undefined,
}))

vi.mock('@/platform/bridge', () => ({
  detectPlatformRuntime: () => ({ nativeShell: phone.nativeShell, platform: 'web' }),
  getPlugin: () => phone,
  addPluginListener: async (_: string, _event: string, handle: typeof phone.report) => {
    phone.report = handle
    return () => undefined
  },
}))

const hide = (hidden: boolean) => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

async function install() {
  const visibility = await import('./page-visibility')
  const heard: boolean[] = []
  visibility.onPageVisibilityChange((visible) => heard.push(visible))
  visibility.installAppActiveTracking()
  visibility.installAppActiveTracking()
  return { ...visibility, heard, visibleAtOnce: visibility.isPageVisible() }
}

beforeEach(() => {
  vi.resetModules()
  phone.nativeShell = false
})

test('the first report is news even when it changes nothing; later only a change is', async () => {
  const { setPageVisible, onPageVisibilityChange } = await import('./page-visibility')
  const heard: boolean[] = []
  onPageVisibilityChange((visible) => heard.push(visible))
  setPageVisible(true)
  setPageVisible(true)
  setPageVisible(false)
  expect(heard).toEqual([true, false])
})

test('in a browser the document tells', async () => {
  const { heard, isPageVisible } = await install()
  expect(isPageVisible()).toBe(true)
  hide(true)
  hide(true)
  hide(false)
  expect(heard).toEqual([false, true])
})

test('in the phone its app state tells, and the document when the phone can’t', async () => {
  phone.nativeShell = true
  phone.getState.mockResolvedValueOnce({ isActive: true }).mockRejectedValueOnce(new Error('missing'))
  const native = await install()
  expect(native.visibleAtOnce).toBe(false)
  await vi.waitFor(() => expect(native.heard).toEqual([true]))
  phone.report({ isActive: false })
  expect(native.isPageVisible()).toBe(false)

  vi.resetModules()
  const fallen = await install()
  await vi.waitFor(() => expect(fallen.isPageVisible()).toBe(true))
})
