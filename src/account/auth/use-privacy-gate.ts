/*
 * Opens a gate on Android until the agreement is stored, and handles the back button meanwhile.
 * Mounting checks platform and storage, opens the gate and takes hold of the button; `accept` or
 * unmounting closes the gate and lets the button go. A back press closes an open legal document
 * first and otherwise leaves the app. Since a listener is added asynchronously, `generation` tells
 * whether the gate that asked for it is still the current one.
 */
import { inject, onBeforeUnmount, onMounted, readonly, ref } from 'vue'
import {
  isAndroidBackHandlerInstalled,
  isAndroidNativeRuntime,
  registerOverlayBackHandler,
} from '@/platform/back-button'
import { addPluginListener, detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { LocalStorageAdapter } from '@/platform/storage'

const KEY = 'cw.xiaomi-privacy-gate.accepted'
const ACCEPTED = '1'

interface AppPlugin {
  exitApp(): Promise<void>
}

/** Whether the gate joins the app's own back handling or, before that exists, listens by itself. */
export const privacyGateBackMode = (): 'layer' | 'own-listener' =>
  isAndroidBackHandlerInstalled() ? 'layer' : 'own-listener'

/**
 * The callback both closes the document and says whether there was one, so it is called only while
 * the gate is open.
 */
export function privacyGateBackAction(
  isOpen: boolean,
  closeLegalDocumentIfOpen: () => boolean,
): 'ignore' | 'close-legal' | 'exit' {
  if (!isOpen) return 'ignore'
  return closeLegalDocumentIfOpen() ? 'close-legal' : 'exit'
}

/** On Android nothing of the app is used before the reader has agreed once; whoever doesn't agree leaves. */
export function usePrivacyGate(storage = new LocalStorageAdapter()) {
  const isOpen = ref(false)
  const closeLegalDocumentIfOpen = inject<() => boolean>('closeLegalDocumentIfOpen', () => false)
  let generation = 0
  let releaseBack = (): void => undefined

  function isAccepted(): boolean {
    try {
      return storage.getItem(KEY) === ACCEPTED
    } catch {
      return false // an unreadable store knows of no agreement
    }
  }

  function exitApp(): void {
    getPlugin<AppPlugin>('App')
      .exitApp()
      .catch((error: unknown) => console.warn('[cw-privacy-gate] the app stays open', error))
  }

  function pressBack(): boolean {
    const action = privacyGateBackAction(isOpen.value, closeLegalDocumentIfOpen)
    if (action === 'exit') exitApp()
    return action !== 'ignore'
  }

  async function holdBack(): Promise<void> {
    const own = generation
    if (privacyGateBackMode() === 'layer') {
      releaseBack = registerOverlayBackHandler(pressBack)
      return
    }
    const remove = await addPluginListener('App', 'backButton', () => void pressBack())
    // The gate was closed while the listener was being added; `close` had nothing to release yet,
    // so the listener is removed here.
    if (own !== generation) {
      remove()
    } else if (isAndroidBackHandlerInstalled()) {
      // The app's own handling appeared during the wait; the listener goes first, so one press
      // isn't handled twice.
      remove()
      releaseBack = registerOverlayBackHandler(pressBack)
    } else {
      releaseBack = remove
    }
  }

  function close(): void {
    generation++
    isOpen.value = false
    releaseBack()
    // Unmounting after `accept` closes again and must not release twice.
    releaseBack = () => undefined
  }

  /** The gate stays when the agreement can't be kept. */
  function accept(): void {
    try {
      storage.setItem(KEY, ACCEPTED)
    } catch (error) {
      console.warn('[cw-privacy-gate] the agreement was not stored', error)
    }
    // Reads the store back, so a write that failed without an error keeps the gate open too.
    if (isAccepted()) close()
  }

  onMounted(() => {
    generation++
    if (!isAndroidNativeRuntime(detectPlatformRuntime()) || isAccepted()) return
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    isOpen.value = true
    holdBack().catch((error: unknown) => console.warn('[cw-privacy-gate] no back button', error))
  })
  onBeforeUnmount(close)

  return { isGateOpen: readonly(isOpen), accept, exitApp }
}
