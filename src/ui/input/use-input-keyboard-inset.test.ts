import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import type { KeyboardState } from './keyboard-state'
import { useInputKeyboardInset } from './use-input-keyboard-inset'

const viewport = Object.assign(new EventTarget(), { height: 844, offsetTop: 0 })
const synced = vi.fn()
let keyboard: KeyboardState
let page: ReturnType<typeof mount>

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('innerHeight', 844)
  vi.stubGlobal('visualViewport', viewport)
  const Page = defineComponent(() => {
    const inputRef = ref<HTMLElement | null>(null)
    keyboard = useInputKeyboardInset({ inputRef, onAfterSync: synced })
    return () => h('input', { ref: inputRef })
  })
  page = mount(Page, { attachTo: document.body })
})
afterEach(() => {
  page.unmount()
  synced.mockClear()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

function cover(px: number): void {
  viewport.height = 844 - px
  viewport.dispatchEvent(new Event('resize'))
}
const state = (): unknown[] => [keyboard.phase.value, keyboard.inset.value, keyboard.visible.value]

test('in a browser the focused input rises by what the viewport loses', () => {
  const input = page.element as HTMLInputElement
  // Without focus the input stays at rest, yet the covered height still counts as a visible
  // keyboard.
  cover(300)
  expect(state(), 'another field has the keyboard').toEqual(['idle', 0, true])
  cover(0)

  input.focus()
  expect(state()).toEqual(['opening', 0, false])
  expect(keyboard.shouldCompressWebChrome.value).toBe(true)
  // 40 px is under the limit of 48, so it counts as no keyboard, and the phase that focus had set
  // to `opening` turns back.
  cover(40)
  expect(state(), 'only bars moved').toEqual(['closing', 0, false])
  cover(300)
  // 300 covered plus the buffer of 10.
  expect(state()).toEqual(['open', 310, true])
  // 20 is too little to show a keyboard but not 0, so the visibility keeps its last value.
  cover(20)
  expect(keyboard.visible.value, 'until nothing is covered').toBe(true)
  cover(0)
  expect(keyboard.visible.value).toBe(false)
})

test('the keyboard closes with the focus', () => {
  const input = page.element as HTMLInputElement
  input.focus()
  cover(300)
  // Reaches the second sync, which follows 180 ms after the resize.
  vi.advanceTimersByTime(180)
  expect(synced).toHaveBeenLastCalledWith('viewport-recovery-stable', 'open')
  synced.mockClear()
  input.blur()
  // Runs the zero-delay timer of `focusout`. The viewport is still covered, so `visible` stays
  // true while the phase closes, and a closing phase is not reported to `onAfterSync`.
  vi.advanceTimersByTime(1)
  expect(state()).toEqual(['closing', 0, true])
  expect(synced).not.toHaveBeenCalled()
  vi.advanceTimersByTime(320)
  expect(keyboard.phase.value).toBe('idle')
})
