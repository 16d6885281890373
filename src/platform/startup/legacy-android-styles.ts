const LEGACY_FLAGS = ['cwNoColorMix', 'cwNoDvh', 'cwNoFlexGap']

let loading: Promise<unknown> | null = null

/** Fixed colours, heights and margins for web views that can't compute them; null where none is needed. */
export function loadLegacyAndroidStylesIfNeeded(): Promise<unknown> | null {
  if (typeof document === 'undefined') return null
  const { dataset } = document.documentElement
  const needed =
    dataset.cwNativeShell === 'true' &&
    dataset.cwPlatform === 'android' &&
    LEGACY_FLAGS.some((flag) => dataset[flag] === 'true')
  return needed ? (loading ??= import('./legacy-android.css')) : null
}
