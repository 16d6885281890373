/*
 * Holds the transform of the middle photo and changes it by fingers, double tap or wheel. Fingers
 * and wheel take effect directly, while a double tap raises isSnapping for 220 ms so that the
 * change can be animated. Apart from the return to IDENTITY, each change is clamped to the stage
 * and photo as measured at that moment.
 */
import { computed, ref, shallowRef } from 'vue'
import { followFingers, type Finger, type PhotoGesture } from './photo-gesture'
import { clampTransform, IDENTITY, isZoomed, scaleAround, type Point, type Size } from './photo-transform'
import { useTimer } from './use-timer'

const SNAP_MS = 220
const DOUBLE_TAP_SCALE = 2
/** So many px of the wheel double the size, or halve it. */
const WHEEL_PX = 300

/** Where the photo in the middle lies, and how large it is. */
export function usePhotoZoom(measure: () => { stage: Size; centre: Point; photo: Size }) {
  const transform = shallowRef(IDENTITY)
  /** The next change is shown as a movement. */
  const isSnapping = ref(false)
  const snap = useTimer()

  function endSnap(): void {
    snap.stop()
    isSnapping.value = false
  }

  function startSnap(): void {
    isSnapping.value = true
    // Starting again replaces the waiting endSnap, so a second snap gets its full time.
    snap.start(SNAP_MS, endSnap)
  }

  function scaleTo(scale: number, point: Point): void {
    const { stage, centre, photo } = measure()
    transform.value = clampTransform(scaleAround(transform.value, scale, point, point, centre), stage, photo)
  }

  return {
    transform,
    isSnapping,
    startSnap,
    endSnap,
    zoomed: computed(() => isZoomed(transform.value)),

    follow(gesture: PhotoGesture, fingers: Finger[]): void {
      const { stage, centre, photo } = measure()
      transform.value = clampTransform(followFingers(gesture, fingers, transform.value, centre), stage, photo)
    },

    toggle(point: Point): void {
      // Raised before the transform changes, so that both reach the view together.
      startSnap()
      if (isZoomed(transform.value)) transform.value = IDENTITY
      else scaleTo(DOUBLE_TAP_SCALE, point)
    },

    turnWheel({ deltaY, clientX: x, clientY: y }: WheelEvent): void {
      endSnap()
      // A deltaY of -150 multiplies the scale by 2 ** 0.5, about 1.41, and 150 undoes it, unless
      // the clamp cuts in.
      scaleTo(transform.value.scale * 2 ** (-deltaY / WHEEL_PX), { x, y })
    },

    reset(): void {
      endSnap()
      transform.value = IDENTITY
    },
  }
}
