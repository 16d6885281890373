import { onBeforeUnmount, onMounted } from 'vue'
import { addPluginListener, detectPlatformRuntime } from './bridge'

export type ResumeReason = 'visible' | 'pageshow' | 'online' | 'native-active'
export type PauseReason = 'hidden' | 'pagehide' | 'offline' | 'native-inactive'

export interface AppLifecycleOptions {
  onResume?: (reason: ResumeReason) => void
  onPause?: (reason: PauseReason) => void
  /** Whether losing the network counts as a pause. */
  trackConnectivity?: boolean
}

/** One active-or-inactive signal for a component, from all who may report it. */
export function useAppLifecycle(options: AppLifecycleOptions): void {
  let stop = (): void => undefined
  onMounted(() => (stop = followAppLifecycle(options)))
  onBeforeUnmount(() => stop())
}

/** Returns the function that ends it. */
export function followAppLifecycle({
  onResume,
  onPause,
  trackConnectivity = true,
}: AppLifecycleOptions): () => void {
  let active = !document.hidden
  const ended = new AbortController()

  function resume(reason: ResumeReason): void {
    // The phone knows earlier than the document that the app is back.
    if (active || (document.hidden && reason !== 'native-active')) return
    active = true
    onResume?.(reason)
  }

  function pause(reason: PauseReason): void {
    if (!active) return
    active = false
    onPause?.(reason)
  }

  const listen = { passive: true, signal: ended.signal }
  document.addEventListener(
    'visibilitychange',
    () => (document.hidden ? pause('hidden') : resume('visible')),
    listen,
  )
  window.addEventListener('pageshow', () => resume('pageshow'), listen)
  window.addEventListener('pagehide', () => pause('pagehide'), listen)
  if (trackConnectivity) {
    window.addEventListener('online', () => resume('online'), listen)
    window.addEventListener('offline', () => pause('offline'), listen)
  }
  if (detectPlatformRuntime().nativeShell) {
    const follow = ({ isActive }: { isActive: boolean }) => {
      if (ended.signal.aborted) return
      if (isActive) resume('native-active')
      else pause('native-inactive')
    }
    addPluginListener('App', 'appStateChange', follow).then(
      (remove) => {
        if (ended.signal.aborted) remove()
        else ended.signal.addEventListener('abort', remove)
      },
      (error: unknown) => console.warn('[cw-lifecycle] native appStateChange listener failed', error),
    )
  }
  return () => ended.abort()
}
