import { queryInQualityRoot } from '@/pose/composer/quality/quality-root'

const RAMP_MS = 60_000
const RAMP_TOP = 90
const FINISH_MS = 300

/** The layer that covers the composer while a photo is being made. Nobody knows how far it is, so it slows down. */
export function createPhotoProgress() {
  const layer = queryInQualityRoot('#photo-loading')
  const card = layer?.querySelector('[role=status]')
  const fill = queryInQualityRoot('#photo-loading-bar-fill')
  const label = queryInQualityRoot('#photo-loading-pct')
  let percent = 0
  let frame = 0
  let isOver = false
  let settleFinish: (() => void) | undefined

  function paint(value: number): void {
    percent = Math.min(100, Math.max(0, value))
    const rounded = String(Math.round(percent))
    if (fill) fill.style.width = `${percent}%`
    if (label) label.textContent = `${rounded}%`
    card?.setAttribute('aria-valuenow', rounded)
  }

  function stop(): void {
    cancelAnimationFrame(frame)
    frame = 0
    settleFinish?.()
    settleFinish = undefined
  }

  /** Paints what `at` gives for the share of the time that has passed. */
  function run(ms: number, at: (share: number) => number, onEnd: () => void): void {
    const start = performance.now()
    const step = (): void => {
      const share = Math.min(1, Math.max(0, performance.now() - start) / ms)
      paint(at(share))
      if (share < 1) frame = requestAnimationFrame(step)
      else onEnd()
    }
    frame = requestAnimationFrame(step)
  }

  return {
    paint,
    stop,
    get: () => percent,
    isShown: () => Boolean(layer && !layer.hidden),
    show(): void {
      stop()
      paint(0)
      run(RAMP_MS, (share) => RAMP_TOP * (1 - (1 - share) ** 3), stop)
      if (layer) layer.hidden = false
    },
    hide(): void {
      stop()
      if (layer) layer.hidden = true
    },
    /** Resolves when the bar is full, or when something else has taken over. */
    finish(): Promise<void> {
      stop()
      if (isOver) return Promise.resolve()
      const from = percent
      return new Promise((resolve) => {
        settleFinish = resolve
        run(FINISH_MS, (share) => from + (100 - from) * (1 - (1 - share) ** 2), stop)
      })
    },
    release(): void {
      isOver = true
      stop()
    },
  }
}

export type PhotoProgress = ReturnType<typeof createPhotoProgress>
