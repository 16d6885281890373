/*
 * Drives the percentage of a progress bar from animation frames. It climbs along an ease-out curve
 * towards 92 while the answer is awaited, then runs from wherever it stands to 100. Both
 * animations share one frame handle, so starting either cancels the other, and disposal of the
 * owner's scope cancels whichever is running.
 */
import { onScopeDispose, readonly, ref } from 'vue'

const RISE_MS = 30_000
const REST = 92
const FINISH_MS = 500

/**
 * Half the time gives three quarters of the way: 1 - 0.5² = 0.75. Shares above 1 count as 1.
 */
const easeOut = (share: number): number => 1 - (1 - Math.min(1, share)) ** 2

/** Fast at first, and at rest below the end until the answer is there. */
export const completionProgressAt = (elapsedMs: number): number =>
  Number.isFinite(elapsedMs) && elapsedMs > 0 ? REST * easeOut(elapsedMs / RISE_MS) : 0

export function useCompletionProgress() {
  const progress = ref(0)
  let frame = 0
  let giveUp: (() => void) | null = null

  function stop(): void {
    cancelAnimationFrame(frame)
    frame = 0
    giveUp?.()
    giveUp = null
  }

  function start(): void {
    stop()
    const begun = performance.now()
    progress.value = 0
    const step = (): void => {
      progress.value = completionProgressAt(performance.now() - begun)
      frame = requestAnimationFrame(step)
    }
    frame = requestAnimationFrame(step)
  }

  /** To the end; false when something stopped it. */
  function finish(): Promise<boolean> {
    stop()
    const begun = performance.now()
    const from = progress.value
    return new Promise((resolve) => {
      // stop() calls this, so a finish that is cut short resolves with false instead of leaving
      // its caller waiting.
      giveUp = () => resolve(false)
      const step = (): void => {
        const share = (performance.now() - begun) / FINISH_MS
        progress.value = from + (100 - from) * easeOut(share)
        if (share < 1) frame = requestAnimationFrame(step)
        else {
          giveUp = null
          frame = 0
          resolve(true)
        }
      }
      frame = requestAnimationFrame(step)
    })
  }

  onScopeDispose(stop)
  return { progress: readonly(progress), isRunning: () => frame !== 0, start, stop, finish }
}
