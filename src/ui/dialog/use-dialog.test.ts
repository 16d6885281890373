/*
 * Tests the dialog queue without a host: dialogState is read directly, and resolveDialog stands
 * for the user's choice. State and queue are shared by the whole module, so each test is followed
 * by a dismissal of what it left open.
 */
import { afterEach, expect, test } from 'vitest'
import { dialogState, dismissAllDialogs, resolveDialog, useDialog } from './use-dialog'

const { confirm, confirmDanger, alert, promptText } = useDialog()
afterEach(dismissAllDialogs)

test('dialogs wait for each other and each caller gets its own answer', async () => {
  const answers = Promise.all([
    confirm({ title: 'first' }),
    promptText({ title: 'second', defaultValue: 'kept' }),
    alert('third'),
    confirmDanger({ title: 'fourth' }),
  ])
  // No await is needed, since the first request opens during its own call and the others queue in
  // call order.
  expect(dialogState).toMatchObject({
    title: 'first',
    confirmText: '确定',
    variant: 'default',
    inputValue: '',
  })
  resolveDialog(true)
  expect(dialogState).toMatchObject({ title: 'second', mode: 'prompt', inputValue: 'kept' })
  resolveDialog(true)
  expect(dialogState).toMatchObject({ title: 'third', mode: 'alert', confirmText: '知道了' })
  // An alert has nothing to refuse: closed without confirming, it still settles and its caller
  // gets undefined.
  resolveDialog(false)
  expect(dialogState).toMatchObject({ title: 'fourth', variant: 'danger' })
  resolveDialog(false)
  expect(dialogState.open).toBe(false)
  expect(await answers).toEqual([true, 'kept', undefined, false])
})

test('a cancelled prompt gives null whatever was typed', async () => {
  const answer = promptText({ title: 'name' })
  // Stands for typing in the host; the text must not reach the answer of a cancelled prompt.
  dialogState.inputValue = 'typed'
  resolveDialog(false)
  expect(await answer).toBeNull()
})

test('dismissing all answers open and waiting dialogs as cancelled', async () => {
  const answers = Promise.all([promptText({ title: 'a' }), confirm({ title: 'b' }), alert('c')])
  dismissAllDialogs()
  expect(dialogState).toMatchObject({ open: false, title: '' })
  expect(await answers).toEqual([null, false, undefined])
})

// A fraction is cut off, not rounded, and NaN or a missing number gives the default.
test.each([
  [2500.7, 2500],
  [NaN, 3000],
  [undefined, 3000],
])('the stacking order %s becomes %i', (zIndex, shown) => {
  void confirm({ title: 'x', zIndex })
  expect(dialogState.zIndex).toBe(shown)
})
