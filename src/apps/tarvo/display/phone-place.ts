/** An element's box counted from the edges of the phone, which is smaller than a wide window. */
export function phonePlaceOf(element: Element): DOMRect {
  const { left, top, width, height } = element.getBoundingClientRect()
  const phone = document.body.getBoundingClientRect()
  return new DOMRect(left - phone.left, top - phone.top, width, height)
}
