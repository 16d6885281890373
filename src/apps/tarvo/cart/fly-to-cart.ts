/*
 * Animates a dot from one element to another and then calls back. The path is split over two
 * nested elements: the outer moves sideways at an even pace, the inner moves vertically with its
 * own easing, and together they draw a curve. With reduced motion or no window the callback runs
 * at once.
 */
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import { phonePlaceOf } from '../display/phone-place'

const SIZE = 14
const FLIGHT_MS = 520
const LONGEST_MS = 640

/** A dot rises from the tapped button and drops into the cart; `onDone` is called once, whatever happens. */
export function flyToCart(from: Element, to: Element, onDone: () => void = () => undefined): void {
  if (typeof window === 'undefined' || prefersReducedMotion()) return onDone()
  const [start, end] = [centreOf(from), centreOf(to)]

  const layer = document.createElement('div')
  layer.style.cssText = `position:fixed;left:${start.x - SIZE / 2}px;top:${start.y - SIZE / 2}px;width:${SIZE}px;height:${SIZE}px;z-index:9999;pointer-events:none`
  const dot = document.createElement('div')
  dot.style.cssText =
    'width:100%;height:100%;border-radius:50%;background:#ffd100;box-shadow:0 2px 6px rgb(60 42 36 / 24%)'
  layer.append(dot)
  document.body.append(layer)

  let isDone = false
  // Both the animation's end and the timer lead here; the flag lets only the first through.
  const finish = (): void => {
    if (isDone) return
    isDone = true
    clearTimeout(timer)
    layer.remove()
    onDone()
  }
  // Longer than the flight of 520 ms, so it matters only if the finish event doesn't come.
  const timer = setTimeout(finish, LONGEST_MS)
  const timing = { duration: FLIGHT_MS, fill: 'forwards' } as const
  layer.animate([{ transform: 'none' }, { transform: `translateX(${end.x - start.x}px)` }], timing)
  // The negative control point makes the easing run backwards first, which lifts the dot before it
  // drops to a lower target.
  const drop = dot.animate(
    [
      { transform: 'none', opacity: 1 },
      { transform: `translateY(${end.y - start.y}px) scale(0.55)`, opacity: 0.9 },
    ],
    { ...timing, easing: 'cubic-bezier(0.5, -0.6, 0.9, 0.5)' },
  )
  drop.onfinish = finish
}

function centreOf(element: Element): { x: number; y: number } {
  const { left, top, width, height } = phonePlaceOf(element)
  return { x: left + width / 2, y: top + height / 2 }
}
