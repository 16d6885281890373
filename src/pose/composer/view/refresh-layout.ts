import type { Composer } from '../composer'

/** Frames the couple anew once the page has its new shape. */
export function refreshLayout(composer: Composer): void {
  requestAnimationFrame(() =>
    requestAnimationFrame(() => {
      if (!composer.isDisposed) composer.app.refreshFilmView()
    }),
  )
}
