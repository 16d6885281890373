import type { Ref } from 'vue'

export type KeyboardPhase = 'idle' | 'opening' | 'open' | 'closing'

export interface KeyboardState {
  phase: Readonly<Ref<KeyboardPhase>>
  /** How far bottom-anchored content must rise, in px. */
  inset: Readonly<Ref<number>>
  /** The covered height as measured, in px. */
  viewportInset: Readonly<Ref<number>>
  visible: Readonly<Ref<boolean>>
  usesNativeInset: boolean
  /** A browser page should shrink its own bars while typing. */
  shouldCompressWebChrome: Readonly<Ref<boolean>>
  sync: (reason?: string) => void
}

/** How long a keyboard takes to leave. */
export const KEYBOARD_CLOSE_MS = 320

/** The px value of a custom property of the page, 0 when it has none. */
export function rootPx(property: string): number {
  return parseFloat(getComputedStyle(document.documentElement).getPropertyValue(property)) || 0
}
