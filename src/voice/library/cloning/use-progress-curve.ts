import { onScopeDispose, type Ref } from 'vue'

export interface ProgressCurve {
  from: number
  to: number
  durationMs: number
  /** The higher, the faster it begins. */
  exponent: number
}

const TICK_MS = 200

/** Moves a bar with time, because nobody tells how far the work is. */
export function useProgressCurve(bar: Ref<number>, { rises = false }: { rises?: boolean } = {}) {
  let timer: ReturnType<typeof setInterval> | undefined

  function stop(): void {
    clearInterval(timer)
    timer = undefined
  }

  function run({ from, to, durationMs, exponent }: ProgressCurve): void {
    stop()
    const startedAt = Date.now()
    const move = (value: number) => (bar.value = rises ? Math.max(bar.value, value) : value)
    move(from)
    timer = setInterval(() => {
      const part = Math.min(1, (Date.now() - startedAt) / durationMs)
      move(from + (1 - (1 - part) ** exponent) * (to - from))
      if (part === 1) stop()
    }, TICK_MS)
  }

  onScopeDispose(stop)
  return { run, stop, isRunning: () => timer !== undefined }
}
