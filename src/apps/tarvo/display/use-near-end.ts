import { nextTick } from 'vue'

const NEAR_PX = 640
const MOST_PAGES = 4

interface NextPage {
  /** Changes with every page that comes. */
  mark: () => unknown
  load: () => Promise<void>
}

/** Loads on while the end of the list is near, a few pages at most, one run at a time. */
export function useNearEnd(
  scroller: () => HTMLElement | null,
  nextPage: () => NextPage | null,
): () => Promise<void> {
  let isRunning = false
  return async () => {
    if (isRunning) return
    isRunning = true
    try {
      for (let page = 0; page < MOST_PAGES; page += 1) {
        const element = scroller()
        const next = nextPage()
        if (!element || !next) return
        if (element.scrollHeight - element.scrollTop - element.clientHeight > NEAR_PX) return
        const before = next.mark()
        await next.load()
        await nextTick()
        // Nothing new came: the page failed or was dropped. The next scroll tries again.
        if (nextPage()?.mark() === before) return
      }
    } finally {
      isRunning = false
    }
  }
}
