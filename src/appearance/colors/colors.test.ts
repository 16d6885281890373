/*
 * Tests the colour conversions, the stored palette, and the components that show and pick colours.
 * The palette is checked through local storage itself, which is emptied before each test. The
 * composable keeps its state in the module, so the last test has to mount and unmount editors to
 * see a palette being read anew.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import AppearanceColorField from './AppearanceColorField.vue'
import AppearanceCommonColorsBar from './AppearanceCommonColorsBar.vue'
import { hexToHsv, hsvToHex, isLightHexColor } from './color-math'
import {
  COMMON_COLOR_DEFAULTS,
  loadCommonColors,
  recordCommonColor,
  removeCommonColor,
} from './common-colors'
import { useAppearanceCommonColors } from './use-appearance-common-colors'

/**
 * The storage key for user `u`, written out here, so a change that would lose saved palettes fails
 * the test.
 */
const KEY = 'cw:appearance-common-colors:u'
const stored = () => JSON.parse(localStorage.getItem(KEY) ?? 'null')
beforeEach(() => localStorage.clear())

test('keeps the last eight colours of each user', () => {
  expect(loadCommonColors('u')).toEqual(COMMON_COLOR_DEFAULTS)
  // The first load also writes the defaults.
  expect(stored()).toEqual(COMMON_COLOR_DEFAULTS)
  expect(recordCommonColor('#abcdef', 'u')).toEqual(['#ABCDEF', ...COMMON_COLOR_DEFAULTS.slice(0, 7)])
  // A colour that is already in the list moves to the front instead of appearing twice.
  expect(recordCommonColor('#191919', 'u').slice(0, 3)).toEqual(['#191919', '#ABCDEF', '#FFFFFF'])
  localStorage.setItem(KEY, '["#aaaaaa","#AAAAAA","red"]')
  // Both spellings become one colour, and `red` is dropped because it isn't in hex form.
  expect(loadCommonColors('u')).toEqual(['#AAAAAA'])
  // Taking away the last colour brings back the defaults, as the palette is never left empty.
  expect(removeCommonColor('#aaaaaa', 'u')).toEqual(COMMON_COLOR_DEFAULTS)
  localStorage.setItem(KEY, 'no list')
  expect(loadCommonColors('u')).toEqual(COMMON_COLOR_DEFAULTS)
  // Text that can't be parsed is left in place by a load; only an absent entry is filled.
  expect(localStorage.getItem(KEY)).toBe('no list')
})

test.each(['#FF0000', '#00FF80', '#8B5CF6', '#191919', '#FFFFFF'])('%s comes back from the picker', (hex) => {
  // The way through fractions must not shift a channel, which the rounding in `hsvToHex` takes
  // care of.
  expect(hsvToHex(hexToHsv(hex)!)).toBe(hex)
})

test('marks stay visible on light colours', () => {
  expect([isLightHexColor('#fee500'), isLightHexColor('#8b5cf6'), isLightHexColor('red')]).toEqual([
    true,
    false,
    false,
  ])
})

test('a long press takes a colour away and picks nothing', async () => {
  vi.useFakeTimers()
  const bar = mount(AppearanceCommonColorsBar, {
    props: { colors: ['#FFFFFF', '#191919'], activeHex: '#191919' },
  })
  const [white, black] = bar.findAll('button')
  expect(black!.attributes('aria-pressed')).toBe('true')
  const touches = [{ clientX: 0, clientY: 0 }]
  await white!.trigger('touchstart', { touches })
  // Holding for 480 ms is enough for a long press. The click that follows the touch must be
  // swallowed, but only that one: the next click picks.
  vi.advanceTimersByTime(480)
  await white!.trigger('touchend')
  await white!.trigger('click')
  expect(bar.emitted()).toMatchObject({ remove: [['#FFFFFF']] })
  expect(bar.emitted('pick')).toBeUndefined()
  await white!.trigger('click')
  expect(bar.emitted('pick')).toEqual([['#FFFFFF']])
  vi.useRealTimers()
})

test('a field shows one colour or two, and a picked colour moves only when all editors have closed', async () => {
  const field = mount(AppearanceColorField, {
    props: { label: '背景', from: '#ffffff', to: '#FFFFFF', allowGradient: true, selected: true },
  })
  const [, gradient] = field.findAll('.modes button')
  await gradient!.trigger('click')
  // The button only emits. The second chip appears once the parent passes a different `to`;
  // #ffffff and #FFFFFF count as one colour.
  expect(field.emitted('update:mode')).toEqual([[true]])
  expect(field.findAll('.chip')).toHaveLength(1)
  await field.setProps({ to: '#000000' })
  expect(field.findAll('.chip')).toHaveLength(2)

  let palette!: ReturnType<typeof useAppearanceCommonColors>
  // The composable counts editors in its mount and unmount hooks, so it has to run inside a
  // component.
  const editor = () => mount({ setup: () => void (palette = useAppearanceCommonColors()), template: '<i />' })
  const first = editor()
  expect(palette.recordAndRefresh('#123456')).toBe('#123456')
  // The colour is already stored, but the list on screen keeps its order.
  expect(palette.colors.value).not.toContain('#123456')
  palette.toggleFocus('bubble')
  expect(palette.isFocused('bubble', 'from')).toBe(true)
  first.unmount()
  editor()
  // With no editor left, the focus was cleared and the list marked as outdated, so the next editor
  // finds the new colour in front.
  expect([palette.colors.value[0], palette.focus.id]).toEqual(['#123456', null])
})
