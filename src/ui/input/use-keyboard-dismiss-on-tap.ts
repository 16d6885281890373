import { whileElement } from './element-listeners'
import type { ElementRef } from './element-listeners'

const TEXT_INPUT_TYPES = new Set(['', 'email', 'number', 'password', 'search', 'tel', 'text', 'url'])
const RETRY_MS = [40, 160]
const CLICKED = 'button, a, label, [role=button]'

/** Whether the on-screen keyboard serves this element. */
export function isEditableElement(element: unknown): element is HTMLElement {
  if (!(element instanceof HTMLElement)) return false
  if (element instanceof HTMLTextAreaElement) return !element.disabled && !element.readOnly
  if (element instanceof HTMLInputElement) {
    return !element.disabled && !element.readOnly && TEXT_INPUT_TYPES.has(element.type)
  }
  return element.isContentEditable || element.closest('[contenteditable="true"]') !== null
}

function focusedEditable(scope: Element | null): HTMLElement | null {
  const active = document.activeElement
  return isEditableElement(active) && (!scope || scope.contains(active)) ? active : null
}

/** Takes the focus from the text field, unless the event was meant for a field. True when it did. */
export function blurActiveEditable(source?: Element | Event | null): boolean {
  if (source instanceof Event && isEditableElement(source.target)) return false
  const field = focusedEditable(source instanceof Element ? source : null)
  field?.blur()
  return field !== null
}

/**
 * Closes the keyboard. Repeated, since some web views give the focus back once; a field that the user or the
 * page has chosen meanwhile keeps it.
 */
export function dismissKeyboardIn(scope?: Element | null): void {
  const field = focusedEditable(scope ?? null)
  if (!field) return
  field.blur()
  for (const delay of RETRY_MS) setTimeout(() => blurActiveEditable(field), delay)
}

export interface KeyboardDismissOptions {
  enabled?: boolean
  dismissOn?: keyof HTMLElementEventMap
  /** A press inside a match keeps the focus. */
  keepFocusSelector?: string
}

/** A press on anything but a text field closes the keyboard. */
export function useKeyboardDismissOnTap(
  scopeRef: ElementRef,
  options: KeyboardDismissOptions = {},
): { dismissKeyboard: () => void } {
  const { enabled = true, dismissOn = 'pointerdown', keepFocusSelector } = options
  if (!enabled) return { dismissKeyboard: () => undefined }

  whileElement(scopeRef, (scope, signal) => {
    const press = ({ target }: Event): void => {
      if (!(target instanceof Element) || isEditableElement(target)) return
      if (keepFocusSelector && target.closest(keepFocusSelector)) return
      const field = focusedEditable(scope)
      if (!field) return
      const leave = (): void => dismissKeyboardIn(field)
      const button = dismissOn === 'click' ? null : target.closest(CLICKED)
      // A page that moves down with its keyboard would take the button from under the finger.
      if (button) button.addEventListener('click', leave, { capture: true, once: true, signal })
      else leave()
    }
    scope.addEventListener(dismissOn, press, { capture: true, signal })
  })
  return { dismissKeyboard: () => dismissKeyboardIn(scopeRef.value) }
}
