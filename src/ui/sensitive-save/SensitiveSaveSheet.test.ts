/*
 * Mounts the sheet for a refused save in each look and checks that going back only emits an event,
 * then drives the composable behind it without a component.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { nextTick } from 'vue'
import { tryHandleInnerBack } from '@/shell/navigation/back-interceptors'
import SensitiveSaveSheet from './SensitiveSaveSheet.vue'
import { useSensitiveSaveSheet } from './use-sensitive-save-sheet'

// Each row pairs a look with the one event that both ways back must emit.
it.each([
  ['default', 'acknowledge'],
  ['writer', 'edit'],
  ['split', 'cancel'],
] as const)('going back from the %s look changes nothing', async (variant, event) => {
  const sheet = mount(SensitiveSaveSheet, { props: { open: true, variant }, attachTo: document.body })
  await nextTick()
  expect(tryHandleInnerBack()).toBe(true)
  document.querySelector<HTMLElement>('.cw-bottom-sheet-overlay')!.click()
  // Two emissions without arguments: one from the inner back, one from the overlay click. Any
  // other event would fail the comparison.
  expect(sheet.emitted()).toEqual({ [event]: [[], []] })
  await sheet.setProps({ open: false })
  // Once closed, the sheet must no longer claim the back action.
  expect(tryHandleInnerBack()).toBe(false)
  sheet.unmount()
})

it('stays open while words are left that only the writer can change', () => {
  const { open, residualHint, onSaveBlocked, clearLiterals } = useSensitiveSaveSheet()
  onSaveBlocked()
  clearLiterals(() => true)
  expect([open.value, residualHint.value]).toEqual([true, '还有无法自动清除的内容，请手动改'])
  onSaveBlocked()
  expect([open.value, residualHint.value]).toEqual([true, ''])
  clearLiterals(() => false)
  expect(open.value).toBe(false)
})
