/** A touch that starts in a text field belongs to the field. */
export function isEditableTarget(target: EventTarget | null): boolean {
  return (
    target instanceof Element &&
    target.closest('input, textarea, select, [contenteditable=""], [contenteditable="true"]') !== null
  )
}

/** Whether the field's own value is newer than the bound one: input methods may deliver late. */
export function shouldAdoptDomInputValue(domValue: unknown, modelValue: string, focused: boolean): boolean {
  if (typeof domValue !== 'string' || domValue === modelValue) return false
  return focused || domValue.trim() !== ''
}
