import { loadLegacyAndroidStylesIfNeeded } from '@/platform/startup/legacy-android-styles'

let prepared: Promise<void> | null = null

/** The recovery surface needs no stylesheet; what comes after it does. One load for all who ask. */
export function prepareStyles(): Promise<void> {
  return (prepared ??= load())
}

async function load(): Promise<void> {
  await import('@/ui/styles/tokens.css')
  const { cwNativeShell, cwPlatform } = document.documentElement.dataset
  if (cwNativeShell === 'true' && cwPlatform === 'android') {
    const { applyAndroidSafeAreaInsetsToDocument } = await import('@/platform/display/status-bar')
    await applyAndroidSafeAreaInsetsToDocument()
  }
  await loadLegacyAndroidStylesIfNeeded()
  await import('./global-styles')
}
