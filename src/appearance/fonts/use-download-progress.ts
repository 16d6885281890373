import { onScopeDispose, ref } from 'vue'

const DONE_MS = 160

/** A font's download says nothing of itself; the ring goes on until it is there. */
export function useDownloadProgress() {
  const id = ref('')
  const percent = ref(0)
  let frame = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  function stop(): void {
    cancelAnimationFrame(frame)
    clearTimeout(timer)
    id.value = ''
    percent.value = 0
  }

  function start(fontId: string): void {
    stop()
    id.value = fontId
    const startedAt = performance.now()
    const tick = (now: number): void => {
      percent.value = 90 * (1 - Math.exp(-Math.max(0, now - startedAt) / 550))
      frame = requestAnimationFrame(tick)
    }
    frame = requestAnimationFrame(tick)
  }

  /** The full ring is seen for a moment. */
  function finish(): void {
    cancelAnimationFrame(frame)
    percent.value = 100
    timer = setTimeout(stop, DONE_MS)
  }

  onScopeDispose(stop)
  return { id, percent, start, finish, stop }
}
