/*
 * Runs the focus scope in form mode on a mounted form with a single field. The tests change the
 * shared `phase` and `inset` refs through `keyboard`, advance fake timers so that the scope's
 * delayed work can run, and read the outcome from `form.scrollTop` and `scope`. `openForm`
 * supplies the sizes and positions and refills the module's `scope`, `page` and `form`, so it has
 * to come before any of them is used.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { computed, defineComponent, h, ref } from 'vue'
import type { KeyboardPhase } from './keyboard-state'
import { useKeyboardAwareFocusScope } from './use-keyboard-aware-focus-scope'
import type { FocusScope } from './use-keyboard-aware-focus-scope'

const WINDOW_HEIGHT = 800
const phase = ref<KeyboardPhase>('idle')
const inset = ref(0)
let scope: FocusScope
let page: ReturnType<typeof mount>
let form: HTMLElement

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('innerHeight', WINDOW_HEIGHT)
})
// The unmount comes first, so the scope's watcher is gone before the shared refs are reset.
afterEach(() => {
  page.unmount()
  sessionStorage.clear()
  phase.value = 'idle'
  inset.value = 0
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

/** A form that fills the window, with a field at `top` of its content. */
function openForm(field: 'input' | 'textarea', top: number, height = 50): HTMLInputElement {
  const keyboard = {
    phase,
    inset,
    viewportInset: inset,
    visible: computed(() => inset.value > 0),
    usesNativeInset: true,
    shouldCompressWebChrome: ref(false),
    sync: () => undefined,
  }
  const Form = defineComponent(() => {
    const scopeRef = ref<HTMLElement | null>(null)
    scope = useKeyboardAwareFocusScope({ mode: 'form', scopeRef, pageName: 'demo', keyboard })
    return () =>
      h('section', { ref: scopeRef, onFocusin: scope.onFocusIn, onFocusout: scope.onFocusOut }, [h(field)])
  })
  page = mount(Form, { attachTo: document.body })
  form = page.element as HTMLElement
  const input = form.firstElementChild as HTMLInputElement
  // The content height follows the room that the scope reserves: 1000 at rest, 1300 with an inset
  // of 300.
  Object.defineProperties(form, {
    clientHeight: { value: WINDOW_HEIGHT },
    scrollHeight: { get: () => 1000 + scope.activeInset.value },
  })
  // No layout engine moves the field here, so its place is derived from the scroll position: with
  // `top` 650 and `scrollTop` 216 it starts at 434.
  input.getBoundingClientRect = () => new DOMRect(0, top - form.scrollTop, 300, height)
  return input
}

/**
 * Both refs change before the watcher is flushed, so the scope sees phase and inset as one change.
 */
async function keyboard(next: KeyboardPhase, px: number): Promise<void> {
  phase.value = next
  inset.value = px
  await vi.advanceTimersByTimeAsync(100)
}

test('a field under the keyboard is brought right above it, and the page remembers the height', async () => {
  openForm('input', 650).focus()
  await keyboard('opening', 300)
  // 800 - 300 - 16 = 484 is the lowest allowed edge; the field ends at 700, so the form scrolls by
  // 216.
  const limit = WINDOW_HEIGHT - 300 - 16
  expect(form.scrollTop).toBe(650 + 50 - limit)

  form.scrollTop += 5
  await keyboard('open', 300)
  await vi.advanceTimersByTimeAsync(500)
  expect(form.scrollTop, 'close enough').toBe(650 + 50 - limit + 5)

  // The new scope starts with no live inset and no last one, so the 300 expected below can only
  // come from the remembered height.
  page.unmount()
  await keyboard('idle', 0)
  openForm('input', 650).focus()
  expect(scope.activeInset.value, 'room is there before the keyboard').toBe(300)
  expect(scope.scopeStyle.value.paddingBottom).toContain('300px')
})

test('the page rests while the reader types or drags it, and is set right afterwards', async () => {
  const input = openForm('input', 650)
  input.focus()
  await keyboard('opening', 300)
  const before = form.scrollTop
  input.dispatchEvent(new Event('beforeinput'))
  await keyboard('open', 340)
  // At 350 ms after the input event the page still waits; 400 ms later it has made up the 40 px by
  // which the keyboard grew.
  await vi.advanceTimersByTimeAsync(250)
  expect(form.scrollTop).toBe(before)
  await vi.advanceTimersByTimeAsync(400)
  expect(form.scrollTop).toBe(before + 40)

  // A finger travel of 30 px counts as a drag, and the 600 ms that pass below lie within its 1500
  // ms window.
  for (const [type, clientY] of [
    ['touchstart', 100],
    ['touchmove', 130],
  ] as const) {
    form.dispatchEvent(Object.assign(new Event(type), { touches: [{ clientY }] }))
  }
  await keyboard('open', 380)
  await vi.advanceTimersByTimeAsync(500)
  expect(form.scrollTop).toBe(before + 40)
})

test("a text area's caret line is followed downwards only", async () => {
  const area = openForm('textarea', 300, 600) as unknown as HTMLTextAreaElement
  Object.assign(area.style, { lineHeight: '20px', paddingTop: '10px' })
  Object.defineProperty(area, 'clientHeight', { value: 600 })
  area.focus()
  await keyboard('opening', 300)
  await keyboard('open', 300)
  await vi.advanceTimersByTimeAsync(500)

  const typeLines = async (count: number): Promise<number> => {
    area.value = 'x\n'.repeat(count)
    area.setSelectionRange(area.value.length, area.value.length)
    area.dispatchEvent(new Event('input'))
    await vi.advanceTimersByTimeAsync(1000)
    return form.scrollTop
  }
  form.scrollTop = 0
  expect(await typeLines(2)).toBe(0)
  const caretBottom = 300 + 10 + 13 * 20
  expect(await typeLines(12)).toBe(caretBottom - (WINDOW_HEIGHT - 300 - 16))
  expect(await typeLines(1)).toBe(caretBottom - (WINDOW_HEIGHT - 300 - 16))
})

test('when the focus leaves, the room stays until the keyboard is gone', async () => {
  const input = openForm('input', 100)
  input.focus()
  await keyboard('open', 300)
  input.blur()
  // The closing phase reports an inset of 0, yet the last shown 300 is kept until `idle`.
  await keyboard('closing', 0)
  expect([scope.hasFocusedInput.value, scope.activeInset.value]).toEqual([false, 300])
  await keyboard('idle', 0)
  expect(scope.activeInset.value).toBe(0)
})
