/*
 * Ties a textarea to a text that may refuse what is typed. Before each input the caret is
 * remembered; takeInput then offers the new text to `take` and, if it is refused, puts back the
 * old text and caret. The sheet handlers turn taps around the field into focus or blur.
 */
import { nextTick, type Ref } from 'vue'

interface LetterField {
  field: Readonly<Ref<HTMLTextAreaElement | null>>
  text: () => string
  /** False for a text that is refused. */
  take(text: string): boolean
  isLocked: () => boolean
  isKeyboardUp: () => boolean
}

/** The words on the sheet: as high as they are long, with the caret where it was. */
export function useLetterField({ field, text, take, isLocked, isKeyboardUp }: LetterField) {
  let isComposing = false
  let selection = { start: 0, end: 0 }

  const isOnControl = ({ target }: Event): boolean =>
    target instanceof Element && target.closest('button, input, textarea, figure') !== null
  const isWriting = (): boolean => document.activeElement === field.value && isKeyboardUp()

  function takeInput(): void {
    const input = field.value
    // While an input method is composing, nothing is offered or undone; compositionend then offers
    // the finished text as a whole.
    if (!input || isComposing || take(input.value)) return
    input.value = text()
    input.setSelectionRange(selection.start, selection.end)
  }
  function saveSelection(): void {
    if (field.value) selection = { start: field.value.selectionStart, end: field.value.selectionEnd }
  }

  async function grow(): Promise<void> {
    await nextTick()
    const input = field.value
    if (!input) return
    // scrollHeight is never less than the element's own height, so without this reset the field
    // could grow but not shrink.
    input.style.height = 'auto'
    input.style.height = `${input.scrollHeight}px`
  }

  return {
    grow,
    restoreSelection: () => field.value?.setSelectionRange(selection.start, selection.end),
    forgetSelection: () => void (selection = { start: 0, end: 0 }),
    onField: {
      beforeinput: saveSelection,
      select: saveSelection,
      input: takeInput,
      compositionstart: () => void (isComposing = true),
      compositionend(): void {
        isComposing = false
        takeInput()
      },
    },
    /** A tap anywhere on the sheet writes on, or puts the keyboard away. */
    onSheet: {
      pointerdown(event: PointerEvent): void {
        // Keeps the press from taking the focus off the field. The click that follows then still
        // finds the user writing and can put the keyboard away, instead of focusing the field
        // again.
        if (event.button === 0 && isWriting() && !isOnControl(event)) event.preventDefault()
      },
      click(event: MouseEvent): void {
        if (isLocked() || isOnControl(event)) return
        if (isWriting()) field.value?.blur()
        else field.value?.focus({ preventScroll: true })
      },
    },
  }
}
