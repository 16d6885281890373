/*
 * Checks when a press takes the focus from a text field and when the field keeps it. `showForm`
 * mounts a form with several kinds of controls and one input outside it, `press` sends the
 * `pointerdown`, and `document.activeElement` shows the result. Fake timers drive the repeated
 * blurs that follow a dismissal.
 */
import { mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import {
  blurActiveEditable,
  dismissKeyboardIn,
  isEditableElement,
  useKeyboardDismissOnTap,
} from './use-keyboard-dismiss-on-tap'
import type { KeyboardDismissOptions } from './use-keyboard-dismiss-on-tap'

afterEach(() => {
  document.body.replaceChildren()
  vi.useRealTimers()
})

async function showForm(options?: KeyboardDismissOptions): Promise<(selector: string) => HTMLElement> {
  vi.useFakeTimers()
  const Form = defineComponent(() => {
    const scope = ref<HTMLElement | null>(null)
    useKeyboardDismissOnTap(scope, options)
    return () => [
      h('form', { ref: scope }, [
        h('input', { id: 'name' }),
        h('textarea'),
        h('input', { type: 'checkbox' }),
        h('button', { class: 'send', type: 'button' }),
      ]),
      h('input', { id: 'outside' }),
    ]
  })
  mount(Form, { attachTo: document.body })
  await nextTick()
  return (selector) => document.querySelector<HTMLElement>(selector)!
}
/**
 * A dispatched event does not move the focus as a real press would, so any change after it comes
 * from the listener under test.
 */
const press = (element: Element): boolean =>
  element.dispatchEvent(new Event('pointerdown', { bubbles: true }))

test('a press beside the fields closes the keyboard, a press on another field does not', async () => {
  const find = await showForm()
  find('#name').focus()
  press(find('textarea'))
  expect(document.activeElement).toBe(find('#name'))
  // A checkbox is an input, but not one for text, so the press closes the keyboard at once.
  press(find('[type=checkbox]'))
  expect(document.activeElement).toBe(document.body)

  find('#name').focus()
  press(find('form'))
  // Stands for a web view that restores the focus; the repeats at 40 and 160 ms take it away
  // again.
  find('#name').focus()
  vi.advanceTimersByTime(160)
  expect(document.activeElement, 'the web view gave the focus back').toBe(document.body)

  // This input lies beside the form, so a press within the form does not concern it.
  find('#outside').focus()
  press(find('form'))
  expect(document.activeElement).toBe(find('#outside'))
})

test('a button is clicked before the page moves with its keyboard, and may lead to another field', async () => {
  const find = await showForm()
  find('#name').focus()
  press(find('.send'))
  expect(document.activeElement).toBe(find('#name'))
  // The press only armed a listener for the click; the blur happens here.
  find('.send').click()
  expect(document.activeElement).toBe(document.body)
  find('textarea').focus()
  // The repeats are bound to the field that was left, `#name`, so the newly chosen text area is
  // not blurred.
  vi.advanceTimersByTime(160)
  expect(document.activeElement).toBe(find('textarea'))
})

test('a press in a place that keeps the focus changes nothing', async () => {
  const find = await showForm({ keepFocusSelector: '.send' })
  find('#name').focus()
  press(find('.send'))
  expect(document.activeElement).toBe(find('#name'))
})

test('a field that opens right after the keyboard was sent away keeps its focus', async () => {
  const find = await showForm()
  // Nothing has the focus yet, so no repeats are scheduled that could hit the field focused next.
  dismissKeyboardIn()
  find('#name').focus()
  vi.advanceTimersByTime(200)
  expect(document.activeElement).toBe(find('#name'))
})

test('only what the keyboard serves counts as a field', () => {
  document.body.append(document.createElement('input'), document.createElement('textarea'))
  const [input, textarea] = document.body.children as unknown as [HTMLInputElement, HTMLTextAreaElement]
  expect([input, textarea].map(isEditableElement)).toEqual([true, true])
  input.type = 'range'
  textarea.readOnly = true
  // `document` is not an `HTMLElement`, and is turned down before its properties are looked at.
  expect([input, textarea, document].map(isEditableElement)).toEqual([false, false, false])
  input.type = 'search'
  input.focus()
  // An element passed as source limits the search to itself: the focused input is not inside the
  // text area and stays focused, which the next call relies on.
  expect(blurActiveEditable(textarea)).toBe(false)
  expect(blurActiveEditable()).toBe(true)
})
