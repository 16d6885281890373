import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { installAndroidBackHandler, uninstallAndroidBackHandler } from '@/platform/back-button'
import { LocalStorageAdapter } from '@/platform/storage'
import PrivacyGate from './PrivacyGate.vue'

type Press = () => void
const phone = vi.hoisted(() => ({ presses: new Set<() => void>(), exits: 0, ready: Promise.resolve() }))
vi.mock('@/platform/bridge', async (original) => ({
  ...(await original<typeof import('@/platform/bridge')>()),
  detectPlatformRuntime: () => ({ nativeShell: true, platform: 'android' }),
  getPlugin: () => ({ exitApp: async () => void phone.exits++, minimizeApp: async () => undefined }),
  addPluginListener: async (_plugin: string, _event: string, press: Press) => {
    await phone.ready
    phone.presses.add(press)
    return () => phone.presses.delete(press)
  },
}))

beforeEach(() => {
  localStorage.clear()
  phone.presses.clear()
  phone.exits = 0
  uninstallAndroidBackHandler()
})

const pressBack = () => phone.presses.forEach((press) => press())
async function openGate(closeLegalDocumentIfOpen = () => false) {
  const gate = mount(PrivacyGate, { global: { provide: { closeLegalDocumentIfOpen } } })
  await flushPromises()
  return gate
}

test.each(['its own listener', 'the back handling of the app'])(
  'Back leaves the app through %s',
  async (way) => {
    const never = () => false
    if (way !== 'its own listener') installAndroidBackHandler(never, never, () => undefined)
    let documentOpen = true
    const gate = await openGate(() => documentOpen)
    expect(phone.presses.size).toBe(1)
    pressBack()
    expect(phone.exits).toBe(0)
    documentOpen = false
    pressBack()
    expect(phone.exits).toBe(1)

    await gate
      .findAll('button')
      .find((button) => button.text() === '同意')!
      .trigger('click')
    expect(gate.find('[role=dialog]').exists()).toBe(false)
    pressBack()
    expect(phone.exits).toBe(1)
    expect((await openGate()).find('[role=dialog]').exists()).toBe(false)
  },
)

test('stays while the agreement cannot be stored, and leaves no late listener behind', async () => {
  let letReady: Press = () => undefined
  phone.ready = new Promise((resolve) => (letReady = resolve))
  const gate = await openGate()
  const store = vi.spyOn(LocalStorageAdapter.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full')
  })
  vi.spyOn(console, 'warn').mockReturnValue(undefined)
  await gate
    .findAll('button')
    .find((button) => button.text() === '同意')!
    .trigger('click')
  expect(gate.find('[role=dialog]').exists()).toBe(true)
  store.mockRestore()
  gate.unmount()
  letReady()
  await flushPromises()
  expect(phone.presses.size).toBe(0)
})
