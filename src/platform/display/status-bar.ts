/*
 * Styles the phone's bars after the page's colour scheme and, on Android, keeps `--cw-safe-top` in
 * step with the status bar. Both paths read the same navigation bar policy, and either can find
 * that an old web view already begins below the bar. From then on the inset stays zero until the
 * page is loaded again. Refusals by the phone don't reach the callers.
 */
import { addPluginListener, detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'
import { measureTopInset, type StatusBarInfo } from './android-top-inset'
import { ignoringFailure } from './native-display-mode'
import { createNavigationBarPolicy } from './navigation-bar-policy'

export interface StatusBarRuntime {
  nativeShell: boolean
  platform: string
  style: 'light-content' | 'dark-content'
}

/** The phone names a tone after the ground that it suits: DARK writes light text. */
type BarTone = 'DARK' | 'LIGHT'

interface StatusBarPlugin {
  setStyle(options: { style: BarTone }): Promise<void>
  getInfo(): Promise<StatusBarInfo>
}

interface SystemBarsPlugin {
  setStyle(options: { style: BarTone; bar?: 'StatusBar' }): Promise<void>
}

/**
 * One of these set to 'true' on the root element is enough to count the web view as old.
 */
const LEGACY_FLAGS = ['data-cw-no-color-mix', 'data-cw-no-dvh', 'data-cw-no-flex-gap']
const navigationBar = createNavigationBarPolicy()
/**
 * Set before the listener is awaited, so that overlapping calls add just one; a failed attempt
 * resets it and the next call tries again.
 */
let watchingTopClear = false
/**
 * Goes from false to true once and never back, so a later measurement can't reopen the gap at the
 * top.
 */
let safeTopForcedToZero = false

export function detectStatusBarRuntime(runtime = detectPlatformRuntime()): StatusBarRuntime {
  const dark = document.documentElement.getAttribute('data-color-scheme') === 'dark'
  return {
    nativeShell: runtime.nativeShell,
    platform: runtime.platform,
    style: dark ? 'light-content' : 'dark-content',
  }
}

export async function applyStatusBarRuntimeToDocument(runtime = detectStatusBarRuntime()): Promise<void> {
  const root = document.documentElement
  root.setAttribute('data-cw-status-bar-style', runtime.style)
  if (!runtime.nativeShell) return root.removeAttribute('data-cw-status-bar-platform')
  root.setAttribute('data-cw-status-bar-platform', runtime.platform)

  const style: BarTone = runtime.style === 'light-content' ? 'DARK' : 'LIGHT'
  const statusBar = statusBarPlugin()
  await ignoringFailure(statusBar?.setStyle({ style }))
  // The policy and the `SystemBars` plugin are used on Android alone; elsewhere the work ends with
  // the status bar.
  if (runtime.platform !== 'android') return
  const policy = await navigationBar.read()
  // Naming the bar limits the style to it. Without `bar` the style goes to all bars, which is
  // right only when the navigation bar's icons follow the page.
  const bar = policy.styleFollowsPage ? {} : ({ bar: 'StatusBar' } as const)
  await ignoringFailure(getPlugin<SystemBarsPlugin>('SystemBars').setStyle({ style, ...bar }))
  if (policy.webViewTopAlreadyClear) forceSafeTopToZero()
}

/** Puts the height of the phone's status bar into `--cw-safe-top`; answers whether it could be learnt. */
export async function applyAndroidSafeAreaInsetsToDocument(
  runtime = detectStatusBarRuntime(),
): Promise<boolean> {
  if (typeof document === 'undefined' || !runtime.nativeShell || runtime.platform !== 'android') return false
  const statusBar = statusBarPlugin()
  if (!statusBar) return false
  try {
    const legacy = isLegacyWebView()
    // Newer web views skip the question, so for them no listener is added and `topClear` is false.
    const topClear = legacy && (await learnTopClear())
    const inset = measureTopInset(await statusBar.getInfo(), {
      screenHeight: screen.height,
      innerHeight,
      crossCheck: legacy,
      topClear,
    })
    // Null means that the height couldn't be learnt, so the present inset stays and the caller
    // hears false.
    if (inset === null) return false
    // Checked after the awaits, because the phone's event may have forced the inset to zero in the
    // meantime.
    if (!safeTopForcedToZero) setSafeTop(inset, 'native-status-bar')
    return true
  } catch {
    return false // the inset that the page already has stays
  }
}

function statusBarPlugin(): StatusBarPlugin | null {
  return isPluginAvailable('StatusBar') ? getPlugin<StatusBarPlugin>('StatusBar') : null
}

/** Old web views learn only from the phone that they already begin below the status bar. */
async function learnTopClear(): Promise<boolean> {
  if (!watchingTopClear) {
    watchingTopClear = true
    // The event can come long after the first answer. It corrects the page at once and also the
    // policy, so that later reads know of it.
    await addPluginListener('NativeDisplayMode', 'webViewTopClear', () => {
      navigationBar.noteTopClear()
      forceSafeTopToZero()
    }).catch(() => (watchingTopClear = false))
  }
  return (await navigationBar.read(true)).webViewTopAlreadyClear
}

function forceSafeTopToZero(): void {
  // A newer web view keeps its measured inset even when the policy says that its top is clear.
  if (!isLegacyWebView()) return
  safeTopForcedToZero = true
  setSafeTop(0, 'native-webview-top')
}

function setSafeTop(pixels: number, source: 'native-status-bar' | 'native-webview-top'): void {
  const root = document.documentElement
  root.style.setProperty('--cw-safe-top', `${pixels}px`)
  root.setAttribute('data-cw-safe-top-source', source)
}

function isLegacyWebView(): boolean {
  return LEGACY_FLAGS.some((flag) => document.documentElement.getAttribute(flag) === 'true')
}
