/*
 * Hands a screen the shared state of the native keyboard and keeps that state retained from mount
 * to unmount. It must be called during a component's setup, because the lifecycle hooks are
 * registered there.
 */
import { computed, onBeforeUnmount, onMounted } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import type { KeyboardState } from './keyboard-state'
import {
  nativeKeyboard,
  releaseNativeKeyboard,
  retainNativeKeyboard,
  syncNativeKeyboard,
} from './native-keyboard'

export type { KeyboardPhase, KeyboardState } from './keyboard-state'

/** The phone's keyboard, followed as long as a mounted screen asks for it; in a browser always `idle`. */
export function useNativeKeyboardState(): KeyboardState {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (nativeShell) {
    onMounted(retainNativeKeyboard)
    onBeforeUnmount(releaseNativeKeyboard)
  }
  // These refs are shared by all callers. With a height of 300, Android reports `visible` as true
  // but `viewportInset` as 0.
  const { phase, inset, height } = nativeKeyboard
  return {
    phase,
    inset,
    viewportInset: computed(() => (platform === 'android' ? 0 : (height.value ?? 0))),
    visible: computed(() => (height.value ?? 0) > 0),
    usesNativeInset: true,
    shouldCompressWebChrome: computed(() => false),
    sync: () => {
      if (nativeShell) syncNativeKeyboard()
    },
  }
}
