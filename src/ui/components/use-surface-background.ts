/*
 * Follows the asked wallpaper url and decides which url a page shows and whether it is visible. A
 * url known as decoded appears at once; for another, the picture in view is held, or the layer
 * hidden, until decode answers. A counter of changes voids late answers. The picture's own load
 * and error events can also show or hide it.
 */
import { onBeforeUnmount, onMounted, ref, watch } from 'vue'
import type { Ref } from 'vue'
import { logSurfaceBackground, shortenForLog } from './surface-background-log'

/** What is known of pictures that were decoded before, on any page. */
export interface DecodedImages {
  isDecoded: (url: string) => boolean
  markDecoded: (url: string) => void
  forget: (url: string) => void
  /** Resolves false when the picture can't be shown. */
  decode: (url: string) => Promise<boolean>
}

export interface SurfaceBackground {
  shownUrl: Readonly<Ref<string>>
  isVisible: Readonly<Ref<boolean>>
  /** For the picture's own events. */
  loaded: (url: string) => void
  failed: (url: string) => void
}

/** Swaps a wallpaper only once the next one is decoded, so that a page never flashes. */
export function useSurfaceBackground(asked: () => string, images: DecodedImages): SurfaceBackground {
  const shownUrl = ref('')
  const isVisible = ref(false)
  const id = `sbg-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 6).padEnd(4, '0')}`
  let changes = 0

  const log = (event: string, url?: string, fields?: Record<string, string>): void =>
    logSurfaceBackground(event, { id, url: url === undefined ? undefined : shortenForLog(url), ...fields })
  const isAsked = (url: string): boolean => asked().trim() === url

  function show(url: string, reason: string): void {
    shownUrl.value = url
    isVisible.value = true
    images.markDecoded(url)
    log('show', url, { reason })
  }

  async function change(url: string): Promise<void> {
    const own = ++changes
    if (!url || images.isDecoded(url)) {
      log('url', url, { path: url ? 'instant_paint_ready' : 'clear' })
      if (url) return show(url, 'paint_ready')
      shownUrl.value = ''
      isVisible.value = false
      return
    }
    // Only a different picture in view can be held. Otherwise the new url is set while hidden, and
    // its load event may show it before decode answers.
    const holds = isVisible.value && shownUrl.value !== url
    log('url', url, { path: holds ? 'hold_prev_await' : 'hide_await' })
    if (!holds) {
      shownUrl.value = url
      isVisible.value = false
    }
    const decoded = await images.decode(url)
    // The counter misses a url that has changed while the watcher has yet to run, so the asked url
    // is compared as well.
    if (own !== changes || !isAsked(url)) log('await_stale', url)
    else if (!decoded) log('await_fail', url)
    else show(url, holds ? 'await_swap' : 'await_first')
  }

  watch(() => asked().trim(), change, { immediate: true })
  onMounted(() => log('mounted'))
  onBeforeUnmount(() => {
    // Makes a decode still under way stale, so it shows and marks nothing after the unmount.
    changes++
    log('unmount')
  })

  return {
    shownUrl,
    isVisible,
    loaded: (url) => {
      if (isAsked(url) && !isVisible.value) show(url, 'img_load')
    },
    failed: (url) => {
      log('img_error', url)
      if (!isAsked(url)) return
      // Once forgotten, the url has to be decoded again the next time it is asked for.
      images.forget(url)
      isVisible.value = false
    },
  }
}
