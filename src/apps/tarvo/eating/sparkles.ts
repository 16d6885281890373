/*
 * Adds lights to the eating film and measures how fast the phone draws. releaseSparkles places its
 * dots from the film's box and lets each remove itself after its flight; measureFrameRate works
 * apart from it.
 */
import { phonePlaceOf } from '../display/phone-place'

const COUNT = 7

/** Little lights that rise from the mouth of the film. */
export function releaseSparkles(root: HTMLElement, film: HTMLElement): void {
  const place = phonePlaceOf(film)
  const r = Math.random
  for (let n = 0; n < COUNT; n += 1) {
    const dot = document.createElement('span')
    const size = 6 + 6 * r()
    // A film 300 px wide at left 0 gets its dots between 90 and 210 px. The opacity of 0 hides a
    // dot during its delay and after its flight.
    dot.style.cssText = `position:fixed;left:${place.left + place.width * (0.3 + 0.4 * r())}px;top:${
      place.top + place.height * (0.64 + 0.07 * r())
    }px;width:${size}px;height:${size}px;border-radius:50%;background:#ffd45c;pointer-events:none;opacity:0`
    root.append(dot)
    const drift = (r() - 0.5) * 50
    const flight = dot.animate(
      [
        { transform: 'scale(0.4)', opacity: 0 },
        { transform: `translate(${drift / 2}px, -30px) scale(1)`, opacity: 0.95, offset: 0.3 },
        { transform: `translate(${drift}px, ${-80 - 50 * r()}px) scale(0.6)`, opacity: 0 },
      ],
      { duration: 1000 + 500 * r(), delay: 200 * r(), easing: 'ease-out' },
    )
    flight.onfinish = () => dot.remove()
  }
}

/** How many frames a second the phone draws right now. */
export function measureFrameRate(isWanted: () => boolean, ms = 700): Promise<number> {
  return new Promise((resolve) => {
    const start = performance.now()
    let frames = 0
    const count = (now: number): void => {
      frames += 1
      const passed = now - start
      // 42 frames in 700 ms give 60. When no longer wanted, it resolves early with the rate so
      // far; the lower bound of 1 avoids dividing by zero.
      if (passed >= ms || !isWanted()) resolve((frames * 1000) / Math.max(passed, 1))
      else requestAnimationFrame(count)
    }
    requestAnimationFrame(count)
  })
}
