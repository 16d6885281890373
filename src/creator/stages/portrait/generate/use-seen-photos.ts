/*
 * Reports a photo when at least one percent of its image is in view while the page is active and
 * the document visible. The returned function registers an image; once reported, it leaves both
 * the map and the observer, so one registration gives at most one report.
 */
import { onBeforeUnmount, watch } from 'vue'

const VISIBLE = 0.01

/** Reports each photo once the user really has it before their eyes. */
export function useSeenPhotos(active: () => boolean, onSeen: (jobId: string) => void) {
  const watched = new Map<Element, string>()
  const observer = new IntersectionObserver(
    (entries) => {
      for (const { target, intersectionRatio } of entries) {
        const isSeen = intersectionRatio >= VISIBLE && active() && document.visibilityState === 'visible'
        // An unseen image stays registered for later, unless it has left the document.
        if (!isSeen && target.isConnected) continue
        const jobId = watched.get(target)
        observer.unobserve(target)
        watched.delete(target)
        if (isSeen && jobId) onSeen(jobId)
      }
    },
    { threshold: VISIBLE },
  )

  /** What was on the screen while nobody looked counts from now on. */
  function lookAgain(): void {
    if (!active() || document.visibilityState !== 'visible') return
    for (const image of watched.keys()) {
      // Observing anew makes the observer report the present state; an image that hasn't moved
      // would otherwise cause no entry.
      observer.unobserve(image)
      if (image.isConnected) observer.observe(image)
      else watched.delete(image)
    }
  }
  document.addEventListener('visibilitychange', lookAgain)
  watch(active, lookAgain, { flush: 'post' })
  onBeforeUnmount(() => {
    observer.disconnect()
    document.removeEventListener('visibilitychange', lookAgain)
  })

  return (image: Element, jobId: string): void => {
    watched.set(image, jobId)
    observer.observe(image)
  }
}
