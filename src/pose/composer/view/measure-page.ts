import type { Composer } from '../composer'

/** Sheets are parts of the page's height, and the phone may be lower than the window. */
export function measurePage({ root, find, cleanUps }: Composer): void {
  const controls = find('.controls')
  const measure = () => {
    root.style.setProperty('--page-height', `${root.clientHeight}px`)
    root.style.setProperty('--dock-height', `${controls?.offsetHeight ?? 0}px`)
  }
  const observer = new ResizeObserver(measure)
  observer.observe(root)
  if (controls) observer.observe(controls)
  measure()
  cleanUps.push(() => observer.disconnect())
}
