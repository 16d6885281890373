/*
 * Tracks the on-screen keyboard of a chat room and asks the list to scroll as it moves. The inset
 * and phase come from useInputKeyboardInset, which reports back through onAfterSync; focus and
 * blur of the field come in through the two handlers returned to the view. Scrolling depends on
 * tail.followingTail, which a focus switches on. On the Android input method a follower created by
 * useImeFollow is started on focus and stopped on blur, while the other platforms react to sync
 * reasons and phases directly.
 */
import { computed, nextTick, onScopeDispose, ref, watch, type Ref } from 'vue'
import { blurActiveEditable } from '@/ui/input/use-keyboard-dismiss-on-tap'
import type { KeyboardPhase } from '@/ui/input/keyboard-state'
import { useInputKeyboardInset } from '@/ui/input/use-input-keyboard-inset'
import { useImeFollow } from './composer/use-ime-follow'
import type { TailScroll } from './contracts'
import type { RoomPlatform } from './room-platform'

/** The browser's own bar at the bottom of an iPhone. */
const SAFARI_BAR_PX = 44
/**
 * Delay of a log entry only. The tag 'focus+600' repeats the number, so both change together.
 */
const SNAPSHOT_MS = 600

export interface RoomKeyboardOptions {
  platform: RoomPlatform
  fieldRef: Readonly<Ref<HTMLTextAreaElement | null>>
  listRef: Readonly<Ref<HTMLElement | null>>
  tail: TailScroll
  closeComposerAccessory(): void
  /** The user has just sent the keyboard away. */
  isDismissing(): boolean
  syncFieldHeight(): void
}

/**
 * Moving phases count as shifting. So does an open keyboard whose height differs from the
 * remembered one: 500 against 780 is shifting, 500 against 500 is not. An idle keyboard is not,
 * whatever the heights.
 */
export function isKeyboardLayoutShifting(layout: {
  phase: KeyboardPhase
  clientH: number
  lastRememberClientH: number
}): boolean {
  const { phase, clientH, lastRememberClientH } = layout
  return phase === 'opening' || phase === 'closing' || (phase === 'open' && clientH !== lastRememberClientH)
}

/** Keeps the composer above the keyboard, and the newest message above the composer. */
export function useRoomKeyboard(options: RoomKeyboardOptions) {
  const { platform, fieldRef, tail, syncFieldHeight } = options
  const { nativeShell, isAndroidIme, isIosNative, isIosSafari } = platform
  const isFocused = ref(false)
  const lastKeyboardInset = ref(0)
  let snapshotTimer: ReturnType<typeof setTimeout> | undefined

  const keyboard = useInputKeyboardInset({ inputRef: fieldRef, buffer: 0, onAfterSync })
  const { phase, inset, shouldCompressWebChrome } = keyboard
  // Null on every platform but the Android input method; onComposerFocus and onComposerBlur use
  // this to choose their branch.
  const follow = isAndroidIme ? useImeFollow(options.listRef, phase, isFocused, tail) : null

  const imeUp = computed(
    () => isAndroidIme && (isFocused.value || phase.value === 'opening' || phase.value === 'open'),
  )
  // On Safari an inset of 300 becomes 256, and one of 30 becomes 0 instead of -14. Elsewhere the
  // inset passes unchanged unless it is negative.
  const effectiveKeyboardInset = computed(() =>
    Math.max(0, isIosSafari ? inset.value - SAFARI_BAR_PX : inset.value),
  )
  watch(
    effectiveKeyboardInset,
    (px) => {
      // Zero is skipped, so the last height stays known after the keyboard has closed. The sync
      // flush makes it current for code that reads it right after the change.
      if (px > 0) lastKeyboardInset.value = px
    },
    { flush: 'sync' },
  )

  // Leaves the list alone when the user has scrolled away from the end. In the iOS shell only an
  // open keyboard scrolls it, and not on focusout, when the keyboard is about to go.
  function onAfterSync(reason: string, now: KeyboardPhase): void {
    if (!tail.followingTail.value) return
    if (isAndroidIme) return stickOnAndroid(reason, now)
    const isOpen = now === 'open'
    if (isIosNative) {
      if (isOpen && reason !== 'focusout') tail.requestTailScroll(`keyboard-sync:${reason}`)
      return
    }
    // While the keyboard is still opening, only these reasons scroll; once it is open, any reason
    // does.
    const isOpening = ['focusin', 'viewport-recovery', 'viewport-recovery-stable'].includes(reason)
    if (isOpen || (now === 'opening' && isOpening)) tail.requestTailScroll(`keyboard-sync:${reason}:${now}`)
  }

  // Focus events are just logged, since onComposerFocus starts the follower itself. An open
  // keyboard confirmed by one of the two reasons ends the quiet settling before it scrolls, so the
  // two do not both move the list.
  function stickOnAndroid(reason: string, now: KeyboardPhase): void {
    if (reason === 'focusin' || reason === 'focusout') return follow?.log('sync:ignore-focus', { reason })
    if (now === 'open' && ['native-state:open', 'viewport-recovery-stable'].includes(reason)) {
      follow?.log('sync:stick-open', { reason })
      follow?.cancelQuietSettle()
      tail.requestTailScroll(`keyboard-sync:${reason}:${now}`)
    } else if (reason !== 'viewport-recovery') follow?.log('sync:no-stick', { reason })
  }

  function onComposerFocus(): void {
    // A focus that returns while the keyboard is being sent away is undone. The blur waits for a
    // microtask, so that it does not run inside the focus handler, and the condition is checked
    // again by then.
    if (options.isDismissing()) {
      isFocused.value = false
      queueMicrotask(() => {
        if (options.isDismissing()) blurActiveEditable()
      })
      return
    }
    isFocused.value = true
    options.closeComposerAccessory()
    // Must be set before the sync below, because onAfterSync returns early while the end is not
    // being followed.
    tail.followingTail.value = true
    if (!nativeShell) keyboard.sync('input:focus')
    if (!follow) return tail.requestTailScroll('input:focus', true)
    follow.log('input:focus')
    follow.start()
    follow.armQuietSettle('focus')
    // A second focus within the delay restarts it, so one snapshot is logged.
    clearTimeout(snapshotTimer)
    snapshotTimer = setTimeout(() => follow.log('snapshot', { tag: 'focus+600' }), SNAPSHOT_MS)
  }

  function onComposerBlur(): void {
    isFocused.value = false
    if (!nativeShell) keyboard.sync('input:blur')
    // The field's height is measured after Vue has applied the blurred state.
    void nextTick(syncFieldHeight)
    if (follow) {
      follow.log('input:blur')
      follow.stop()
    } else tail.requestTailScrollSettled('input:blur')
  }

  watch(phase, (now, before) => {
    if (before === 'closing' && now === 'idle') tail.requestTailScroll('keyboard:idle-after-close')
  })
  // Follows the inset while the keyboard moves. The post flush runs after the DOM update, so the
  // scroll meets the new layout.
  watch(
    inset,
    () => {
      const isMoving = phase.value === 'opening' || phase.value === 'closing'
      if (isMoving) tail.requestTailScrollSettled(`keyboard-layout:${phase.value}`)
    },
    { flush: 'post' },
  )
  onScopeDispose(() => clearTimeout(snapshotTimer))

  return {
    phase,
    imeUp,
    isFocused,
    effectiveKeyboardInset,
    lastKeyboardInset,
    shouldCompressWebChrome,
    onComposerFocus,
    onComposerBlur,
    // The same test as imeUp but for every platform, and a plain function that gives the state at
    // the moment of the call.
    isUp: () => isFocused.value || phase.value === 'opening' || phase.value === 'open',
    logIme: follow?.log,
  }
}

export type RoomKeyboard = ReturnType<typeof useRoomKeyboard>
