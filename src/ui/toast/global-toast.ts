/*
 * Keeps one toast for the whole app in module-level state: a new text replaces the one on show and
 * restarts the hide timer, which empties the message when it fires. Components read the state
 * through read-only refs, while callers write through the show function or its bridge on window.
 */
import { reactive, readonly, toRefs } from 'vue'
import type { Ref } from 'vue'

export type GlobalToastLayer = 'default' | 'above-preview'

export interface GlobalToastState {
  /** Empty while nothing is shown. */
  message: string
  layer: GlobalToastLayer
}

declare global {
  interface Window {
    __cw_toast?: (message: string) => void
  }
}

/** Above the full-screen picture preview. */
export const CW_TOAST_ABOVE_PREVIEW_Z = 10010
const TOAST_DURATION_MS = 2200

const state = reactive<GlobalToastState>({ message: '', layer: 'default' })
let hideTimer: ReturnType<typeof setTimeout> | undefined

export const globalToast = readonly(state)

export function showCwGlobalToast(
  message: string,
  durationMs = TOAST_DURATION_MS,
  options: { layer?: GlobalToastLayer } = {},
): void {
  const text = message.trim()
  // A blank text returns before the timer is touched, so it neither replaces nor shortens the
  // toast on show.
  if (!text) return
  clearTimeout(hideTimer)
  state.message = text
  state.layer = options.layer ?? 'default'
  hideTimer = setTimeout(() => {
    state.message = ''
    state.layer = 'default'
  }, durationMs)
}

export function useCwGlobalToast(): {
  message: Readonly<Ref<string>>
  layer: Readonly<Ref<GlobalToastLayer>>
} {
  return toRefs(globalToast)
}

/** Lets code without an import (server commands, start-up pages) show a toast. */
export function installCwGlobalToastBridge(): void {
  if (typeof window === 'undefined') return
  window.__cw_toast = (message) => showCwGlobalToast(message)
}
