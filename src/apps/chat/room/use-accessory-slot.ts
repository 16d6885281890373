/*
 * Moves the slot below the composer through the phases idle, opening, open and closing, and
 * publishes the height of the composer stack meanwhile. A change of the panel flags leads to
 * `opened` or `closed`, which set the phase, measure and start a settle timer. That timer or the
 * end of the CSS transition leads to `finish`, which sets the resting phase and may ask for a
 * scroll to the tail. In between, a frame loop and a resize observer keep the height up to date.
 * They share the phase, one timer and one frame handle.
 */
import { computed, nextTick, onScopeDispose, ref, watch, type Ref } from 'vue'
import {
  accessoryBodyHeight,
  accessoryClip,
  accessoryClipHeight,
  composerBaseAboveAccessory,
  isAccessorySettled,
  type AccessoryPhase,
} from './composer/accessory-geometry'
import { accessorySettleDelayMs } from './composer/accessory-timing'
import { logComposerLayout, type ComposerSnapshot } from './composer/composer-log'
import type { TailScroll } from './contracts'
import type { RoomPlatform } from './room-platform'
import type { RoomKeyboard } from './use-room-keyboard'

/** A smaller keyboard is no model for a panel. */
const LEAST_FILL_PX = 120
const SETTLE_AGAIN_MS = 48
const SETTLE_RETRIES = 8
const SKIP_LOG_MS = 400

export interface AccessorySlotOptions {
  platform: RoomPlatform
  stackRef: Readonly<Ref<HTMLElement | null>>
  keyboard: RoomKeyboard
  tail: TailScroll
  plusPanelOpen: Readonly<Ref<boolean>>
  stickerPanelOpen: Readonly<Ref<boolean>>
  snapshot: () => ComposerSnapshot
  /** The plus panel has gone, or another has taken its place. */
  onPlusClosed(): void
}

/** Follows the place below the composer while panels come and go, so that the newest message stays in view. */
export function useAccessorySlot(options: AccessorySlotOptions) {
  const { platform, stackRef, keyboard, tail, plusPanelOpen, stickerPanelOpen } = options
  const { isAndroidIme } = platform
  const accessoryPhase = ref<AccessoryPhase>('idle')
  // Null means that the panel doesn't stand in for the keyboard.
  const keyboardFillHeight = ref<number | null>(null)
  const composerStackHeight = ref<number | null>(null)
  // Goes up with each opening, closing and disposal, so that a settle timer from before can tell
  // it is out of date. It has to go up before `scheduleSettle`, which notes the current value.
  let generation = 0
  let settleTimer: ReturnType<typeof setTimeout> | undefined
  let frame = 0
  let skipLoggedAt = -Infinity

  const isOpen = computed(() => plusPanelOpen.value || stickerPanelOpen.value)
  const isClosing = computed(() => accessoryPhase.value === 'closing')
  const isVisible = computed(() => isOpen.value || isClosing.value)
  const isMoving = () => isClosing.value || accessoryPhase.value === 'opening'
  /** The panel has exactly the keyboard's place: nothing above it moves. */
  const isKeyboardFill = computed(() => isOpen.value && keyboardFillHeight.value !== null)

  const log = (event: string, extra = {}) => logComposerLayout(event, options.snapshot(), extra)

  function rememberKeyboardFill(): void {
    // Must run while the keyboard is focused or still moving; once it is idle and without focus
    // the answer is null. An inset of 300 px is taken over, one of 119 px is not.
    const canFill = !isAndroidIme && (keyboard.isFocused.value || keyboard.phase.value !== 'idle')
    const height = keyboard.lastKeyboardInset.value
    keyboardFillHeight.value = canFill && height >= LEAST_FILL_PX ? height : null
  }

  function measureComposerStack(): boolean {
    const stack = stackRef.value
    if (!stack) return false
    const clip = accessoryClipHeight(stack)
    // There the panel shrinks the list at once, not bit by bit.
    const panel = isAndroidIme && isOpen.value ? Math.max(clip, accessoryBodyHeight(stack)) : clip
    // With an open panel of 250 px on Android, of which the clip shows 40 so far, the 250 are
    // added already.
    const height = composerBaseAboveAccessory(stack) + panel
    const hasChanged = height !== composerStackHeight.value
    composerStackHeight.value = height
    return hasChanged
  }

  function trackResize(): void {
    // A pending frame means that the loop is running, and a second one would measure twice per
    // frame. `step` clears the handle first, so the loop can be started anew after it ends.
    if (frame) return
    const step = () => {
      frame = 0
      if (!isMoving()) return
      measureComposerStack()
      frame = requestAnimationFrame(step)
    }
    frame = requestAnimationFrame(step)
  }

  function scheduleSettle(reason: string, delayMs = accessorySettleDelayMs(), retries = 0): void {
    // One timer at a time: a later call, such as that from the transition's end, replaces the
    // earlier wait.
    clearTimeout(settleTimer)
    const mine = generation
    settleTimer = setTimeout(() => {
      if (mine !== generation || !isMoving()) return
      if (isAccessorySettled(stackRef.value, accessoryPhase.value)) return finish(reason)
      const tried = retries + 1
      log('settle:retry', { reason, tried })
      // After the first check come up to eight more, 48 ms apart. If the ninth still finds the
      // panel unsettled, the phase ends by force, so a transition that never completes can't leave
      // the slot moving.
      if (tried > SETTLE_RETRIES) return finish(`${reason}:force`)
      trackResize()
      // The suffix is added at the first retry and then carried along, so it doesn't pile up.
      scheduleSettle(tried === 1 ? `${reason}:retry` : reason, SETTLE_AGAIN_MS, tried)
    }, delayMs)
  }

  function finish(reason: string): void {
    // Timer and transition end can both arrive; the second finds the phase at rest and does
    // nothing.
    if (!isMoving()) return
    clearTimeout(settleTimer)
    cancelAnimationFrame(frame)
    frame = 0
    accessoryPhase.value = isOpen.value ? 'open' : 'idle'
    if (!isOpen.value) keyboardFillHeight.value = null
    measureComposerStack()
    log(`settle:${reason}`)
    // The new phase reaches the DOM with the next tick, so the height is taken once more before
    // the tail scrolls.
    void nextTick(() => {
      measureComposerStack()
      // Away from Android nothing is scrolled after closing, or when the panel took the keyboard's
      // exact place.
      const isStill = !isAndroidIme && (!isOpen.value || isKeyboardFill.value)
      if (!isStill) tail.requestTailScroll(`${reason}:settled`)
    })
  }

  function opened(wasOpen: boolean): void {
    // On a switch between panels the height from the first opening stays, as the keyboard may be
    // gone by now. This comes before the rest because the choice of loop and delay depends on it.
    if (!wasOpen) rememberKeyboardFill()
    generation += 1
    accessoryPhase.value = 'opening'
    tail.followingTail.value = true
    measureComposerStack()
    if (isAndroidIme) tail.requestTailScroll('android-accessory:open')
    else if (!isKeyboardFill.value) trackResize()
    const which = { sticker: stickerPanelOpen.value, plus: plusPanelOpen.value }
    log(wasOpen ? 'phase:switch-open' : 'phase:open', which)
    const delayMs = isKeyboardFill.value ? SETTLE_AGAIN_MS : undefined
    scheduleSettle(wasOpen ? 'accessory:switch' : 'accessory:open', delayMs)
  }

  function closed(): void {
    generation += 1
    accessoryPhase.value = 'closing'
    measureComposerStack()
    log('phase:close')
    trackResize()
    scheduleSettle('accessory:close')
  }

  // The list learns of the panel in the moment in which it forgets the keyboard.
  watch(isKeyboardFill, (isFilling) => {
    const stack = stackRef.value
    // Runs before the DOM update, ahead of the post-flush watcher below. The phase is thus still
    // idle if the keyboard's height was remembered before the panel flag changed.
    if (!isFilling || !stack || accessoryPhase.value !== 'idle') return
    composerStackHeight.value = composerBaseAboveAccessory(stack) + (keyboardFillHeight.value ?? 0)
  })

  watch(
    [plusPanelOpen, stickerPanelOpen],
    ([plus, sticker], [hadPlus, hadSticker]) => {
      // Also called when just the sticker panel opens or closes while the plus panel is shut, so
      // the callback has to bear repeats.
      if (!plus) options.onPlusClosed()
      const wasOpen = hadPlus || hadSticker
      if (plus || sticker) opened(wasOpen)
      else if (wasOpen) closed()
    },
    { flush: 'post' },
  )

  function onClipTransitionEnd(event: TransitionEvent): void {
    // `transitionend` bubbles, so transitions of inner elements and of other properties arrive
    // here too.
    const isMine = event.target === accessoryClip(stackRef.value) && event.propertyName === 'max-height'
    if (!isMine || !isMoving()) return
    if (isAccessorySettled(stackRef.value, accessoryPhase.value)) return finish('accessory:transitionend')
    trackResize()
    scheduleSettle('accessory:transitionend:retry', SETTLE_AGAIN_MS)
  }

  function onStackResize(): void {
    measureComposerStack()
    if (isMoving()) {
      // An opening on Android needs no loop, since the full body height was counted from the
      // start.
      if (!isKeyboardFill.value && (!isAndroidIme || isClosing.value)) trackResize()
      return
    }
    // Someone who has scrolled away from the newest message is not pulled back.
    if (!tail.followingTail.value) return
    if (isAndroidIme && keyboard.phase.value !== 'idle' && !isVisible.value) {
      // The limit of 400 ms concerns the log alone; the scroll is skipped either way.
      if (performance.now() - skipLoggedAt < SKIP_LOG_MS) return
      skipLoggedAt = performance.now()
      return log('ro:skip-ime')
    }
    if (isAndroidIme || !isKeyboardFill.value) tail.requestTailScroll('composer-resize')
  }

  watch(
    stackRef,
    (stack, _before, onCleanup) => {
      if (!stack) return
      measureComposerStack()
      if (typeof ResizeObserver === 'undefined') return
      const observer = new ResizeObserver(onStackResize)
      observer.observe(stack)
      onCleanup(() => observer.disconnect())
    },
    { immediate: true, flush: 'post' },
  )

  onScopeDispose(() => {
    // Outdates a waiting settle callback, and the idle phase set below stops whatever still asks
    // `isMoving`.
    generation += 1
    clearTimeout(settleTimer)
    cancelAnimationFrame(frame)
    accessoryPhase.value = 'idle'
    keyboardFillHeight.value = null
  })

  return {
    accessoryPhase,
    composerStackHeight,
    keyboardFillHeight,
    isOpen,
    isVisible,
    isClosing,
    isKeyboardFill,
    isMoving,
    measureComposerStack,
    rememberKeyboardFill,
    onClipTransitionEnd,
  }
}
