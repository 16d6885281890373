/**
 * Judges whether an element is presentable, and repeats such a test over time. The watch looks at
 * once, then at the next frame or after the first pause, and after that with pauses that double up
 * to a limit. Passing `timeoutMs` only calls `onTimeout`, once, and the looks go on; `stopAfterMs`
 * ends them. Reports count the immediate look as the first attempt.
 */
export interface ProbeReport {
  attempts: number
  waitedMs: number
}

export interface SurfaceWatchOptions {
  intervalMs?: number
  maxIntervalMs?: number
  timeoutMs?: number
  stopAfterMs?: number
  onTimeout?: (report: ProbeReport) => void
}

export interface SurfaceWatch {
  cancel(): void
}

const USABLE = 'button, input, a, img, svg, [role]'

/** Whether an element shows something that a person can see or use. */
export function isPresentableSurface(element: Element | null | undefined): boolean {
  if (!element) return false
  const { width, height } = element.getBoundingClientRect()
  if (width <= 0 || height <= 0) return false
  return element.querySelector(USABLE) !== null || (element.textContent ?? '').trim() !== ''
}

/** Repeats a test with growing pauses until it passes, time runs out or the watch is cancelled. */
export function watchForPresentableSurface(
  isPresented: () => boolean,
  onPresented: (report: ProbeReport) => void,
  options: SurfaceWatchOptions = {},
): SurfaceWatch {
  const { maxIntervalMs = 1000, timeoutMs = 30_000, stopAfterMs = 120_000, onTimeout } = options
  if (isPresented()) {
    // Called before the function returns, so the caller has no watch in hand yet.
    onPresented({ attempts: 1, waitedMs: 0 })
    return { cancel() {} }
  }
  if (typeof window === 'undefined') return { cancel() {} }

  const startedAt = performance.now()
  const hasFrames = typeof requestAnimationFrame === 'function'
  let interval = options.intervalMs ?? 200
  let attempts = 1
  let timedOut = false
  let ended = false
  // Runs beside the frame request, since a page in the background may get no frames.
  let timer = setTimeout(probe, interval)
  const frame = hasFrames ? requestAnimationFrame(probe) : 0

  function end(): void {
    ended = true
    clearTimeout(timer)
    if (hasFrames) cancelAnimationFrame(frame)
  }

  function probe(): void {
    if (ended) return
    // Frame and timer may both lead here; clearing the timer keeps a single chain of looks.
    clearTimeout(timer)
    const report = { attempts: ++attempts, waitedMs: performance.now() - startedAt }
    if (isPresented()) {
      end()
      onPresented(report)
      return
    }
    if (!timedOut && report.waitedMs >= timeoutMs) {
      timedOut = true
      onTimeout?.(report)
    }
    // `onTimeout` may have cancelled the watch; without this check another timer would be set.
    if (ended) return
    if (report.waitedMs >= stopAfterMs) return end()
    interval = Math.min(interval * 2, maxIntervalMs)
    timer = setTimeout(probe, interval)
  }

  return { cancel: end }
}
