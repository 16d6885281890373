/*
 * Checks the order in which a press of the back button is offered around, and that one listener at
 * most stays installed. `press` sends the phone's event, and `pages` holds the answers that the
 * installed callbacks give.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import {
  installAndroidBackHandler,
  isAndroidBackHandlerInstalled,
  registerOverlayBackHandler,
  uninstallAndroidBackHandler,
} from './back-button'

const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

const minimizeApp = vi.fn(async () => undefined)
const pages = { inner: false, canGoBack: false, goBack: vi.fn() }
const install = () =>
  installAndroidBackHandler(
    () => pages.inner,
    () => pages.canGoBack,
    pages.goBack,
  )
const press = () => phone.emit('App', 'backButton')

beforeEach(() => {
  // The module keeps its listener between tests, so it has to be removed before the phone is set
  // up anew.
  uninstallAndroidBackHandler()
  phone.become('android', { App: { minimizeApp } })
  minimizeApp.mockClear()
  pages.goBack.mockClear()
})

test('a press closes the newest overlay, else steps inside the page, else back, else out of the app', async () => {
  install()
  await Promise.resolve()
  const closed: string[] = []
  // `push` returns the new length, so the handler answers true and the press stops there.
  const overlay = (name: string) => registerOverlayBackHandler(() => closed.push(name) > 0)
  const removeOlder = overlay('older')
  const removeNewer = overlay('newer')
  press()
  removeNewer()
  // A second removal must do nothing; it must not take the older overlay's handler away.
  removeNewer()
  press()
  removeOlder()
  expect(closed).toEqual(['newer', 'older'])

  // Both could take the press, but the step inside the page comes first, so `goBack` isn't called.
  Object.assign(pages, { inner: true, canGoBack: true })
  press()
  expect(pages.goBack).not.toHaveBeenCalled()
  pages.inner = false
  press()
  expect(pages.goBack).toHaveBeenCalledTimes(1)
  pages.canGoBack = false
  press()
  expect(minimizeApp).toHaveBeenCalledTimes(1)
})

test('however often it is installed before the phone answers, one listener stays', async () => {
  install()
  uninstallAndroidBackHandler()
  install()
  // A timer runs after the pending promise callbacks, so both registrations are settled by then
  // and the outdated one is removed.
  await new Promise((resolve) => setTimeout(resolve))
  expect(press()).toBe(1)
  expect(isAndroidBackHandlerInstalled()).toBe(true)
  uninstallAndroidBackHandler()
  expect(press()).toBe(0)
})
