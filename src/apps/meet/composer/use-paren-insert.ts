/*
 * Puts brackets into the text at the field's selection, passes the result to `update`, and
 * restores focus and cursor. The press does the work and sets `hasInserted`, which uses up the
 * click that follows; a click without a press, as from a keyboard, inserts by itself. The owner
 * has to report focus changes through `noteFocus`.
 */
import { nextTick, type Ref } from 'vue'
import { logComposerEvent } from '../data/meet-log'
import { wrapSelectionInParens } from './composer-chrome'

const STILL_FOCUSED_MS = 800

interface ParenInsert {
  field: Readonly<Ref<HTMLTextAreaElement | null>>
  text: () => string
  isLocked: () => boolean
  isWellOpen: () => boolean
  update(text: string): void
}

/** The brackets' button acts as the finger comes down, so that the keyboard never leaves. */
export function useParenInsert({ field, text, isLocked, isWellOpen, update }: ParenInsert) {
  let isFocused = false
  let focusMovedAt = -Infinity
  let hasInserted = false

  const focusInput = (): void => {
    try {
      field.value?.focus({ preventScroll: true })
    } catch {
      field.value?.focus()
    }
  }

  function insert(): void {
    const element = field.value
    if (isLocked() || !element) return
    // A field that lost focus less than 800 ms ago still counts as in use, so its selection is
    // kept. Otherwise the brackets go to the end of the text.
    const wasInUse =
      document.activeElement === element || isFocused || Date.now() - focusMovedAt < STILL_FOCUSED_MS
    const before = text()
    const selection = wasInUse ? { start: element.selectionStart, end: element.selectionEnd } : {}
    const wrapped = wrapSelectionInParens({ text: before, ...selection })
    if (wrapped.text === before) return
    logComposerEvent('paren:wrap', { from: before.length, to: wrapped.text.length })
    update(wrapped.text)
    const keepsFocus = wasInUse && !isWellOpen()
    if (keepsFocus) focusInput()
    // The new text has to reach the textarea before the cursor is set, since writing a value moves
    // the cursor.
    void nextTick()
      .then(() => nextTick())
      .then(() => {
        if (!keepsFocus) return
        focusInput()
        element.setSelectionRange(wrapped.cursor, wrapped.cursor)
      })
  }

  return {
    noteFocus(now: boolean): void {
      isFocused = now
      focusMovedAt = Date.now()
    },
    forgetFocus: () => void (isFocused = false),
    on: {
      pointerdown(event: PointerEvent): void {
        // Stops the browser from moving the focus to the button.
        event.preventDefault()
        if (event.pointerType === 'mouse' && event.button !== 0) return
        hasInserted = true
        insert()
      },
      click(): void {
        if (!hasInserted) insert()
        hasInserted = false
      },
      // No click follows a cancelled press; a flag left standing would swallow the next real
      // click.
      pointercancel: () => void (hasInserted = false),
    },
  }
}
