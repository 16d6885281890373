/*
 * Installs the Android bridge and then uses it through the app's own platform module: detection, a
 * listener, and minimising with the return.
 */
import { afterAll, expect, test, vi } from 'vitest'
import { installBridge } from './bridge'

afterAll(() => {
  // The globals would otherwise outlive this test on the shared window.
  for (const name of ['Capacitor', 'androidBridge', 'localPhone']) Reflect.deleteProperty(window, name)
})

test('the page takes the simulated phone for a real one', async () => {
  installBridge('android')
  // Imported after installBridge, so the module finds the globals in place when it loads.
  const { addPluginListener, detectPlatformRuntime, getPlugin, isPluginAvailable } =
    await import('@/platform/bridge')
  expect(detectPlatformRuntime()).toEqual({ nativeShell: true, platform: 'android' })
  expect([isPluginAvailable('InputCompat'), isPluginAvailable('NoticeHaptics')]).toEqual([true, false])

  const heard = vi.fn()
  const remove = await addPluginListener('App', 'backButton', heard)
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  remove()
  // remove isn't awaited, so one turn of the event loop lets it take effect before the second key.
  await new Promise((resolve) => setTimeout(resolve))
  window.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  expect(heard).toHaveBeenCalledTimes(1)

  const app = getPlugin<{ minimizeApp(): Promise<void>; getState(): Promise<{ isActive: boolean }> }>('App')
  await app.minimizeApp()
  expect(await app.getState()).toEqual({ isActive: false })
  // The home screen's button hangs directly under html; pressing it brings the app back.
  document.querySelector<HTMLElement>('html > button')?.click()
  expect(await app.getState()).toEqual({ isActive: true })
})
