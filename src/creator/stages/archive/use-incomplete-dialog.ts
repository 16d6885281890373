/*
 * Answers an error message with a dialog that lists the missing fields of stage 0, and on consent
 * focuses the first of them. `isOpen` lets one dialog through at a time, and `isGone` stops the
 * focus after unmounting.
 */
import { nextTick, onBeforeUnmount, watch } from 'vue'
import { resolveDialog, useDialog } from '@/ui/dialog/use-dialog'
import { findWriterMissingFields } from '../../data/writer-missing-fields'
import type { CreateFlowState } from '../../flow/create-flow-state'
import { fieldsOf } from './archive-blanks'

interface DialogParts {
  rp: CreateFlowState
  errorMessage: () => string
  validationTarget: () => string
  focusField: (key: string) => void
}

/** When the archive isn't enough to go on, says all that is missing and leads to the first of it. */
export function useIncompleteDialog({ rp, errorMessage, validationTarget, focusField }: DialogParts): void {
  const { confirm } = useDialog()
  let isOpen = false
  let isGone = false

  watch(errorMessage, (message) => message && void ask(message), { immediate: true })
  onBeforeUnmount(() => {
    isGone = true
    // The pending question is answered with no, so `ask` doesn't wait for ever.
    if (isOpen) resolveDialog(false)
  })

  async function ask(message: string): Promise<void> {
    if (isOpen) return
    const { profile, displayName } = rp
    const missing = findWriterMissingFields({ fields: fieldsOf(rp), profile, displayName, stages: [0] })
    // With no missing field found, the validation's own target is used, and the dialog shows the
    // error message itself.
    const target = missing[0]?.fieldKey ?? validationTarget()
    isOpen = true
    const wantsToFill = await confirm({
      title: '角色档案尚未完成',
      message: missing.length ? `还需要填写：${missing.map(({ label }) => label).join('、')}` : message,
      messageAlign: 'center',
      confirmText: '去填写',
      cancelText: '稍后',
    })
    isOpen = false
    // The page gets one update after the dialog's answer before a field takes the focus.
    await nextTick()
    if (wantsToFill && !isGone) focusField(target)
  }
}
