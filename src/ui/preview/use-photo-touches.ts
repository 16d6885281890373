import { guardAllowsClick, guardTouches, IDLE_GUARD } from './photo-click-guard'
import { distance, fingersOf, startGesture, type Finger, type PhotoGesture } from './photo-gesture'
import type { Point } from './photo-transform'
import type { usePhotoExit } from './use-photo-exit'
import type { usePhotoPager } from './use-photo-pager'
import type { usePhotoZoom } from './use-photo-zoom'
import { useTimer } from './use-timer'

interface PhotoTouchOptions {
  /** Something of the parent lies over the photo: a tap closes that, and nothing moves. */
  isCovered: () => boolean
  pager: ReturnType<typeof usePhotoPager>
  zoom: ReturnType<typeof usePhotoZoom>
  exit: ReturnType<typeof usePhotoExit>
  tell: (event: 'dismissSheet' | 'longpress' | 'openingFingerUp' | 'sessionStart') => void
}

const SWIPE_PX = 48
const TAP_RADIUS_PX = 40
const DOUBLE_TAP_MS = 280
const LONG_PRESS_MS = 500
const NO_CLICKS_AFTER_PINCH_MS = 450
const MOUSE = 'mouse'

/** Menus and buttons over the photo keep their own touches. */
const isOnChrome = ({ target }: Event): boolean =>
  target instanceof Element && target.closest('[data-preview-chrome]') !== null

/** Tells taps, holds, swipes and pinches apart. The mouse counts as one finger. */
export function usePhotoTouches({ isCovered, pager, zoom, exit, tell }: PhotoTouchOptions) {
  const singleTap = useTimer()
  const longPress = useTimer()
  let gesture: PhotoGesture | null = null
  let drag: Point = { x: 0, y: 0 }
  let lastTap: (Point & { at: number }) | null = null
  let isSecondTap = false
  let isHeld = false
  let wasPinched = false
  let skipsClick = false
  let noClicksUntil = 0
  let guard = IDLE_GUARD

  function forgetTap(): void {
    lastTap = null
    isSecondTap = false
    singleTap.stop()
  }

  function isNearLastTap(point: Point): boolean {
    return (
      lastTap !== null &&
      Date.now() - lastTap.at <= DOUBLE_TAP_MS &&
      distance(lastTap, point) <= TAP_RADIUS_PX
    )
  }

  function begin(fingers: Finger[], moved = false): void {
    drag = { x: 0, y: 0 }
    gesture = startGesture(fingers, zoom.transform.value, moved)
  }

  function dismissTopmost(): void {
    if (isCovered()) tell('dismissSheet')
    else exit.dismiss()
  }

  function hold(): void {
    if (!gesture || gesture.moved) return
    forgetTap()
    isHeld = true
    skipsClick = true
    tell('longpress')
  }

  function press(fingers: Finger[]): void {
    tell('sessionStart')
    skipsClick = isCovered()
    if (isCovered()) return
    isHeld = false
    wasPinched = false
    singleTap.stop()
    zoom.endSnap()
    pager.finish()
    const [finger] = fingers
    if (!finger) return
    isSecondTap = isNearLastTap(finger)
    begin(fingers)
    longPress.start(LONG_PRESS_MS, hold)
  }

  function pinch(fingers: Finger[]): void {
    skipsClick = true
    if (wasPinched && gesture) return
    tell('sessionStart')
    wasPinched = true
    isHeld = false
    longPress.stop()
    forgetTap()
    zoom.endSnap()
    pager.finish()
    exit.reset()
    begin(fingers)
  }

  function move(fingers: Finger[]): void {
    if (!gesture || isHeld || isCovered()) return
    zoom.follow(gesture, fingers)
    if (!gesture.moved) return
    longPress.stop()
    singleTap.stop()
    const [finger] = fingers
    const [start] = gesture.startPoints
    if (fingers.length > 1 || !finger || !start || zoom.zoomed.value) return
    drag = { x: finger.x - start.x, y: finger.y - start.y }
    const isDownward = drag.y > Math.abs(drag.x) && !pager.offset.value && !wasPinched
    if (isDownward || exit.isPulling()) exit.pullTo(drag.x, drag.y)
    else pager.drag(drag.x, drag.y)
  }

  /** `finger` is the one that was lifted, `rest` are those that stay. */
  function lift(finger: Point, rest: Finger[]): void {
    longPress.stop()
    skipsClick = true
    const ended = gesture
    gesture = null
    if (isHeld) {
      isHeld = false
      tell('openingFingerUp')
    } else if (isCovered()) {
      forgetTap()
      pager.reset()
      if (!ended) tell('dismissSheet')
    } else if (ended && rest.length) {
      pager.reset()
      begin(rest, ended.moved)
    } else if (ended) {
      end(finger, !wasPinched && !ended.moved)
    }
  }

  function end(finger: Point, isTap: boolean): void {
    const { x, y } = drag
    if (isTap) return tap(finger)
    forgetTap()
    if (exit.isPulling()) {
      if (!exit.release()) zoom.startSnap()
    } else if (!zoom.zoomed.value && Math.abs(x) >= SWIPE_PX && Math.abs(x) > Math.abs(y)) {
      pager.turn(x < 0 ? 1 : -1)
    } else pager.settleBack()
  }

  function tap({ x, y }: Point): void {
    if (isSecondTap || isNearLastTap({ x, y })) {
      forgetTap()
      zoom.toggle({ x, y })
      return
    }
    lastTap = { x, y, at: Date.now() }
    singleTap.start(DOUBLE_TAP_MS, () => {
      lastTap = null
      dismissTopmost()
    })
  }

  function cancel(): void {
    longPress.stop()
    forgetTap()
    gesture = null
    if (isHeld) tell('openingFingerUp')
    isHeld = false
    if (exit.isPulling()) {
      exit.reset()
      zoom.startSnap()
    }
    pager.settleBack()
  }

  function mouseFinger({ clientX: x, clientY: y }: MouseEvent): Finger {
    return { id: -1, x, y }
  }

  return {
    reset(): void {
      longPress.stop()
      forgetTap()
      gesture = null
      isHeld = false
      guard = IDLE_GUARD
    },

    onTouchstart(event: TouchEvent): void {
      const fingers = fingersOf(event.touches)
      guard = guardTouches(guard, fingers.length, !isCovered())
      if (fingers.length > 1 && !isCovered()) pinch(fingers)
      else if (!isOnChrome(event)) press(fingers)
    },

    onTouchmove(event: TouchEvent): void {
      if (!gesture) return
      if (event.cancelable) event.preventDefault()
      move(fingersOf(event.touches))
    },

    onTouchend(event: TouchEvent): void {
      const rest = fingersOf(event.touches)
      guard = guardTouches(guard, rest.length, !isCovered())
      if (wasPinched && !rest.length) {
        noClicksUntil = Date.now() + NO_CLICKS_AFTER_PINCH_MS
        if (event.cancelable) event.preventDefault()
      }
      if (event.type === 'touchcancel') return cancel()
      const [finger] = fingersOf(event.changedTouches)
      if (finger && (gesture || isHeld || !isOnChrome(event))) lift(finger, rest)
    },

    onPointerdown(event: PointerEvent): void {
      if (event.pointerType !== MOUSE || event.button !== 0) return
      guard = IDLE_GUARD
      if (isOnChrome(event)) return
      ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
      press([mouseFinger(event)])
    },

    onPointermove(event: PointerEvent): void {
      if (event.pointerType === MOUSE && event.buttons) move([mouseFinger(event)])
    },

    onPointerup(event: PointerEvent): void {
      if (event.pointerType === MOUSE && event.button === 0 && (gesture || !isOnChrome(event))) {
        lift(mouseFinger(event), [])
      }
    },

    /** Before anything over the photo hears of the click. */
    onClickCapture(event: MouseEvent): void {
      const isLate = isOnChrome(event) || Date.now() >= noClicksUntil
      const allowed = isLate && guardAllowsClick(guard)
      if (allowed) guard = IDLE_GUARD
      else {
        event.preventDefault()
        event.stopPropagation()
      }
    },

    /** A click without a press before it, as assistive technology sends it. */
    onClick(event: MouseEvent): void {
      if (isOnChrome(event)) return
      if (skipsClick) skipsClick = false
      else dismissTopmost()
    },
  }
}
