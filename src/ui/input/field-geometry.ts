/*
 * Measures where a field, or the caret's line in a text area, stands in the window, and finds the
 * element that has to scroll to move it. The caret's line is derived from the line breaks before
 * it and the line height. A text area's own scrolling changes these edges, so it should be settled
 * before they are read for scrolling the form.
 */
import { isScrollable } from './scrollable'

/** What a field is brought into view for. */
export type AlignReason = 'focus' | 'keyboard' | 'caret'

/**
 * Smaller shifts aren't worth a scroll and are left alone.
 */
export const MIN_SCROLL_PX = 8

const NOT_TYPED_INTO = new Set(['file', 'checkbox', 'radio', 'range', 'color'])

export function isKeyboardField(target: unknown): target is HTMLElement {
  return (
    target instanceof HTMLElement &&
    target.matches('input, textarea, select, [contenteditable="true"]') &&
    !(target instanceof HTMLInputElement && NOT_TYPED_INTO.has(target.type))
  )
}

export function lineHeightOf(field: HTMLElement): number {
  const style = getComputedStyle(field)
  const lineHeight = parseFloat(style.lineHeight)
  // A bare number or a keyword isn't a length.
  if (lineHeight > 0 && style.lineHeight.endsWith('px')) return lineHeight
  // With the keyword 'normal' and a 16px font this gives 24.8; without a usable font size it gives
  // 20.
  return parseFloat(style.fontSize) * 1.55 || 20
}

const paddingTopOf = (field: HTMLElement): number => parseFloat(getComputedStyle(field).paddingTop) || 0

const lineBreaksBefore = (text: string, end: number): number => text.slice(0, end).split('\n').length - 1

/** What must be seen of the field: all of it, or the caret's line in a text area. */
export function targetEdges(field: HTMLElement, reason: AlignReason): { top: number; bottom: number } {
  const { top, bottom } = field.getBoundingClientRect()
  if (reason !== 'caret' || !(field instanceof HTMLTextAreaElement)) return { top, bottom }
  const lineHeight = lineHeightOf(field)
  const lines = lineBreaksBefore(field.value, field.selectionEnd) + 1
  // With top 100, padding 10, line height 20 and the caret in the second line of an unscrolled
  // field, the line reaches from 130 to 150.
  const caretBottom = top + paddingTopOf(field) + lines * lineHeight - field.scrollTop
  return { top: caretBottom - lineHeight, bottom: caretBottom }
}

/** Scrolls a text area's own content so that the caret's line shows. */
export function keepCaretInside(field: HTMLTextAreaElement, mayScrollUp: boolean): void {
  const lineHeight = lineHeightOf(field)
  const paddingTop = paddingTopOf(field)
  const lines = lineBreaksBefore(field.value, field.selectionStart)
  const caretTop = paddingTop + lines * lineHeight - field.scrollTop
  // Keeps one and a half lines free under the caret's line. With a height of 100, lines of 20 and
  // the caret's top at 70, it is 20 too low.
  const below = caretTop + lineHeight - (field.clientHeight - 1.5 * lineHeight)
  const above = paddingTop - caretTop
  if (below > 0) {
    if (below >= MIN_SCROLL_PX) field.scrollTop += below
  } else if (mayScrollUp && above >= MIN_SCROLL_PX) {
    field.scrollTop = Math.max(0, field.scrollTop - above)
  }
}

export function scrollContainerOf(
  field: HTMLElement,
  scope: HTMLElement | null | undefined,
  scroller: HTMLElement | null | undefined,
): HTMLElement | null {
  // The given scroller wins if it holds the field; otherwise the nearest scrollable ancestor
  // inside the scope, and at last the scope itself.
  if (scroller?.contains(field)) return scroller
  if (!scope) return null
  for (let at = field.parentElement; at && at !== scope && scope.contains(at); at = at.parentElement) {
    if (isScrollable(at)) return at
  }
  return scope
}
