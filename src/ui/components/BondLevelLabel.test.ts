/*
 * Checks which number BondLevelLabel shows right after its level changes and a moment later, and
 * what it shows without a proper level. Fake timers make the counting steps exact.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import BondLevelLabel from './BondLevelLabel.vue'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

it('counts a small rise up and shows everything else at once', async () => {
  const label = mount(BondLevelLabel, { props: { level: 5 }, global: { stubs: { transition: true } } })
  const shown = () => label.find('.bond-level-label__number').text()
  // Gives the number directly after the change and the one 220 ms later; two equal values mean no
  // counting was seen.
  const shownAfter = async (level: number) => {
    await label.setProps({ level })
    const first = shown()
    await vi.advanceTimersByTimeAsync(220)
    return [first, shown()]
  }
  expect(shown()).toBe('5')
  // From 5 to 7 the label passes through 6, while the rise of five to 12 and the fall to 9 show at
  // once.
  expect(await shownAfter(7)).toEqual(['6', '7'])
  expect(await shownAfter(12)).toEqual(['12', '12'])
  expect(await shownAfter(9)).toEqual(['9', '9'])
  expect(await shownAfter(10)).toEqual(['10', '10'])
  expect(await shownAfter(59)).toEqual(['59', '59'])
  expect(await shownAfter(60)).toEqual(['60', '60'])
  expect(label.classes()).toContain('bond-level-label--cap')
  expect(await shownAfter(100)).toEqual(['100', '100'])
  // The sizer has one zero for each digit of 100.
  expect(label.find('.bond-level-label__sizer').text()).toBe('Lv.000')
})

it('is not there without a level, or only keeps its place', async () => {
  // A level of 2.5 counts as none.
  const label = mount(BondLevelLabel, { props: { level: 2.5 } })
  expect(label.find('.bond-level-label').exists()).toBe(false)
  // With reserve the label keeps its room but is hidden from screen readers.
  await label.setProps({ reserve: true })
  expect(label.attributes('aria-hidden')).toBe('true')
  expect(label.text()).toContain('Lv.00')
  await label.setProps({ level: 8 })
  expect(label.find('.bond-level-label__number').text()).toBe('8')
})
