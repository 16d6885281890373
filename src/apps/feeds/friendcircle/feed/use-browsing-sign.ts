import { computed, onScopeDispose, ref } from 'vue'

const LASTS_MS = 10_000
const FADES_MS = 800

/** "Somebody is looking at your posts": for a while after something that characters may answer. */
export function useBrowsingSign() {
  const now = ref(Date.now())
  const until = ref(0)
  let start: ReturnType<typeof setTimeout> | undefined
  const clock = setInterval(() => (now.value = Date.now()), 500)
  const isOn = computed(() => now.value < until.value)

  function on(): void {
    clearTimeout(start)
    now.value = Date.now()
    until.value = Math.max(until.value, now.value + LASTS_MS)
  }

  /** Nobody looks the moment a post is out. */
  function onSoon(): void {
    if (isOn.value) return on()
    clearTimeout(start)
    start = setTimeout(on, 1200 + Math.random() * 2300)
  }

  function off(): void {
    clearTimeout(start)
    until.value = Math.min(until.value, Date.now() + FADES_MS)
  }

  onScopeDispose(() => {
    clearInterval(clock)
    clearTimeout(start)
  })
  return { isOn, on, onSoon, off }
}
