/*
 * Follows one gesture from press or pinch through move to lift or cancel, and hands the outcome to
 * the pager, the zoom, the exit or the parent. A single finger pages sideways or pulls the photo
 * down, and only while the photo isn't zoomed. A tap waits 280 ms before it dismisses, as a second
 * one nearby makes it a double tap that zooms. A hold silences the finger until it is lifted.
 */
import { distance, startGesture, type Finger, type PhotoGesture } from './photo-gesture'
import type { Point } from './photo-transform'
import type { usePhotoExit } from './use-photo-exit'
import type { usePhotoPager } from './use-photo-pager'
import type { usePhotoZoom } from './use-photo-zoom'
import { useTimer } from './use-timer'

export interface PhotoFingerOptions {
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

/** Tells taps, holds, swipes and pinches apart. */
export function usePhotoFingers({ isCovered, pager, zoom, exit, tell }: PhotoFingerOptions) {
  const singleTap = useTimer()
  const longPress = useTimer()
  let gesture: PhotoGesture | null = null
  let drag: Point = { x: 0, y: 0 }
  let lastTap: (Point & { at: number }) | null = null
  let isSecondTap = false
  let isHeld = false
  let wasPinched = false

  function forgetTap(): void {
    lastTap = null
    isSecondTap = false
    singleTap.stop()
  }

  function isNearLastTap(point: Point): boolean {
    if (!lastTap || Date.now() - lastTap.at > DOUBLE_TAP_MS) return false
    return distance(lastTap, point) <= TAP_RADIUS_PX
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
    // A finger that has moved is dragging, and one already lifted left no gesture, so neither
    // becomes a hold.
    if (!gesture || gesture.moved) return
    forgetTap()
    isHeld = true
    tell('longpress')
  }

  function tap(point: Point): void {
    // isSecondTap was decided when the finger came down, so a second tap still counts if it is
    // lifted after the 280 ms have passed.
    if (isSecondTap || isNearLastTap(point)) {
      forgetTap()
      zoom.toggle(point)
      return
    }
    lastTap = { ...point, at: Date.now() }
    singleTap.start(DOUBLE_TAP_MS, () => {
      lastTap = null
      dismissTopmost()
    })
  }

  function end({ x, y }: Point, isTap: boolean): void {
    if (isTap) return tap({ x, y })
    forgetTap()
    // A drag of -60 by 20 is a swipe and turns to the next photo; -40 by 0 is too short and slides
    // back.
    const isSwipe = Math.abs(drag.x) >= SWIPE_PX && Math.abs(drag.x) > Math.abs(drag.y)
    if (exit.isPulling()) {
      if (!exit.release()) zoom.startSnap()
    } else if (isSwipe && !zoom.zoomed.value) pager.turn(drag.x < 0 ? 1 : -1)
    else pager.settleBack()
  }

  return {
    dismissTopmost,
    isDown: (): boolean => gesture !== null,
    wasPinched: (): boolean => wasPinched,

    press(finger: Finger): void {
      tell('sessionStart')
      if (isCovered()) return
      isHeld = false
      wasPinched = false
      // The first tap's dismissal must not fire while a second finger press is under way; lastTap
      // stays, so that the press can still be matched with it.
      singleTap.stop()
      zoom.endSnap()
      // A running page turn and snap are ended before begin reads the transform, so the gesture
      // starts from settled values.
      pager.finish()
      isSecondTap = isNearLastTap(finger)
      begin([finger])
      longPress.start(LONG_PRESS_MS, hold)
    },

    pinch(fingers: Finger[]): void {
      // A third finger changes nothing; a second that comes back begins anew.
      if (wasPinched && gesture && gesture.startPoints.length > 1) return
      tell('sessionStart')
      wasPinched = true
      isHeld = false
      longPress.stop()
      forgetTap()
      zoom.endSnap()
      pager.finish()
      // Drops a pull that the first finger had begun, as two fingers now scale the photo.
      exit.reset()
      begin(fingers)
    },

    move(fingers: Finger[]): void {
      if (!gesture || isHeld || isCovered()) return
      zoom.follow(gesture, fingers)
      if (!gesture.moved) return
      longPress.stop()
      singleTap.stop()
      const [finger] = fingers
      const [start] = gesture.startPoints
      if (fingers.length > 1 || !finger || !start || zoom.zoomed.value) return
      drag = { x: finger.x - start.x, y: finger.y - start.y }
      // A pull begins only while the strip is in its place and no pinch came before. Once begun,
      // it keeps the finger even if the drag turns sideways, so the photo doesn't jump between
      // pull and strip.
      const isDownward = drag.y > Math.abs(drag.x) && !pager.offset.value && !wasPinched
      if (isDownward || exit.isPulling()) exit.pullTo(drag.x, drag.y)
      else pager.drag(drag.x, drag.y)
    },

    /** `finger` was lifted, `rest` are those that stay. */
    lift(finger: Point, rest: Finger[] = []): void {
      longPress.stop()
      const ended = gesture
      gesture = null
      // The finger that opened the menu by holding ends here, so its lifting is neither a tap nor
      // a swipe.
      if (isHeld) {
        isHeld = false
        tell('openingFingerUp')
      } else if (isCovered()) {
        forgetTap()
        pager.reset()
        // No gesture means that the touch began while the photo was covered, so it is a tap on the
        // cover. If the cover came up during a gesture, lifting the finger must not close it.
        if (!ended) tell('dismissSheet')
      } else if (ended && rest.length) {
        pager.reset()
        // The remaining fingers start from where they are now, which avoids a jump after a pinch.
        // wasPinched stays true, so lifting the last one isn't a tap.
        begin(rest, ended.moved)
      } else if (ended) end(finger, !wasPinched && !ended.moved)
    },

    /** The phone took the fingers for something of its own. */
    cancel(): void {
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
    },

    reset(): void {
      longPress.stop()
      forgetTap()
      gesture = null
      isHeld = false
    },
  }
}
