const BAND_PX = 48
const MAX_SPEED = 320
const FIRST_FRAME_MS = 16
const LONGEST_FRAME_MS = 64

/** How fast a page scrolls by itself while something is dragged near its edge, in px a second; up is negative. */
export function edgeScrollSpeed(pointerY: number, edges: { top: number; bottom: number }): number {
  if (edges.bottom - edges.top <= 2 * BAND_PX) return 0
  const aboveBand = edges.top + BAND_PX - pointerY
  const belowBand = pointerY - (edges.bottom - BAND_PX)
  if (aboveBand > 0) return -MAX_SPEED * Math.min(1, aboveBand / BAND_PX)
  return belowBand > 0 ? MAX_SPEED * Math.min(1, belowBand / BAND_PX) : 0
}

/** Scrolls the container for as long as the pointer stays near one of its edges. */
export class EdgeScroller {
  private frame = 0
  private lastTime = 0
  /** Browsers round `scrollTop`; slow scrolling would stand still without the exact place. */
  private exactTop = 0

  constructor(
    private readonly container: HTMLElement | null,
    private readonly pointerY: () => number,
    private readonly onScrolled: () => void,
  ) {}

  /** To be called after each move of the pointer. */
  update(): void {
    if (this.frame || !this.container || !this.speed()) return
    this.lastTime = 0
    this.exactTop = this.container.scrollTop
    this.frame = requestAnimationFrame(this.step)
  }

  stop(): void {
    cancelAnimationFrame(this.frame)
    this.frame = 0
  }

  private speed(): number {
    return this.container ? edgeScrollSpeed(this.pointerY(), this.container.getBoundingClientRect()) : 0
  }

  private readonly step = (time: number): void => {
    this.frame = 0
    const speed = this.speed()
    if (!this.container || !speed) return
    const elapsed = this.lastTime ? Math.min(time - this.lastTime, LONGEST_FRAME_MS) : FIRST_FRAME_MS
    this.lastTime = time
    const before = this.container.scrollTop
    const lowest = this.container.scrollHeight - this.container.clientHeight
    this.exactTop = Math.min(lowest, Math.max(0, this.exactTop + (speed * elapsed) / 1000))
    this.container.scrollTop = this.exactTop
    if (this.container.scrollTop !== before) this.onScrolled()
    this.frame = requestAnimationFrame(this.step)
  }
}
