import { shallowRef, watch } from 'vue'
import { brightnessBehind } from '@/characters/life/data/background-tone'
import type { WidgetTextTone } from '@/characters/life/data/widget-background'

/** Where the apps' names stand. */
const NAMES = { x: 3, y: 18, width: 58, height: 32 }
/** Small names need more than large ones: on a middling ground they are white with a shadow. */
const BRIGHT = 0.7

async function toneOf(url: string): Promise<WidgetTextTone> {
  const picture = new Image()
  picture.crossOrigin = 'anonymous'
  picture.src = url
  try {
    await picture.decode()
    return (brightnessBehind(picture, NAMES) ?? 0) > BRIGHT ? 'dark' : 'light'
  } catch {
    return 'light' // a store may keep its pictures from being read: white with a shadow suits most
  }
}

/** In which tone names can be read on the wallpaper; null without one. */
export function useWallpaperTone(wallpaperUrl: () => string | null) {
  const tone = shallowRef<WidgetTextTone | null>(null)
  watch(
    wallpaperUrl,
    async (url) => {
      const measured = url ? await toneOf(url) : null
      if (url === wallpaperUrl()) tone.value = measured
    },
    { immediate: true },
  )
  return tone
}
