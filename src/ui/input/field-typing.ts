/*
 * Listens to one field at a time and calls `align` when the form should catch up with the typing.
 * Each edit extends a time window, which others read through `remaining` to hold back their own
 * scrolling, and which the caret's follow-up waits out as well. Watching another field first ends
 * the listening to the former one.
 */
import { keepCaretInside } from './field-geometry'
import type { AlignReason } from './field-geometry'

const EDIT_WINDOW_MS = 400
const CARET_FOLLOW_MS = 400
/**
 * Lets a timer fire just after the window has closed rather than on its edge.
 */
const MARGIN_MS = 16

/** Follows what is typed into the focused field, so that the page neither jumps meanwhile nor loses the caret. */
export class FieldTyping {
  #editingUntil = 0
  #composing = false
  #caretTimer: ReturnType<typeof setTimeout> | undefined
  #listening: AbortController | undefined

  constructor(private readonly align: (reason: AlignReason) => void) {}

  /** How long the reader still counts as typing, in ms. */
  get remaining(): number {
    return Math.max(0, this.#editingUntil - performance.now())
  }

  watch(field: HTMLElement): void {
    this.stop()
    const { signal } = (this.#listening = new AbortController())
    const on = (type: string, listener: () => void): void =>
      field.addEventListener(type, listener, { signal })
    const textarea = field instanceof HTMLTextAreaElement ? field : null
    const compose = (): void => {
      this.#composing = true
      this.#edited()
    }
    on('beforeinput', () => this.#edited())
    on('paste', () => this.align('keyboard'))
    on('compositionstart', compose)
    on('compositionupdate', compose)
    on('compositionend', () => {
      this.#composing = false
      this.#edited()
      if (textarea) this.#followCaretIn(EDIT_WINDOW_MS + MARGIN_MS)
    })
    on('input', () => {
      this.#edited()
      if (!textarea) return
      // While typing, the text scrolls only down, never back up.
      keepCaretInside(textarea, false)
      if (!this.#composing) this.#followCaretIn(CARET_FOLLOW_MS)
    })
  }

  stop(): void {
    this.#listening?.abort()
    // The listener that would clear this is gone after the abort; left set, it would block the
    // follow-up in the next field.
    this.#composing = false
    clearTimeout(this.#caretTimer)
  }

  #edited(): void {
    this.#editingUntil = performance.now() + EDIT_WINDOW_MS
  }

  #followCaretIn(delay: number): void {
    clearTimeout(this.#caretTimer)
    this.#caretTimer = setTimeout(() => {
      if (this.#composing) return
      // If an edit at 300 ms moved the window's end to 700, a timer firing at 400 finds 300 left
      // and waits 316 more.
      if (this.remaining > 0) this.#followCaretIn(this.remaining + MARGIN_MS)
      else this.align('caret')
    }, delay)
  }
}
