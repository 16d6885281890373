/*
 * Sorts touch and mouse events into press, pinch, move, lift and cancel for usePhotoFingers,
 * leaving alone what starts on the chrome. Browsers send a click after a touch or mouse press, so
 * skipsClick, noClicksUntil and guard keep it from acting a second time. onClickCapture decides
 * first whether a click gets through; onClick then acts on it only if no finger was lifted before.
 */
import { guardAllowsClick, guardTouches, IDLE_GUARD } from './photo-click-guard'
import { fingersOf, type Finger } from './photo-gesture'
import { usePhotoFingers, type PhotoFingerOptions } from './use-photo-fingers'

const NO_CLICKS_AFTER_PINCH_MS = 450

/** Menus and buttons over the photo keep their own touches. */
const isOnChrome = ({ target }: Event): boolean =>
  target instanceof Element && target.closest('[data-preview-chrome]') !== null

const mouseFinger = ({ clientX: x, clientY: y }: MouseEvent): Finger => ({ id: -1, x, y })

/** Hands the browser's events on as fingers. The mouse is one, and a click counts only where none was. */
export function usePhotoTouches(options: PhotoFingerOptions) {
  const { isCovered, tell } = options
  const fingers = usePhotoFingers(options)
  let skipsClick = false
  let noClicksUntil = 0
  let guard = IDLE_GUARD

  return {
    reset(): void {
      fingers.reset()
      guard = IDLE_GUARD
    },

    onTouchstart(event: TouchEvent): void {
      const down = fingersOf(event.touches)
      const [finger] = down
      guard = guardTouches(guard, down.length, !isCovered())
      if (down.length > 1 && !isCovered()) fingers.pinch(down)
      else if (finger && !isOnChrome(event)) fingers.press(finger)
    },

    onTouchmove(event: TouchEvent): void {
      // Without a gesture the browser keeps its default, so a menu over the photo may still
      // scroll.
      if (!fingers.isDown()) return
      if (event.cancelable) event.preventDefault()
      fingers.move(fingersOf(event.touches))
    },

    onTouchend(event: TouchEvent): void {
      const rest = fingersOf(event.touches)
      guard = guardTouches(guard, rest.length, !isCovered())
      // Must be asked before lift or cancel, which end the gesture. Once the last finger of a
      // pinch is up, clicks off the chrome are held back for 450 ms.
      if (fingers.isDown() && fingers.wasPinched() && !rest.length) {
        noClicksUntil = Date.now() + NO_CLICKS_AFTER_PINCH_MS
        if (event.cancelable) event.preventDefault()
      }
      if (event.type === 'touchcancel') return fingers.cancel()
      const [finger] = fingersOf(event.changedTouches)
      // A running gesture gets its lift even over the chrome, as it would otherwise never end. Off
      // the chrome a touch without a gesture goes on too, since lift then closes what covers the
      // photo.
      if (!finger || (!fingers.isDown() && isOnChrome(event))) return
      skipsClick = true
      fingers.lift(finger, rest)
    },

    onPointerdown(event: PointerEvent): void {
      // Touches also arrive as pointer events; they are left to the touch handlers, or each finger
      // would count twice.
      if (event.pointerType !== 'mouse' || event.button !== 0) return
      guard = IDLE_GUARD
      skipsClick = false
      // Chrome is left before the capture below, which would send the button's later pointer
      // events to this element.
      if (isOnChrome(event)) return
      ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
      fingers.press(mouseFinger(event))
    },

    onPointermove(event: PointerEvent): void {
      // A mouse that moves with no button down is only hovering.
      if (event.pointerType === 'mouse' && event.buttons) fingers.move([mouseFinger(event)])
    },

    onPointerup(event: PointerEvent): void {
      if (event.pointerType !== 'mouse' || event.button !== 0) return
      if (!fingers.isDown() && isOnChrome(event)) return
      skipsClick = true
      fingers.lift(mouseFinger(event))
    },

    /** The right button and the keyboard's menu key do what a long press does. */
    onContextmenu(event: MouseEvent): void {
      event.preventDefault()
      // A touch held down can raise this event too, but the long press timer already tells of it.
      const isTouch = (event as Partial<PointerEvent>).pointerType === 'touch'
      if (!isTouch && !fingers.isDown() && !isCovered() && !isOnChrome(event)) tell('longpress')
    },

    /** Before anything over the photo hears of the click. */
    onClickCapture(event: MouseEvent): void {
      // A click on the chrome doesn't wait out the 450 ms after a pinch, but the guard still has
      // its say.
      const isLate = isOnChrome(event) || Date.now() >= noClicksUntil
      if (isLate && guardAllowsClick(guard)) {
        guard = IDLE_GUARD
        return
      }
      event.preventDefault()
      event.stopPropagation()
    },

    /** Assistive technology sends a click without a finger before it. */
    onClick(event: MouseEvent): void {
      if (isOnChrome(event)) return
      // The click that belongs to a lifted finger is used up here once; its tap has already been
      // handled by lift.
      if (skipsClick) skipsClick = false
      else fingers.dismissTopmost()
    },
  }
}
