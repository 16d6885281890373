/*
 * Checks the shell's error boundary and its incoming-call banner when things fail or arrive late.
 * The boundary puts an error code and a retry button in place of a page that cannot render, but
 * leaves it standing when a click handler rejects. The banner looks up the caller's picture
 * asynchronously, so an answer may come after the call has changed.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { clearRingingCall, setRingingCall } from '@/voice/data/incoming-ring'
import IncomingVoiceCallBanner from './IncomingVoiceCallBanner.vue'
import ShellSurfaceBoundary from './ShellSurfaceBoundary.vue'

const getCharacter = vi.hoisted(() => vi.fn())
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => ({ getCharacter }) }))

enableAutoUnmount(afterEach)
// The ringing call is module state and outlives the unmounted banner, so it would ring on in the
// next test.
afterEach(() => clearRingingCall())

test.each([
  ['Failed to fetch dynamically imported module: /x.js', '1006'],
  ['boom', '1005'],
])('a page that dies of "%s" leaves code %s and a way back', async (message, code) => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(navigator, 'sendBeacon').mockReturnValue(true)
  // Read afresh at each render, so the page recovers once the button makes the boundary render its
  // slot again.
  let fails = true
  const Page = () => {
    if (fails) throw new Error(message)
    return h('main', '在')
  }
  const surface = mount(ShellSurfaceBoundary, { slots: { default: () => h(Page) } })
  await flushPromises()
  expect(surface.text()).toContain(`错误码：${code}`)
  fails = false
  await surface.get('button').trigger('click')
  expect(surface.text()).toBe('在')
})

test('a button that fails takes no page away', async () => {
  const errorHandler = vi.fn()
  // Vue hands a promise rejected by a listener to the same error hooks as a render error, so the
  // boundary has to tell them apart and let this one through to errorHandler.
  const Page = defineComponent(
    () => () => h('button', { onClick: () => Promise.reject(new Error('no')) }, '在'),
  )
  const surface = mount(ShellSurfaceBoundary, {
    slots: { default: () => h(Page) },
    global: { config: { errorHandler } },
  })
  await surface.get('button').trigger('click')
  await flushPromises()
  expect(surface.text()).toBe('在')
  expect(errorHandler).toHaveBeenCalledOnce()
})

test('a caller without a picture gets their own, not that of who rang before', async () => {
  const ring = (peerCharacterId: string, more = {}) =>
    setRingingCall({ conversationLocalId: 'c', voiceCallId: peerCharacterId, peerCharacterId, ...more })
  const answers = { a: ref<(value: object) => void>(), b: ref<(value: object) => void>() }
  // Keeps the resolver by character id, so the test can answer b first and a, whose call is over,
  // last.
  getCharacter.mockImplementation((id: 'a' | 'b') => new Promise((resolve) => (answers[id].value = resolve)))
  const banner = mount(IncomingVoiceCallBanner)
  ring('a')
  await flushPromises()
  expect(banner.text()).toContain('?对方')
  clearRingingCall('a')
  ring('b', { peerDisplayName: '林夏' })
  await flushPromises()
  answers.b.value!({ avatarUrl: '/b.png' })
  answers.a.value!({ avatarUrl: '/a.png' })
  await flushPromises()
  expect(banner.get('img').attributes('src')).toBe('/b.png')
  await banner.get('[aria-label=拒绝]').trigger('click')
  expect(banner.find('[role=dialog]').exists()).toBe(false)
})
