/** Whether the content is taller than the element, rounding aside. */
export function canScroll(element: HTMLElement): boolean {
  return element.scrollHeight > element.clientHeight + 1
}

/** Whether a finger scrolls this element vertically. */
export function isScrollable(element: HTMLElement): boolean {
  return canScroll(element) && ['auto', 'scroll', 'overlay'].includes(getComputedStyle(element).overflowY)
}
