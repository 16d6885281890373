/** The page below comes along by this part of the width, as it does when a page slides. */
const PARALLAX = 0.24
/** How much of the scrim lies on it at first. */
const DIM = 0.4
const SETTLE = 'cubic-bezier(0.32, 0.72, 0, 1)'
/** How steeply that curve begins: so a page goes on as fast as the finger moved it. */
const SETTLE_START = 0.72 / 0.32
const LONGEST_MS = 320
const SHORTEST_MS = 180

interface Parts {
  page: HTMLElement
  /** The page below may be drawn a moment later. */
  findBelow: () => HTMLElement | null
  shade: HTMLElement
}

export interface MovingPage {
  /** Puts the page this many pixels to the right. */
  follow: (distance: number) => void
  /** Moves it from where it is, and tells when it has come to rest there. */
  glide: (to: 'away' | 'back') => Promise<void>
  /** Leaves no trace of the movement. */
  reset: () => void
}

/** Moves a page sideways over the one below it, without a word to the components in them. */
export function createMovingPage({ page, findBelow, shade }: Parts): MovingPage {
  const width = page.clientWidth || 1
  let below: HTMLElement | null = null
  let animations: Animation[] = []
  let last = { part: 0, at: performance.now(), speed: 0 }
  page.dataset.swiped = ''

  const looks = (part: number): [HTMLElement | null, { transform?: string; opacity?: string }][] => [
    [page, { transform: `translateX(${part * 100}%)` }],
    [(below ??= findBelow()), { transform: `translateX(${(part - 1) * PARALLAX * 100}%)` }],
    [shade, { opacity: String((1 - part) * DIM) }],
  ]
  const put = (part: number): void =>
    looks(part).forEach(([element, look]) => Object.assign(element?.style ?? {}, look))
  const stop = (): void => animations.splice(0).forEach((animation) => animation.cancel())
  const seenPart = (): number => new DOMMatrix(getComputedStyle(page).transform).e / width

  return {
    follow(distance) {
      const part = Math.min(1, distance / width)
      const at = performance.now()
      last = { part, at, speed: Math.abs(part - last.part) / Math.max(1, at - last.at) }
      put(part)
    },
    async glide(to) {
      const from = seenPart()
      const target = to === 'away' ? 1 : 0
      const speed = performance.now() - last.at < 60 ? last.speed : 0
      const asFastAsFinger = speed ? (Math.abs(target - from) * SETTLE_START) / speed : LONGEST_MS
      const duration = Math.min(LONGEST_MS, Math.max(SHORTEST_MS, asFastAsFinger))
      stop()
      const before = looks(from)
      put(target)
      animations = looks(target).flatMap(([element, look], index) =>
        element ? [element.animate([before[index]![1], look], { duration, easing: SETTLE })] : [],
      )
      await new Promise((resolve) => animations[0]?.addEventListener('finish', resolve))
    },
    reset() {
      stop()
      delete page.dataset.swiped
      for (const element of [page, below, shade]) {
        element?.style.removeProperty('transform')
        element?.style.removeProperty('opacity')
      }
    },
  }
}
