/*
 * Merges events of the document, the window and the phone app into alternating pause and resume
 * calls. Each reporter goes through `pause` or `resume`, which share the `active` flag and drop
 * whatever doesn't change it. The returned function ends all listening; the Vue wrapper calls it
 * before the component unmounts.
 */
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
  // The arrow function looks `stop` up at unmount; passing `stop` itself would hand over the empty
  // function from before mounting.
  onBeforeUnmount(() => stop())
}

/** Returns the function that ends it. */
export function followAppLifecycle({
  onResume,
  onPause,
  trackConnectivity = true,
}: AppLifecycleOptions): () => void {
  // The start itself isn't reported. A page that opens hidden counts as paused, so its first
  // signal can only be a resume.
  let active = !document.hidden
  let ended = false
  const removers: (() => void)[] = []

  function resume(reason: ResumeReason): void {
    // The phone knows earlier than the document that the app is back.
    if (ended || active || (document.hidden && reason !== 'native-active')) return
    active = true
    onResume?.(reason)
  }

  function pause(reason: PauseReason): void {
    // Hiding a page may bring `hidden`, `pagehide` and `native-inactive`; only the first to arrive
    // is passed on.
    if (ended || !active) return
    active = false
    onPause?.(reason)
  }

  function listen(target: EventTarget, event: string, handler: () => void): void {
    target.addEventListener(event, handler, { passive: true })
    removers.push(() => target.removeEventListener(event, handler))
  }

  listen(document, 'visibilitychange', () => (document.hidden ? pause('hidden') : resume('visible')))
  listen(window, 'pageshow', () => resume('pageshow'))
  listen(window, 'pagehide', () => pause('pagehide'))
  if (trackConnectivity) {
    listen(window, 'online', () => resume('online'))
    listen(window, 'offline', () => pause('offline'))
  }
  if (detectPlatformRuntime().nativeShell) {
    // The phone takes the listener asynchronously. If following has ended by then, `removers` is
    // already emptied, so the late remover must be called at once.
    addPluginListener<{ isActive: boolean }>('App', 'appStateChange', ({ isActive }) =>
      isActive ? resume('native-active') : pause('native-inactive'),
    ).then(
      (remove) => (ended ? remove() : removers.push(remove)),
      (error: unknown) => console.warn('[cw-lifecycle] native appStateChange listener failed', error),
    )
  }
  return () => {
    // Also silences events that arrive before a listener is gone. Emptying the list makes a second
    // call harmless.
    ended = true
    for (const remove of removers.splice(0)) remove()
  }
}
