import { addPluginListener, detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { Listeners } from './listeners'

interface AppPlugin {
  getState(): Promise<{ isActive: boolean }>
}

const listeners = new Listeners<[boolean]>()
let visible = true
let reported = false
let installed = false

/** Whether the app is in front. */
export function isPageVisible(): boolean {
  return visible
}

export function onPageVisibilityChange(listener: (visible: boolean) => void): () => void {
  return listeners.add(listener)
}

/** Listeners hear the first report, and then every change. */
export function setPageVisible(next: boolean): void {
  const isNews = !reported || next !== visible
  visible = next
  reported = true
  if (isNews) listeners.emit(next)
}

export function installVisibilityTracking(): void {
  if (typeof document === 'undefined') return
  visible = !document.hidden
  reported = true
  document.addEventListener('visibilitychange', () => setPageVisible(!document.hidden))
}

/** From the phone's own app state where there is one, else from the document. */
export function installAppActiveTracking(): void {
  if (installed) return
  installed = true
  if (!detectPlatformRuntime().nativeShell) return installVisibilityTracking()
  visible = false
  followAppState().catch(() => {
    document.addEventListener('visibilitychange', () => setPageVisible(!document.hidden))
    setPageVisible(!document.hidden)
  })
}

async function followAppState(): Promise<void> {
  // Listening comes first: a start is just when the app comes to the front.
  await addPluginListener<{ isActive: boolean }>('App', 'appStateChange', (state) =>
    setPageVisible(state.isActive),
  )
  const { isActive } = await getPlugin<AppPlugin>('App').getState()
  setPageVisible(isActive)
}
