/*
 * Checks when listeners hear of a change in visibility, with reports made by hand, by the document
 * and by the phone's app state. The module under test keeps its state in module variables, so
 * `install` loads a new copy for each case.
 */
import { beforeEach, expect, test, vi } from 'vitest'

const phone = await vi.hoisted(async () => new (await import('@/platform/fake-phone')).FakePhone())
vi.mock('@/platform/bridge', () => phone.bridge)

const hide = (hidden: boolean) => {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

async function install() {
  vi.resetModules()
  const visibility = await import('./page-visibility')
  const heard: boolean[] = []
  visibility.onPageVisibilityChange((visible) => heard.push(visible))
  visibility.installAppActiveTracking()
  // The second call meets the `installed` flag and returns.
  visibility.installAppActiveTracking()
  return { ...visibility, heard, visibleAtOnce: visibility.isPageVisible() }
}

beforeEach(() => phone.become('web'))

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
  const { heard, visibleAtOnce } = await install()
  expect(visibleAtOnce).toBe(true)
  // Installing has already recorded the page as visible, without telling the listeners. So the
  // first `hide(true)` is a change, the second is none, and `heard` starts with false.
  hide(true)
  hide(true)
  hide(false)
  expect(heard).toEqual([false, true])
})

test('in the phone its app state tells, and the document when the phone can’t', async () => {
  phone.become('ios', { App: { getState: async () => ({ isActive: true }) } })
  const native = await install()
  // Until the phone has answered, the app counts as not in front.
  expect(native.visibleAtOnce).toBe(false)
  await vi.waitFor(() => expect(native.heard).toEqual([true]))
  phone.emit('App', 'appStateChange', { isActive: false })
  expect(native.isPageVisible()).toBe(false)

  // Without an `App` plugin to ask, following the app state fails and the document's own value is
  // reported instead.
  phone.become('ios')
  const fallen = await install()
  expect(fallen.visibleAtOnce).toBe(false)
  await vi.waitFor(() => expect(fallen.isPageVisible()).toBe(true))
})
