/*
 * Leads the Android back button to whoever can use the press: the newest overlay, the page's inner
 * step, the page history, and last the app's minimizing. Overlays register themselves on a shared
 * stack, while the page's callbacks come with the installation. A counter tells the current
 * installation from former ones, since the phone confirms listeners only later.
 */
import { addPluginListener, detectPlatformRuntime, getPlugin, type PlatformRuntime } from './bridge'

interface AppPlugin {
  minimizeApp(): Promise<void>
}

/** Answers true when it closed something. */
export type BackHandler = () => boolean

export interface BackNavigation {
  tryHandleInnerBack: BackHandler
  canGoBack: () => boolean
  goBack: () => void
}

/**
 * Ordered from oldest to newest.
 */
const overlays: BackHandler[] = []
/**
 * Grows with each uninstall, and thus with each install, which uninstalls first.
 */
let installation = 0
let installed = false
let removeListener: (() => void) | null = null

export function isAndroidNativeRuntime({ nativeShell, platform }: PlatformRuntime): boolean {
  return nativeShell && platform === 'android'
}

/** For as long as an overlay is open. Returns the function that takes the handler away again. */
export function registerOverlayBackHandler(handler: BackHandler): () => void {
  overlays.push(handler)
  return () => {
    // Looked up at removal, since overlays may close in another order. A second call finds
    // nothing, unless the same function was registered more than once.
    const at = overlays.lastIndexOf(handler)
    if (at >= 0) overlays.splice(at, 1)
  }
}

/** The one listener of the phone's back button. */
export function installAndroidBackHandler(
  tryHandleInnerBack: BackNavigation['tryHandleInnerBack'],
  canGoBack: BackNavigation['canGoBack'],
  goBack: BackNavigation['goBack'],
): void {
  if (!isAndroidNativeRuntime(detectPlatformRuntime())) return
  uninstallAndroidBackHandler()
  installed = true
  const own = installation
  const press = () => {
    if (own === installation) pressBack({ tryHandleInnerBack, canGoBack, goBack })
  }
  addPluginListener('App', 'backButton', press).then(
    (remove) => {
      // Installed twice in a row from 0, the first has `own` 1 and the second 2. When the phone
      // confirms the first, the counter is 2, so that listener is removed at once.
      if (own === installation) removeListener = remove
      else remove()
    },
    (error: unknown) => console.debug('[cw-back] no back button', error),
  )
}

export function uninstallAndroidBackHandler(): void {
  installation++
  installed = false
  removeListener?.()
  removeListener = null
}

export function isAndroidBackHandlerInstalled(): boolean {
  return installed
}

/**
 * Asks a reversed copy, because a handler may take itself off the stack while it runs. A handler
 * that answers false passes the press on to the next older one.
 */
function pressBack({ tryHandleInnerBack, canGoBack, goBack }: BackNavigation): void {
  if (
    overlays
      .slice()
      .reverse()
      .some((handler) => handler()) ||
    tryHandleInnerBack()
  )
    return
  if (canGoBack()) return goBack()
  getPlugin<AppPlugin>('App')
    .minimizeApp()
    .catch((error: unknown) => console.debug('[cw-back] the app stays in front', error))
}
