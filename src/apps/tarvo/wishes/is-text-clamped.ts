/** Whether lines are missing, found out by a copy that shows them all. */
export function isTextClamped(element: HTMLElement): boolean {
  const { width, height } = element.getBoundingClientRect()
  if (!width) return false
  const copy = element.cloneNode(true) as HTMLElement
  copy.setAttribute('aria-hidden', 'true')
  copy.removeAttribute('data-wish-text')
  copy.style.cssText = `display:block;position:absolute;visibility:hidden;width:${width}px;-webkit-line-clamp:none`
  element.after(copy)
  const isLonger = copy.getBoundingClientRect().height > height + 1
  copy.remove()
  return isLonger
}
