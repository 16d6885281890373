import { swallowGhostClick } from '@/ui/components/swallow-ghost-click'
import { whileElement, type ElementRef } from '@/ui/input/element-listeners'
import { dismissKeyboardIn, isEditableElement } from '@/ui/input/use-keyboard-dismiss-on-tap'

/**
 * A press beside a sheet's text field closes the keyboard and does nothing else, unless it was meant for one of
 * the sheet's actions, marked `data-sheet-action`.
 */
export function useSheetKeyboard(sheetRef: ElementRef) {
  const isTyping = () =>
    isEditableElement(document.activeElement) && !!sheetRef.value?.contains(document.activeElement)

  whileElement(sheetRef, (sheet, signal) => {
    const press = ({ target, pointerId }: PointerEvent): void => {
      if (!(target instanceof Element) || isEditableElement(target) || !isTyping()) return
      if (!target.closest('[data-sheet-action]')) swallowGhostClick(pointerId)
      dismissKeyboardIn(sheet)
    }
    sheet.addEventListener('pointerdown', press, { signal })
  })

  /** Listeners of an action. While the keyboard is open it doesn't wait for the click: the sheet sinks. */
  const action = (work: () => void) => ({
    pointerdown({ pointerId }: PointerEvent) {
      if (!isTyping()) return
      swallowGhostClick(pointerId)
      work()
    },
    click: work,
  })
  return { action }
}
