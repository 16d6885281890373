/*
 * Works the dialog host as a user would, with keys, clicks and the back handler. The tests open
 * dialogs through useDialog, wait for the host to render, act on real elements and check the
 * promise, the shared state or the focus. That state outlives a test, so the dialogs are dismissed
 * before each unmount.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { tryHandleInnerBack } from '@/shell/navigation/back-interceptors'
import CwDialogHost from './CwDialogHost.vue'
import { dialogState, dismissAllDialogs, useDialog } from './use-dialog'

const { confirm, alert, promptText } = useDialog()
let host: ReturnType<typeof mount>
beforeEach(() => (host = mount(CwDialogHost, { attachTo: document.body })))
afterEach(() => {
  dismissAllDialogs()
  host.unmount()
})

const find = (selector: string): HTMLElement => document.querySelector<HTMLElement>(selector)!
/**
 * Gives false when a handler has prevented the key's default action, and true otherwise.
 */
const press = (target: EventTarget, key: string, isComposing = false): boolean =>
  target.dispatchEvent(new KeyboardEvent('keydown', { key, isComposing, bubbles: true, cancelable: true }))

test('Enter confirms a prompt, but not the one that ends a composition', async () => {
  const answer = promptText({ title: '修改备注' })
  await flushPromises()
  const input = find('[role=dialog] input') as HTMLInputElement
  expect(document.activeElement).toBe(input)
  input.value = '林夏'
  input.dispatchEvent(new Event('input'))
  // During a composition Enter belongs to the input method, so the dialog has to stay open.
  press(input, 'Enter', true)
  expect(dialogState.open).toBe(true)
  // Else the button that gets the focus back is pressed by it as well.
  const goesOn = press(input, 'Enter')
  expect(goesOn).toBe(false)
  expect(await answer).toBe('林夏')
})

test('a tap beside the card cancels, except for an alert; Escape and Back close both', async () => {
  // The empty text leaves one button, yet a tap beside the card still cancels.
  const cancelled = confirm({ title: 'a', cancelText: '' })
  await flushPromises()
  expect(document.querySelectorAll('[role=dialog] button')).toHaveLength(1)
  find('.cw-dialog').click()
  expect(await cancelled).toBe(false)

  const seen = alert('b')
  await flushPromises()
  find('.cw-dialog').click()
  expect(dialogState.open).toBe(true)
  press(document, 'Escape')
  await seen

  const left = confirm({ title: 'c' })
  await flushPromises()
  expect(tryHandleInnerBack()).toBe(true)
  expect(await left).toBe(false)
  // The host first has to render the closed state; after that, Back finds nothing to handle.
  await flushPromises()
  expect(tryHandleInnerBack()).toBe(false)
})

test('the focus stays inside and returns to where it was', async () => {
  const opener = document.body.appendChild(document.createElement('button'))
  opener.focus()
  void confirm({ title: 'a' })
  // This one waits behind the first, so the focus must pass from dialog to dialog and reach the
  // opener only after the last has closed.
  void confirm({ title: 'b' })
  await flushPromises()
  const [first, last] = document.querySelectorAll<HTMLElement>('[role=dialog] button')
  last?.focus()
  // Tab on the last button has to wrap round to the first instead of leaving the dialog.
  press(document, 'Tab')
  expect(document.activeElement).toBe(first)
  first?.click()
  await flushPromises()
  expect(document.activeElement?.textContent).toContain('b')
  press(document, 'Escape')
  await flushPromises()
  expect(document.activeElement).toBe(opener)
  opener.remove()
})
