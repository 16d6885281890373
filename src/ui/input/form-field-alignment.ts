import { nextTick } from 'vue'
import { MIN_SCROLL_PX, keepCaretInside, lineHeightOf, targetEdges } from './field-geometry'
import type { AlignReason } from './field-geometry'
import type { KeyboardPhase } from './keyboard-state'
import { canScroll } from './scrollable'

const VISIBLE_MARGIN_PX = 16
const SAME_INSET_PX = 8
const SETTLE_MS = 160
const LAYOUT_WAIT_MS = 48
const SCROLL_SPACE_WAIT_MS = 96
const PRE_SCROLL_TOP = 0.38
const PRE_SCROLL_BOTTOM = 0.55

/** What the alignment reads of its form at the moment it runs. */
export interface FormView {
  field: () => HTMLElement | null
  container: () => HTMLElement | null
  phase: () => KeyboardPhase
  /** What the keyboard covers now. */
  liveInset: () => number
  /** What the form keeps free for it. */
  activeInset: () => number
  /** What it will probably cover. */
  expectedInset: () => number
  accessory: () => HTMLElement | null | undefined
  /** How long the reader still types, and still drags the form, in ms. */
  typingLeft: () => number
  draggingLeft: () => number
  /** The field stands right above a keyboard of this height. */
  aligned: (inset: number) => void
}

/** Scrolls a form so that the focused field, or the caret's line in it, stands above the keyboard. */
export class FormFieldAlignment {
  #reason: AlignReason = 'focus'
  #alignedInset = -1
  #frame = 0
  #settleTimer: ReturnType<typeof setTimeout> | undefined
  #waitTimer: ReturnType<typeof setTimeout> | undefined
  #observer: ResizeObserver | undefined

  constructor(private readonly view: FormView) {}

  /** Aligns with the next frame; of several requests the last one counts. */
  schedule(reason: AlignReason): void {
    this.#reason = reason
    this.#nextFrame(() => this.#align())
  }

  /** Aligns once the form has made room for the keyboard. */
  scheduleAfterLayout(reason: AlignReason): void {
    this.#reason = reason
    this.#endWait()
    const container = this.view.container()
    const heightBefore = container?.scrollHeight ?? 0
    const grows = this.view.expectedInset() > 0
    this.#nextFrame(() => {
      if (!grows || !container || container.scrollHeight > heightBefore + 1) this.#align()
      else if (typeof ResizeObserver === 'undefined') this.#nextFrame(() => this.#align())
      else this.#alignAfterResize(container, LAYOUT_WAIT_MS, () => true)
    })
  }

  /** The keyboard has stopped moving: corrects what is left to correct. */
  keyboardOpen(): void {
    const field = this.view.field()
    if (!field) return
    const inset = this.view.activeInset()
    const stands = targetEdges(field, 'keyboard').bottom <= this.#visibleBottom(inset) + VISIBLE_MARGIN_PX
    if (this.#alignedInset >= 0 && Math.abs(this.#alignedInset - inset) <= SAME_INSET_PX && stands) return
    clearTimeout(this.#settleTimer)
    this.#settleTimer = setTimeout(() => {
      const typing = this.view.typingLeft()
      if (typing > 0) this.#settleTimer = setTimeout(() => this.schedule('keyboard'), typing + 16)
      else this.schedule('keyboard')
    }, SETTLE_MS)
  }

  /** Another field has the focus. */
  forget(): void {
    this.#alignedInset = -1
  }

  stop(): void {
    this.forget()
    clearTimeout(this.#settleTimer)
    cancelAnimationFrame(this.#frame)
    this.#endWait()
  }

  #nextFrame(work: () => void): void {
    cancelAnimationFrame(this.#frame)
    this.#frame = requestAnimationFrame(() => void nextTick(work))
  }

  #endWait(): void {
    this.#observer?.disconnect()
    clearTimeout(this.#waitTimer)
  }

  #alignAfterResize(container: HTMLElement, longestMs: number, isEnough: () => boolean): void {
    this.#endWait()
    const align = (): void => {
      this.#endWait()
      this.#align()
    }
    this.#waitTimer = setTimeout(align, longestMs)
    if (typeof ResizeObserver === 'undefined') return
    const { scrollHeight, clientHeight } = container
    this.#observer = new ResizeObserver(() => {
      // The first report comes without any change.
      const resized = container.scrollHeight !== scrollHeight || container.clientHeight !== clientHeight
      if (resized && isEnough()) align()
    })
    this.#observer.observe(container)
  }

  #visibleBottom(inset: number): number {
    const accessoryTop = this.view.accessory()?.getBoundingClientRect().top ?? Infinity
    return Math.min(window.innerHeight - inset, accessoryTop) - VISIBLE_MARGIN_PX
  }

  #align(): void {
    const { view } = this
    const reason = this.#reason
    const field = view.field()
    const phase = view.phase()
    if (!field) return
    if (reason !== 'focus' && phase !== 'opening' && (view.typingLeft() > 0 || view.draggingLeft() > 0))
      return
    const container = view.container()
    if (!container) return
    if (field instanceof HTMLTextAreaElement) keepCaretInside(field, reason !== 'caret')

    const inset = view.activeInset()
    const limit = this.#visibleBottom(inset)
    const { top, bottom } = targetEdges(field, reason)
    const topShows = top >= VISIBLE_MARGIN_PX
    if (reason === 'caret' && topShows && bottom <= limit - 2 * lineHeightOf(field)) return
    if (reason === 'focus' && view.liveInset() <= 0) {
      this.#preScroll(field, container)
      return
    }

    const record = (): void => {
      if (reason !== 'keyboard' || (phase !== 'opening' && phase !== 'open')) return
      this.#alignedInset = inset
      view.aligned(inset)
    }
    const delta = bottom - limit
    if ((delta <= 0 && topShows) || Math.abs(delta) < MIN_SCROLL_PX) {
      record()
      return
    }
    if (reason === 'caret' && delta < 0) return
    const lacksSpace = (): boolean =>
      Math.ceil(delta) > Math.max(0, container.scrollHeight - container.clientHeight - container.scrollTop)
    if (reason === 'keyboard' && delta > 0 && lacksSpace()) {
      this.#alignAfterResize(container, SCROLL_SPACE_WAIT_MS, () => !container.isConnected || !lacksSpace())
      return
    }
    const before = container.scrollTop
    container.scrollTop += delta
    if (Math.abs(container.scrollTop - before) >= 1) record()
  }

  /** Before the keyboard comes: the field goes to the part of the page that will stay visible. */
  #preScroll(field: HTMLElement, container: HTMLElement): void {
    if (!canScroll(container)) return
    const { top, bottom } = field.getBoundingClientRect()
    const height = window.innerHeight
    const topExcess = top - PRE_SCROLL_TOP * height
    const excess = topExcess > 0 ? topExcess : bottom - PRE_SCROLL_BOTTOM * height
    if (excess >= MIN_SCROLL_PX) container.scrollTop += excess
  }
}
