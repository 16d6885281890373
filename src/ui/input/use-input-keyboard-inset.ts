/*
 * Gives one text input its own keyboard phase and inset, drawn from the shared native record in
 * the app's shell and from `visualViewport` in a browser. Events arrive as a reason at `sync`,
 * which picks `syncNative` or `syncBrowser`; these end in `set` or `beginClose`. Listeners start
 * on mount and end, with the timers, before unmount.
 */
import { computed, onBeforeUnmount, onMounted, ref, watch } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import type { ElementRef } from './element-listeners'
import { KEYBOARD_CLOSE_MS, rootPx } from './keyboard-state'
import type { KeyboardPhase, KeyboardState } from './keyboard-state'
import { useNativeKeyboardState } from './use-native-keyboard-state'

/** Less than this is the browser's own bars moving, not a keyboard. */
const MIN_KEYBOARD_PX = 48
const BROWSER_BUFFER_PX = 10
const STABLE_MS = 180
const BURST_MS = 32

export interface InputKeyboardInsetOptions {
  inputRef: ElementRef
  /** Added to the measured height in a browser. */
  buffer?: number
  closeDurationMs?: number
  /**
   * Called after a sync unless the phase is then `closing`. The timer that ends a close in `idle`
   * does not call it.
   */
  onAfterSync?: (reason: string, phase: KeyboardPhase) => void
}

/** Follows the keyboard for one text input, on the phone and in a browser. */
export function useInputKeyboardInset(options: InputKeyboardInsetOptions): KeyboardState {
  const { inputRef, buffer = BROWSER_BUFFER_PX, closeDurationMs = KEYBOARD_CLOSE_MS } = options
  const shared = useNativeKeyboardState()
  const { nativeShell, platform } = detectPlatformRuntime()
  const isAndroid = nativeShell && platform === 'android'
  // In the shell on other platforms than Android, the plugin's events alone drive the state.
  const followsViewport = !nativeShell || isAndroid

  const phase = ref<KeyboardPhase>('idle')
  const inset = ref(0)
  const measured = ref(0)
  // Turns true above 48 px and false only at exactly 0, so heights in between do not make it
  // flicker.
  const seenInBrowser = ref(false)
  let closeTimer: ReturnType<typeof setTimeout> | undefined
  let stableTimer: ReturnType<typeof setTimeout> | undefined
  let burstTimer: ReturnType<typeof setTimeout> | undefined

  const hasFocus = (): boolean => !!inputRef.value && document.activeElement === inputRef.value
  const nativeInset = (): number => shared.inset.value || rootPx('--cw-native-keyboard-inset')

  function measureBrowser(): number {
    const viewport = window.visualViewport
    if (!viewport) return 0
    // A window of 844 with a viewport of 544 at offset 0 gives 300.
    return Math.max(0, Math.round(window.innerHeight - viewport.height - viewport.offsetTop))
  }

  // Cancels a pending close, which would otherwise put a reopened keyboard to `idle`.
  function set(nextPhase: KeyboardPhase, nextInset: number): void {
    clearTimeout(closeTimer)
    phase.value = nextPhase
    inset.value = nextInset
  }
  // Repeated calls leave the running countdown alone, so further syncs cannot put off the rest.
  function beginClose(): void {
    if (phase.value === 'idle' || phase.value === 'closing') return
    set('closing', 0)
    closeTimer = setTimeout(() => set('idle', 0), closeDurationMs)
  }

  function syncNative(reason: string): void {
    const covered = nativeInset()
    const effective = covered > MIN_KEYBOARD_PX ? covered : 0
    const sharedPhase = shared.phase.value
    const showing = sharedPhase === 'opening' || sharedPhase === 'open'
    // The order matters: news of closing goes before any height, since the CSS property or the
    // focus could otherwise keep the input raised. On Android an open keyboard counts even with an
    // inset of 0.
    if (reason === 'native-state:closing' || reason === 'native-state:idle') beginClose()
    else if (effective > 0 || (isAndroid && showing))
      set(sharedPhase === 'opening' ? 'opening' : 'open', effective)
    else if (hasFocus()) {
      // A keyboard that was sent away leaves the focus in the field, and still has to come to rest.
      if (phase.value === 'closing') return
      // Focus comes before the keyboard's height, so an idle input starts `opening`. Any height
      // above 0 is taken here, even below the limit; without one the last inset stays.
      set(phase.value === 'idle' ? 'opening' : phase.value, covered > 0 ? covered : inset.value)
    } else set('idle', 0)
  }

  function syncBrowser(reason: string): void {
    const covered = measureBrowser()
    measured.value = covered
    if (covered > MIN_KEYBOARD_PX) seenInBrowser.value = true
    else if (covered === 0) seenInBrowser.value = false
    const effective = covered > MIN_KEYBOARD_PX ? covered + buffer : 0
    // Focusing with 300 px already covered gives `opening` at 310, and the next viewport change
    // makes it `open`. Focus with nothing covered opens from `idle`, but from `opening` or `open`
    // it falls through to the close.
    if (hasFocus() && effective > 0) set(reason === 'focusin' ? 'opening' : 'open', effective)
    else if (hasFocus() && phase.value === 'idle') set('opening', 0)
    else beginClose()
  }

  function sync(reason = 'sync'): void {
    if (nativeShell) syncNative(reason)
    else syncBrowser(reason)
    if (phase.value !== 'closing') options.onAfterSync?.(reason, phase.value)
  }

  // Measures now and once more 180 ms after the latest change, when the viewport has had time to
  // settle.
  function recover(): void {
    sync('viewport-recovery')
    clearTimeout(stableTimer)
    stableTimer = setTimeout(() => sync('viewport-recovery-stable'), STABLE_MS)
  }
  function onViewportChange(): void {
    if (!isAndroid) {
      recover()
      return
    }
    // The first event of a burst sets the timer and later ones join it, so one recovery runs 32 ms
    // after the first. Clearing the variable inside lets the next burst start its own.
    burstTimer ??= setTimeout(() => {
      burstTimer = undefined
      recover()
    }, BURST_MS)
  }

  if (nativeShell) {
    // The inset is watched too, so a height that changes within one phase also syncs. `post` runs
    // this after the components have updated.
    watch([shared.inset, shared.phase], ([, sharedPhase]) => sync(`native-state:${sharedPhase}`), {
      flush: 'post',
    })
  }

  const ending = new AbortController()
  onMounted(() => {
    if (!followsViewport) return
    const passive = { passive: true, signal: ending.signal }
    window.visualViewport?.addEventListener('resize', onViewportChange, passive)
    window.visualViewport?.addEventListener('scroll', onViewportChange, passive)
    window.addEventListener('pageshow', onViewportChange, passive)
    document.addEventListener('visibilitychange', onViewportChange, passive)
    const isInput = (event: Event): boolean => !!inputRef.value && event.target === inputRef.value
    document.addEventListener('focusin', (event) => isInput(event) && sync('focusin'), passive)
    document.addEventListener(
      'focusout',
      (event) => {
        if (!isInput(event)) return
        // During `focusout` the next element may not have focus yet, so the check waits for a new
        // task. This timer is not among those cleared on unmount, hence the look at the signal.
        setTimeout(() => {
          if (!ending.signal.aborted && !hasFocus()) sync('focusout')
        })
      },
      passive,
    )
  })
  onBeforeUnmount(() => {
    ending.abort()
    for (const timer of [closeTimer, stableTimer, burstTimer]) clearTimeout(timer)
  })

  return {
    phase,
    inset,
    viewportInset: nativeShell ? shared.viewportInset : measured,
    visible: nativeShell ? shared.visible : seenInBrowser,
    usesNativeInset: nativeShell,
    shouldCompressWebChrome: computed(
      () => !nativeShell && (inset.value > 0 || phase.value === 'opening' || phase.value === 'open'),
    ),
    sync,
  }
}
