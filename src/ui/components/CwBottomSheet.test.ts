/*
 * Exercises CwBottomSheet through real DOM events: swipes on the handle, clicks, Escape and Back,
 * then its layers and docking, and last the CwActionSheet. The tests never change modelValue after
 * mounting, so a sheet stays there after asking to close, and several requests can be counted on
 * one sheet. Each test unmounts its sheet, because the lookups go through the whole document and
 * would otherwise find an old one.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tryHandleInnerBack } from '@/shell/navigation/back-interceptors'
import { drag } from '@/ui/input/test-touch'
import CwActionSheet from './CwActionSheet.vue'
import CwBottomSheet from './CwBottomSheet.vue'

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  // Takes back the matchMedia of the reduced motion test.
  vi.unstubAllGlobals()
})

/**
 * Mounts an open sheet and returns helpers that search the document, not the wrapper, so they also
 * reach parts rendered outside it.
 */
function openSheet(props: Record<string, unknown> = {}) {
  const sheet = mount(CwBottomSheet, { props: { modelValue: true, ...props }, attachTo: document.body })
  const find = (selector: string) => document.querySelector<HTMLElement>(selector)!
  const pointer = (type: string, clientY: number) =>
    find('.sheet-handle-wrap').dispatchEvent(new PointerEvent(type, { pointerId: 1, clientY, bubbles: true }))
  return { sheet, find, pointer, panel: find('.cw-bottom-sheet') }
}

// Distance or speed can close the sheet: 50 px in 50 ms is fast enough, 50 px in 200 ms isn't, and
// 72 px closes however slow it is. 39 px is too short even in 10 ms, and a swipe upwards doesn't
// close.
test.each([
  [50, 50, true],
  [50, 200, false],
  [72, 2000, true],
  [39, 10, false],
  [-80, 100, false],
])('let go %i px further down after %i ms', async (distance, ms, closes) => {
  const { sheet, find, pointer, panel } = openSheet()
  pointer('pointerdown', 300)
  pointer('pointermove', 300 + distance)
  await sheet.vm.$nextTick()
  // The panel follows the finger down but not up: -80 gives 0px.
  expect(panel.style.transform).toBe(`translateY(${Math.max(0, distance)}px)`)
  vi.advanceTimersByTime(ms)
  pointer('pointerup', 300 + distance)
  // A browser sends a click after the release; here it must not close the sheet by itself.
  find('.sheet-handle-wrap').click()
  expect(sheet.emitted('close')).toBeUndefined()
  // The request to close comes only after the panel has had 180 ms to slide out.
  vi.advanceTimersByTime(180)
  expect(sheet.emitted('close')).toEqual(closes ? [[]] : undefined)
  sheet.unmount()
})

test('with reduced motion a swipe closes at once, and its click closes nothing again', () => {
  // Answers yes to every media query, including the one for reduced motion.
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  const { sheet, find, pointer } = openSheet()
  pointer('pointerdown', 0)
  pointer('pointermove', 90)
  pointer('pointerup', 90)
  // The click that belongs to the swipe is swallowed, so there is still one request; the next
  // click counts again and makes two.
  find('.sheet-handle-wrap').click()
  expect(sheet.emitted('update:modelValue')).toEqual([[false]])
  find('.sheet-handle-wrap').click()
  expect(sheet.emitted('update:modelValue')).toHaveLength(2)
  sheet.unmount()
})

test('the second half of the double tap that opened a sheet neither closes it nor presses a button', async () => {
  const { sheet, find } = openSheet()
  await sheet.vm.$nextTick()
  // detail is the browser's click count: 2 marks the second tap of a double tap, 1 a tap of its
  // own.
  const tap = (selector: string, detail: number) =>
    find(selector).dispatchEvent(new MouseEvent('click', { detail, bubbles: true, cancelable: true }))
  for (const selector of ['.cw-bottom-sheet-overlay', '.sheet-handle-wrap']) tap(selector, 2)
  expect(sheet.emitted('close')).toBeUndefined()
  tap('.cw-bottom-sheet-overlay', 1)
  expect(sheet.emitted('close')).toHaveLength(1)
  sheet.unmount()
})

test('a flick of the handle is no scrolling, which would swallow the next tap on the page', () => {
  const { sheet, find } = openSheet()
  const flick = drag(find('.sheet-handle-wrap'), [
    [0, 0],
    [0, 90],
  ])
  expect(flick).toEqual([true])
  sheet.unmount()
})

test('backdrop, Escape and Back ask the owner to close', () => {
  const { sheet, find } = openSheet()
  find('.cw-bottom-sheet-overlay').click()
  document.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))
  expect(tryHandleInnerBack()).toBe(true)
  // One request for each of the three ways.
  expect(sheet.emitted('close')).toHaveLength(3)
  sheet.unmount()
  // The unmounted sheet no longer takes Back for itself.
  expect(tryHandleInnerBack()).toBe(false)
})

// A layer loses its fraction, 1200.7 to 1200, with the panel one above the backdrop; NaN falls
// back to 1000. The dock height is rounded, 71.6 to 72px, and a negative one becomes 0px.
test.each([
  [{ zIndex: 1200.7 }, '1200', '1201', '0px'],
  [{ zIndex: NaN }, '1000', '1001', '0px'],
  [{ dockBottomPx: 71.6 }, '1000', '1001', '72px'],
  [{ dockBottomPx: -5 }, '1000', '1001', '0px'],
])('%o', (props, backdropLayer, panelLayer, bottom) => {
  const { sheet, find, panel } = openSheet(props)
  const backdrop = find('.cw-bottom-sheet-overlay')
  expect([backdrop.style.zIndex, panel.style.zIndex, backdrop.style.bottom]).toEqual([
    backdropLayer,
    panelLayer,
    bottom,
  ])
  expect(panel.style.getPropertyValue('--cw-bottom-sheet-keyboard-inset')).toBe(bottom)
  // Being given the prop is enough to count as docked, even at -5.
  expect(panel.classList.contains('is-docked')).toBe('dockBottomPx' in props)
  sheet.unmount()
})

test('an action sheet tells what was chosen, and nothing when it is only closed', () => {
  const actions = [
    { key: 'pin', text: '置顶' },
    { key: 'delete', text: '删除', danger: true },
  ]
  const buttons = () => [...document.querySelectorAll<HTMLElement>('.cw-btn-action')]
  const sheet = mount(CwActionSheet, { props: { modelValue: true, actions } })
  expect(document.querySelectorAll('.action-divider')).toHaveLength(2)
  buttons()[1]!.click()
  document.querySelector<HTMLElement>('.cw-bottom-sheet-overlay')!.click()
  // Choosing sends the key and asks to close, while the backdrop only asks to close.
  expect(sheet.emitted()).toEqual({ action: [['delete']], 'update:modelValue': [[false], [false]] })
  sheet.unmount()

  // Without a list of actions the sheet becomes a question with a confirm and a cancel button,
  // each of which also asks to close.
  const empty = mount(CwActionSheet, { props: { modelValue: true } })
  expect(buttons().map((button) => button.textContent?.trim())).toEqual(['确认删除', '取消'])
  buttons().forEach((button) => button.click())
  expect(empty.emitted()).toEqual({ confirm: [[]], cancel: [[]], 'update:modelValue': [[false], [false]] })
  empty.unmount()
})
