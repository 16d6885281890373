/*
 * Turns touches, mouse presses and clicks on an avatar into single or double taps. A press begins
 * in the avatar's handler and is then followed by listeners on the window, so a slide or release
 * outside the avatar is noticed too. Touch taps are decided in `onAvatarTouchEnd`, mouse taps in
 * `onAvatarClick` and `onAvatarDblClick`. They share one timer that holds a single tap back until
 * no double tap can follow. The times of the last touch end and double tap let the click handlers
 * drop what the browser adds.
 */
import { onScopeDispose, readonly, ref } from 'vue'
import type { ChatMessageSide } from '@/apps/chat/data/rules/chat-message'

const TAP_WINDOW_MS = 300
const DOUBLE_TAP_DISTANCE = 30
const SLIDE_CANCEL_PX = 12
const CLICK_AFTER_TOUCH_MS = 700
const QUIET_AFTER_DOUBLE_TAP_MS = 600

type OnTap = (avatar: { senderCharacterId: string | null }) => void
type BlockId = string | null | undefined

interface Point {
  clientX: number
  clientY: number
}

/** Equals `pressedAvatarKey` for the avatar under the finger. */
export function avatarPressKey(
  blockId: BlockId,
  side: ChatMessageSide,
  senderCharacterId: string | null,
): string {
  // Gives `b:npc:ann`, or `x:npc:` when both block and sender are missing.
  return `${blockId || 'x'}:${side}:${senderCharacterId ?? ''}`
}

/**
 * Tells a tap on an avatar from a double tap, a scroll and the browser's made-up clicks. Only a character's
 * avatar knows the double tap; those of system messages do nothing.
 */
export function useAvatarTapGestures(
  onDoubleTap: OnTap,
  onSingleTap?: OnTap,
  { slideCancelPx = SLIDE_CANCEL_PX }: { slideCancelPx?: number } = {},
) {
  const pressedAvatarKey = ref<string | null>(null)
  // At least one whole pixel, so a limit of 0 doesn't turn the slightest tremor into a scroll.
  const slideLimit = Math.max(1, Math.round(slideCancelPx))
  let singleTap: ReturnType<typeof setTimeout> | undefined
  let lastTap: { at: number; point: Point } | null = null
  let doubleTapAt = -Infinity
  let touchEndAt = -Infinity
  let start: Point = { clientX: 0, clientY: 0 }
  /** The press has become a scroll, or the system took it away. */
  let cancelled = false
  let windowListeners: AbortController | undefined

  function cancelPendingSingleTap(): void {
    // Forgetting the last tap matters as much as the timer: otherwise the next tap could pair with
    // one that was cancelled.
    clearTimeout(singleTap)
    lastTap = null
  }

  function scheduleSingleTap(senderCharacterId: string | null): void {
    clearTimeout(singleTap)
    // Waits as long as a second tap may take, so a double tap can still clear the timer.
    singleTap = setTimeout(() => onSingleTap?.({ senderCharacterId }), TAP_WINDOW_MS)
  }

  function fireDoubleTap(senderCharacterId: string | null): void {
    cancelPendingSingleTap()
    doubleTapAt = Date.now()
    onDoubleTap({ senderCharacterId })
  }

  function press(key: string, point: Point, moveEvent: string, endEvents: string[]): void {
    start = point
    cancelled = false
    pressedAvatarKey.value = key
    // A press whose release never came would otherwise leave its listeners beside the new ones.
    windowListeners?.abort()
    windowListeners = new AbortController()
    // Capturing on the window works even if an element further down stops the event. Being
    // passive, the listeners don't hold up scrolling, and the one signal removes them together.
    const options = { capture: true, passive: true, signal: windowListeners.signal }
    window.addEventListener(moveEvent, (event) => slide(pointOf(event)), options)
    for (const name of endEvents) window.addEventListener(name, release, options)
  }

  function slide(point: Point): void {
    // Exactly 12 px is still a tap and 13 is a scroll. Coming back to the start doesn't undo it;
    // `cancelled` holds until the next press.
    if (distance(point, start) <= slideLimit) return
    cancelled = true
    cancelPendingSingleTap()
    pressedAvatarKey.value = null
  }

  function release(event: Event): void {
    // A touch end passes here twice, from the window and from the avatar's handler, so these steps
    // must bear repeating. `cancelled` stays set for the handlers that follow.
    windowListeners?.abort()
    pressedAvatarKey.value = null
    if (event.type === 'touchcancel') cancelled = true
    // A mouse release must not set `touchEndAt`, or the click right after it would be taken for
    // the echo of a touch.
    if (!event.type.startsWith('touch')) return
    touchEndAt = Date.now()
    if (cancelled) cancelPendingSingleTap()
  }

  onScopeDispose(() => {
    windowListeners?.abort()
    cancelPendingSingleTap()
  })

  return {
    pressedAvatarKey: readonly(pressedAvatarKey),
    cancelPendingSingleTap,

    onAvatarTouchStart(event: TouchEvent, blockId: BlockId, sender: string | null, side: ChatMessageSide) {
      if (side === 'system') return
      press(avatarPressKey(blockId, side, sender), pointOf(event), 'touchmove', ['touchend', 'touchcancel'])
    },

    onAvatarTouchMove(event: TouchEvent) {
      slide(pointOf(event))
    },

    onAvatarTouchEnd(event: TouchEvent, _blockId: BlockId, sender: string | null, side: ChatMessageSide) {
      release(event)
      if (side === 'system') return
      // Keeps the browser from making mouse events and a click out of the touch. An event that
      // can't be cancelled still has the time check in `onAvatarClick` behind it.
      if (event.cancelable) event.preventDefault()
      if (cancelled) return
      // No double tap here: a second quick tap restarts the timer, and both together give one
      // single tap.
      if (side === 'user') return scheduleSingleTap(sender)
      const tap = { at: Date.now(), point: pointOf(event) }
      const isSecond =
        lastTap !== null &&
        tap.at - lastTap.at < TAP_WINDOW_MS &&
        distance(tap.point, lastTap.point) < DOUBLE_TAP_DISTANCE
      // Two taps 250 ms and 10 px apart end here. At 300 ms or 30 px the later one counts as a new
      // first tap. Since a double tap clears `lastTap`, a third quick tap starts over.
      if (isSecond) return fireDoubleTap(sender)
      lastTap = tap
      scheduleSingleTap(sender)
    },

    onAvatarTouchCancel(event: TouchEvent) {
      release(event)
    },

    onAvatarMouseDown(event: MouseEvent, blockId: BlockId, sender: string | null, side: ChatMessageSide) {
      if (event.button !== 0 || side === 'system') return
      press(avatarPressKey(blockId, side, sender), event, 'mousemove', ['mouseup'])
    },

    onAvatarClick(event: MouseEvent, _blockId: BlockId, sender: string | null, side: ChatMessageSide) {
      // A click by the keyboard counts none, and no press came before it.
      const isByKey = event.detail === 0
      // The second click of a mouse double click has detail 2 and is left to `onAvatarDblClick`. A
      // leftover `cancelled` from an earlier scroll must not swallow a click by key.
      if (side === 'system' || event.detail > 1 || (cancelled && !isByKey)) return
      const now = Date.now()
      if (now - touchEndAt < CLICK_AFTER_TOUCH_MS) return
      if (side === 'npc' && now - doubleTapAt < QUIET_AFTER_DOUBLE_TAP_MS) return
      scheduleSingleTap(sender)
    },

    onAvatarDblClick(_event: MouseEvent, _blockId: BlockId, sender: string | null, side: ChatMessageSide) {
      // Within 600 ms of a double tap by touch, the browser's own `dblclick` would report the same
      // gesture again.
      if (side === 'npc' && Date.now() - doubleTapAt >= QUIET_AFTER_DOUBLE_TAP_MS) fireDoubleTap(sender)
    },
  }
}

function pointOf(event: Event): Point {
  if (event instanceof MouseEvent) return event
  const { changedTouches, touches } = event as TouchEvent
  // At a touch end the lifted finger is no longer in `touches`, so `changedTouches` is asked
  // first.
  return changedTouches[0] ?? touches[0] ?? { clientX: 0, clientY: 0 }
}

/** In pixels along the longer axis. */
function distance(a: Point, b: Point): number {
  // A move of 12 px both across and down counts as 12, not 17, and so stays within the default
  // slide limit.
  return Math.max(Math.abs(a.clientX - b.clientX), Math.abs(a.clientY - b.clientY))
}
