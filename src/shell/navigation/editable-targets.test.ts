/*
 * Checks which touch targets count as text fields, and when a field's own value wins over the
 * model's.
 */
import { expect, test } from 'vitest'
import { isEditableTarget, shouldAdoptDomInputValue } from './editable-targets'

test('a touch belongs to the field it starts in', () => {
  const note = document.createElement('div')
  // An empty attribute value also makes an element editable. The button counts through its parent,
  // while `document` fails for not being an Element.
  note.setAttribute('contenteditable', '')
  const button = note.appendChild(document.createElement('button'))
  const plain = document.createElement('p')
  expect([button, note, plain, document, null].map(isEditableTarget)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ])
})

// An emptied field is adopted only while focused.
test.each([
  ['typed', 'typ', false, true],
  ['', 'sent already', true, true],
  ['', 'kept', false, false],
  ['same', 'same', true, false],
  [undefined, 'kept', true, false],
])('the field holds %j, the model %j, focused %s: adopted %s', (domValue, modelValue, focused, adopted) => {
  expect(shouldAdoptDomInputValue(domValue, modelValue, focused)).toBe(adopted)
})
