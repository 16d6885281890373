/*
 * Tests how page looks are saved and how chat bubble colours are drawn and picked. The theme
 * service and the acting identity are mocks, and `service` and `characterId` are shared by the
 * whole module, so `beforeEach` puts them back. Time is faked, so a test has to advance it by the
 * delay before a save goes out.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { ref } from 'vue'
import BubbleColorSettingsPanel from '../bubbles/BubbleColorSettingsPanel.vue'
import { drawnColors, type BubbleColorDraft } from '../bubbles/bubble-draft'
import { useSurfaceAppearance } from './use-surface-appearance'

const service = { getAppearancePreference: vi.fn(), setAppearancePreference: vi.fn() }
const characterId = ref<string | null>('a')
// Vitest lifts these mocks above the imports, so `service` and `characterId` are read inside the
// functions, when they exist.
vi.mock('@/core/root/use-theme-library', () => ({ useThemeLibrary: () => service }))
vi.mock('@/core/session/acting-identity', () => ({ useEffectiveMask: () => ({ characterId }) }))

beforeEach(() => {
  vi.useFakeTimers()
  characterId.value = 'a'
  service.getAppearancePreference.mockReset().mockResolvedValue({ values: { color: 'old' } })
  service.setAppearancePreference.mockReset().mockResolvedValue({})
})

test('a look is saved a moment after the last change, and comes back when that fails', async () => {
  let surface!: ReturnType<typeof useSurfaceAppearance>
  const page = mount({ setup: () => void (surface = useSurfaceAppearance('wechat.page')), template: '<i />' })
  await flushPromises()
  surface.change({ color: 'red' })
  surface.change({ color: 'blue' })
  // Both changes fall into one delay of 350 ms, so one save goes out, with the later colour.
  await vi.advanceTimersByTimeAsync(350)
  expect(service.setAppearancePreference.mock.calls).toEqual([
    ['wechat.page', { characterId: 'a', values: { color: 'blue' } }],
  ])
  service.setAppearancePreference.mockRejectedValueOnce(new Error('offline'))
  surface.change({ color: 'green' })
  await vi.advanceTimersByTimeAsync(350)
  expect([surface.values.value, surface.errorText.value]).toEqual([{ color: 'blue' }, '保存失败，请重试'])

  service.setAppearancePreference.mockResolvedValueOnce({ values: { color: 'usual' } })
  // An empty look asks for the default, so what the server answers is shown instead of what was
  // sent.
  await surface.changeNow({})
  expect(surface.values.value).toEqual({ color: 'usual' })

  surface.change({ color: 'white' })
  // The 350 ms haven't passed, so it is the unmount that sends the change.
  page.unmount()
  expect(service.setAppearancePreference).toHaveBeenLastCalledWith('wechat.page', {
    characterId: 'a',
    values: { color: 'white' },
  })
  vi.useRealTimers()
})

test('a look that couldn’t be read is never replaced, and the last change belongs to whom it was made for', async () => {
  let surface!: ReturnType<typeof useSurfaceAppearance>
  service.getAppearancePreference.mockRejectedValueOnce(new Error('GET /v1/themes/a failed: 502'))
  mount({ setup: () => void (surface = useSurfaceAppearance('wechat.page')), template: '<i />' })
  await flushPromises()
  surface.change({ color: 'red' })
  // The look isn't loaded, so neither call gets as far as the autosave.
  await surface.changeNow({})
  await vi.advanceTimersByTimeAsync(350)
  expect(surface.look.errorText.value).toBe('加载失败，请重试')
  expect(service.setAppearancePreference).not.toHaveBeenCalled()

  await surface.look.load()
  surface.change({ ...surface.values.value, size: '40px' })
  // The save starts while `owner` is still 'a', before the look of 'b' is read.
  characterId.value = 'b'
  await flushPromises()
  expect(service.setAppearancePreference.mock.calls).toEqual([
    ['wechat.page', { characterId: 'a', values: { color: 'old', size: '40px' } }],
  ])
  vi.useRealTimers()
})

const draft: BubbleColorDraft = {
  mineBg: '#FEE500',
  mineBgTo: '#fee500',
  mineText: '#191919',
  mineName: '',
  peerBg: '#FFFFFF',
  peerBgTo: '#FFFFFF',
  peerText: '#191919',
  peerName: '',
}

test('bubbles: the two greys of the night are one colour, unless the user chose two', () => {
  const night = { ...draft, peerBg: '#33312e', peerBgTo: '#2f2d2a', peerText: '#ffffff' }
  // The day colours of the other side are both #FFFFFF, so the night's second grey gives way to
  // the first.
  expect(drawnColors(draft, night)).toEqual({ ...night, peerBgTo: '#33312e' })
  expect(drawnColors({ ...draft, peerBgTo: '#FF6B8A' }, night)).toEqual(night)
})

test('bubbles: one colour stays one, and names are there only where a layout shows them', async () => {
  const panel = mount(BubbleColorSettingsPanel, {
    props: { draft, previewCssPrefix: 'wechat', showStyleControls: true, layout: 'classic' },
  })
  expect(panel.text()).not.toContain('我的名字')
  await panel.get('[aria-label="我的气泡 颜色"]').trigger('click')
  await panel.get('[aria-label="常用色 #FF6B8A"]').trigger('click')
  // The draft's two colours differ in case alone and count as one, so a pick moves both ends.
  expect(panel.emitted('update:color')).toEqual([
    ['mineBg', '#FF6B8A'],
    ['mineBgTo', '#FF6B8A'],
  ])
  const transparency = panel.get('[aria-label="气泡透明度"]')
  await transparency.setValue(55)
  // Without a press on the slider first, a new value is not taken and the slider goes back to 0.
  expect(panel.emitted('update:fillOpacity')).toBeUndefined()
  expect((transparency.element as HTMLInputElement).value).toBe('0')
  await transparency.trigger('pointerdown')
  await transparency.setValue(55)
  // 55 percent transparent is 45 percent filled: 1 - 0.55 = 0.45.
  expect(panel.emitted('update:fillOpacity')).toEqual([[0.45]])
  await panel.setProps({ layout: 'stacked' })
  expect(panel.text()).toContain('我的名字')
  await panel.setProps({ layout: 'sms' })
  expect(panel.find('.speaker').exists()).toBe(false)
  vi.useRealTimers()
})
