import { onScopeDispose, readonly, ref, watch, type Ref } from 'vue'

interface WaitCallbacks {
  onArrived?: () => void
  onTimeout?: () => void
}

interface VersionWaitOptions {
  timeoutMs?: number
  /** The counter moved while nobody waited. */
  onNews?: () => void
}

/** How long the server may write. */
export const GENERATION_MS = 300_000

/** Waits for what the server is writing: it tells by a counter, which moves once the content is stored. */
export function useVersionWait(
  counter: Readonly<Ref<number>>,
  { timeoutMs = 30_000, onNews }: VersionWaitOptions = {},
) {
  const isWaiting = ref(false)
  let callbacks: WaitCallbacks = {}
  let timer: ReturnType<typeof setTimeout> | undefined
  let hasEnded = false

  /** Ends the wait and gives back whom to tell. */
  function take(): WaitCallbacks {
    const ended = callbacks
    finish()
    return ended
  }

  function finish(): void {
    clearTimeout(timer)
    callbacks = {}
    isWaiting.value = false
  }

  function start(next: WaitCallbacks = {}): void {
    finish()
    // Whoever left the page while something was sent waits for nothing.
    if (hasEnded) return
    callbacks = next
    isWaiting.value = true
    timer = setTimeout(() => take().onTimeout?.(), timeoutMs)
  }

  watch(counter, () => {
    if (isWaiting.value) take().onArrived?.()
    else onNews?.()
  })
  onScopeDispose(() => {
    hasEnded = true
    finish()
  })
  return { isWaiting: readonly(isWaiting), start, finish }
}
