/*
 * Mounts the menu open with one usable and one disabled action, sends it raw DOM events and reads
 * the outcome from what it emits. Fake timers stand in for the clock, because repeated taps are
 * told apart by time. Unmounting after each test keeps old items out of the document-wide lookups.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import CwContextMenu from './CwContextMenu.vue'

const actions = [
  { key: 'copy', label: '复制', icon: 'copy' },
  { key: 'recall', label: '撤回', disabled: true },
]

let menu: ReturnType<typeof mount<typeof CwContextMenu>>
beforeEach(() => {
  vi.useFakeTimers()
  menu = mount(CwContextMenu, { props: { open: true, actions } })
})
afterEach(() => {
  menu.unmount()
  vi.useRealTimers()
})

const item = (index: number): HTMLElement =>
  document.querySelectorAll<HTMLElement>('.cw-context-menu-item')[index]!
/**
 * A detail of 1 marks a real press; with 0 the click would pass for a screen reader's and count by
 * itself.
 */
const click = (target: Element): boolean =>
  target.dispatchEvent(new MouseEvent('click', { detail: 1, bubbles: true, cancelable: true }))
const pointer = (target: Element, type: string, pointerType = 'touch'): boolean =>
  target.dispatchEvent(new PointerEvent(type, { pointerType, pointerId: 4, bubbles: true }))
const chosen = (): unknown[] => (menu.emitted('action') ?? []).flat()

// No pointerdown came first, so the release finds no pressed key and the click finds neither a
// touch nor an armed key.
test('the release of the long press that opened the menu chooses nothing', () => {
  pointer(item(0), 'pointerup')
  click(item(0))
  expect(chosen()).toEqual([])
})

test('a tap chooses once, and again after a while', () => {
  const tap = (): void => {
    pointer(item(0), 'pointerdown')
    pointer(item(0), 'pointerup')
    click(item(0))
  }
  tap()
  expect(chosen()).toEqual(['copy'])
  expect(menu.emitted('update:open')).toEqual([[false]])
  // Exactly SAME_TAP_MS: the check is strictly "less than", so the same key counts again from
  // here.
  vi.advanceTimersByTime(400)
  tap()
  expect(chosen()).toEqual(['copy', 'copy'])
})

test('the keyboard chooses; what is disabled is never chosen', () => {
  const press = (key: string, target: Element): boolean =>
    target.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  press('Enter', item(1))
  click(item(1))
  pointer(item(1), 'pointerdown')
  pointer(item(1), 'pointerup')
  expect(chosen()).toEqual([])
  // A dispatched keydown brings no click of its own, so the test sends the one that a browser
  // would add.
  press('Enter', item(0))
  click(item(0))
  expect(chosen()).toEqual(['copy'])
})

test('a tap beside the menu closes it, and its click reaches nothing below', () => {
  const below = document.body.appendChild(document.createElement('button'))
  const clicked = vi.fn()
  below.addEventListener('click', clicked)
  pointer(document.querySelector('.cw-context-menu-overlay')!, 'pointerdown')
  expect(menu.emitted('update:open')).toEqual([[false]])
  // The swallowing listener takes one click in the capture phase and then removes itself, which is
  // why the second click arrives.
  click(below)
  expect(clicked).not.toHaveBeenCalled()
  click(below)
  expect(clicked).toHaveBeenCalledOnce()
  below.remove()
})
