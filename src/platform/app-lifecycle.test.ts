/*
 * Checks that reports from the document, the window and the phone merge into one alternating
 * signal. `follow` starts the code on a fake iOS phone and collects the reasons, while `hide` and
 * `tell` play the document and the phone.
 */
import { expect, test, vi } from 'vitest'
import { followAppLifecycle, type AppLifecycleOptions } from './app-lifecycle'

const phone = await vi.hoisted(async () => new (await import('./fake-phone')).FakePhone())
vi.mock('./bridge', () => phone.bridge)

async function follow(options: AppLifecycleOptions = {}) {
  phone.become('ios')
  const heard: string[] = []
  const note = (reason: string) => void heard.push(reason)
  const stop = followAppLifecycle({ onResume: note, onPause: note, ...options })
  // Gives the phone listener's registration a turn to finish before the test sends events.
  await Promise.resolve()
  return { heard, stop, tell: (isActive: boolean) => phone.emit('App', 'appStateChange', { isActive }) }
}

function hide(hidden: boolean) {
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
  document.dispatchEvent(new Event('visibilitychange'))
}

test('many reporters give one signal, and the phone’s word comes before the document’s', async () => {
  const { heard, stop, tell } = await follow()
  hide(true)
  tell(false)
  // Ignored, as the document is still hidden; the phone's word on the next line counts despite
  // that.
  window.dispatchEvent(new Event('online'))
  tell(true)
  hide(false)
  window.dispatchEvent(new Event('offline'))
  window.dispatchEvent(new Event('online'))
  stop()
  hide(true)
  // No listener is left to reach after `stop`.
  expect(tell(false)).toBe(0)
  expect(heard).toEqual(['hidden', 'native-active', 'offline', 'online'])
})

test('a component may ignore the network', async () => {
  const { heard, stop } = await follow({ trackConnectivity: false })
  window.dispatchEvent(new Event('offline'))
  stop()
  expect(heard).toEqual([])
})
