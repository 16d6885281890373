import { onScopeDispose } from 'vue'

export interface Timer {
  /** Takes the place of the work that still waits. */
  start: (ms: number, work: () => void) => void
  stop: () => void
}

/** One piece of work that may wait; it ends with the scope that began it. */
export function useTimer(): Timer {
  let id: ReturnType<typeof setTimeout> | undefined
  const stop = () => clearTimeout(id)
  onScopeDispose(stop)
  return {
    stop,
    start(ms, work) {
      stop()
      id = setTimeout(work, ms)
    },
  }
}
