import { clientBuildId } from '@/platform/build-id'

const LEGACY_FLAGS = ['cwNoColorMix', 'cwNoDvh', 'cwNoFlexGap', 'cwNoRatio', 'cwNoTranslate']

let loading: Promise<void> | null = null

/** The stylesheet that the build writes for old Android web views; null where none is needed. */
export function loadLegacyAndroidStylesIfNeeded(): Promise<void> | null {
  if (typeof document === 'undefined') return null
  const { dataset } = document.documentElement
  const needed =
    dataset.cwNativeShell === 'true' &&
    dataset.cwPlatform === 'android' &&
    LEGACY_FLAGS.some((flag) => dataset[flag] === 'true')
  return needed ? (loading ??= load()) : null
}

function load(): Promise<void> {
  return new Promise((resolve) => {
    const link = document.createElement('link')
    link.rel = 'stylesheet'
    link.href = `${import.meta.env.BASE_URL}legacy-android.css?${clientBuildId}`
    link.onload = () => resolve()
    link.onerror = () => {
      console.warn('[cw-startup] legacy styles missing')
      resolve() // a page with uneven gaps is better than none
    }
    document.head.append(link)
  })
}
