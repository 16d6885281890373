/*
 * Counts seconds down to zero; a new start replaces the running interval, and the end of the
 * surrounding scope stops it.
 */
import { onScopeDispose, readonly, ref } from 'vue'

export function useCountdown() {
  const seconds = ref(0)
  let timer: ReturnType<typeof setInterval> | undefined

  function start(from: number): void {
    clearInterval(timer)
    seconds.value = from
    timer = setInterval(() => {
      seconds.value -= 1
      if (seconds.value <= 0) clearInterval(timer)
    }, 1000)
  }

  onScopeDispose(() => clearInterval(timer))
  return { seconds: readonly(seconds), start }
}
