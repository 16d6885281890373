/** Lets the keyboard go before its sheet does; a field on the page keeps the focus. */
export function blurInside(): void {
  const { activeElement } = document
  if (activeElement instanceof HTMLElement && activeElement.closest('.cw-bottom-sheet')) activeElement.blur()
}
