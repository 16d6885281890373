/**
 * Draws a grey panel with rows of blank keys and slides it in and out at the bottom of the page.
 * Everything is built once, from nested boxes, and starts shifted down by its own height, out of
 * view. The caller gets the height and one method that moves the panel either way.
 */
const HEIGHT = 336
const KEYS_PER_ROW = [10, 9, 9, 4]

function box(style: Partial<CSSStyleDeclaration>, children: HTMLElement[] = []): HTMLElement {
  const element = document.createElement('div')
  Object.assign(element.style, style)
  element.append(...children)
  return element
}

/** The picture of a keyboard over the lower part of the page. Taps go through it. */
export function createDrawnKeyboard() {
  const key = (): HTMLElement =>
    box({
      flex: '1',
      borderRadius: '6px',
      background: 'rgb(255 255 255 / 72%)',
      boxShadow: '0 1px rgb(0 0 0 / 25%)',
    })
  // The second row is inset by 18px on both sides, so its 9 keys stand staggered under the 10
  // above.
  const rows = KEYS_PER_ROW.map((count, row) =>
    box(
      { display: 'flex', gap: '6px', height: '44px', margin: `0 ${row === 1 ? 18 : 0}px` },
      Array.from({ length: count }, key),
    ),
  )
  const panel = box(
    {
      position: 'fixed',
      zIndex: '2147483647',
      inset: 'auto 0 0',
      display: 'grid',
      alignContent: 'start',
      gap: '12px',
      height: `${HEIGHT}px`,
      padding: '12px 4px',
      background: '#c3c6cd',
      pointerEvents: 'none',
      transform: 'translateY(100%)',
    },
    rows,
  )
  panel.ariaHidden = 'true'

  return {
    height: HEIGHT,
    move(up: boolean, ms: number): void {
      // The panel joins the page at the first move, so creating the keyboard needs no body yet.
      if (!panel.isConnected) document.body.append(panel)
      panel.animate(
        { transform: up ? 'translateY(0)' : 'translateY(100%)' },
        { duration: ms, easing: 'ease-out', fill: 'forwards' },
      )
    },
  }
}
