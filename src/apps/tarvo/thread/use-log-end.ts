import { nextTick, onMounted, onUnmounted } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'

const NEAR_END_PX = 48

interface LogEnd {
  log: () => HTMLElement | null | undefined
  /** Whoever writes may be looking at what they answer. */
  isWriting: () => boolean
}

/** Keeps the end of a conversation in view until the reader scrolls up, also while the keyboard takes its room. */
export function useLogEnd({ log, isWriting }: LogEnd): (isOwnSend?: boolean) => void {
  let isFollowing = true
  let top = 0
  let height = 0

  function scrollToEnd(): void {
    const element = log()
    if (element && isFollowing) element.scrollTop = element.scrollHeight
  }
  function note(): void {
    const element = log()
    if (!element) return
    const { scrollTop, scrollHeight, clientHeight } = element
    const left = scrollHeight - scrollTop - clientHeight
    if (scrollTop < top - 1 && left > 1) isFollowing = false
    else if (clientHeight === height) isFollowing = left <= NEAR_END_PX
    top = scrollTop
    height = clientHeight
  }
  const isAndroid = detectPlatformRuntime().platform === 'android'
  const observer = new ResizeObserver(() => {
    if (isAndroid || !isWriting()) scrollToEnd()
  })
  onMounted(() => {
    const element = log()
    element?.addEventListener('scroll', note, { passive: true })
    if (element) observer.observe(element)
  })
  onUnmounted(() => observer.disconnect())

  return (isOwnSend = false) => {
    if (isOwnSend) isFollowing = true
    void nextTick(() => {
      if (isOwnSend || !isWriting()) scrollToEnd()
    })
  }
}
