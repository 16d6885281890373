import { onScopeDispose, readonly, ref, watchEffect } from 'vue'
import { runWhenIdle } from '@/platform/when-idle'

const LONGEST_WAIT_MS = 5000

/** Turns true once the phone stands, or takes too long to: then it is time for what had to wait for it. */
export function useSettled(isStarting: () => boolean) {
  const hasSettled = ref(false)
  const settle = () => {
    hasSettled.value = true
  }
  watchEffect(() => {
    if (!isStarting()) runWhenIdle(settle)
  })
  const timer = setTimeout(settle, LONGEST_WAIT_MS)
  onScopeDispose(() => clearTimeout(timer))
  return readonly(hasSettled)
}
