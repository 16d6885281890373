/** Where the phone stands in its window: all of it on a phone, the middle of a wide one. */
export function phoneEdges(): { left: number; right: number; top: number } {
  const { left, right, top, width } = document.body.getBoundingClientRect()
  return width ? { left, right, top } : { left: 0, right: window.innerWidth, top: 0 }
}
