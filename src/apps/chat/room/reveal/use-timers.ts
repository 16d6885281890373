import { onScopeDispose } from 'vue'

/** Work for later; all of it ends together, at the latest with the scope that began it. */
export function useTimers() {
  const timers = new Set<ReturnType<typeof setTimeout>>()

  function clear(): void {
    timers.forEach(clearTimeout)
    timers.clear()
  }
  onScopeDispose(clear)

  return {
    clear,
    after(ms: number, work: () => void): void {
      const timer = setTimeout(
        () => {
          timers.delete(timer)
          work()
        },
        Math.max(0, ms),
      )
      timers.add(timer)
    },
  }
}
