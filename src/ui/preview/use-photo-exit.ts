/*
 * Works out where the photo is drawn while it leaves. A running collapse outranks a finger's pull,
 * and a pull outranks the zoom transform; shown and backdrop follow from that order. release turns
 * a long enough pull into dismiss, which picks a target and lets leave run the collapse before
 * onGone is called.
 */
import { computed, shallowRef, type Ref } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import type { PhotoTransform, Point } from './photo-transform'
import { useTimer } from './use-timer'

export interface ScreenBox {
  left: number
  top: number
  width: number
  height: number
}

interface PhotoExitOptions {
  transform: Readonly<Ref<PhotoTransform>>
  photo: () => HTMLElement | null
  closeTo: () => ScreenBox | null | undefined
  onGone: () => void
}

export const COLLAPSE_MS = 280
/** Pulled down further than this, the photo is let go. */
const LET_GO_PX = 96

/** The photo on its way out: pulled down by a finger, or shrinking back into the picture that it came from. */
export function usePhotoExit({ transform, photo, closeTo, onGone }: PhotoExitOptions) {
  const pull = shallowRef<Point | null>(null)
  const collapse = shallowRef<{ transform: PhotoTransform; radius: number } | null>(null)
  const collapsing = useTimer()

  /** 0 at rest, 1 when it has been pulled over half the screen. */
  const pulled = computed(() => Math.min(1, Math.max(0, pull.value?.y ?? 0) / (window.innerHeight / 2)))
  // With a window 800 px high, a pull of 200 px gives pulled 0.5, so the scale is 0.8 and the
  // backdrop 0.6. An upward pull counts as 0 and keeps full size.
  const shown = computed<PhotoTransform>(() => {
    if (collapse.value) return collapse.value.transform
    return pull.value ? { ...pull.value, scale: 1 - pulled.value * 0.4 } : transform.value
  })

  function reset(): void {
    collapsing.stop()
    pull.value = null
    collapse.value = null
  }

  function leave(to: PhotoTransform, radius: number): void {
    collapse.value = { transform: to, radius }
    // onGone is called while the collapse still stands; resetting first would put the photo back
    // at its resting transform.
    collapsing.start(COLLAPSE_MS, () => {
      onGone()
      reset()
    })
  }

  function dismiss(): void {
    // A second call during the collapse is ignored, so the target and the timer stay as they are.
    if (collapse.value) return
    const box = photo()?.getBoundingClientRect()
    const target = closeTo()
    const { scale, x, y } = shown.value
    if (prefersReducedMotion() || !box?.width || !box.height) onGone()
    else if (target?.width && target.height) {
      // The box is measured as drawn, so the factor multiplies the present scale. A 400 by 300 box
      // going to 100 by 100 at scale 1 gets min(0.25, 0.33) = 0.25.
      const next = scale * Math.min(target.width / box.width, target.height / box.height)
      const move = {
        x: x + target.left + target.width / 2 - box.left - box.width / 2,
        y: y + target.top + target.height / 2 - box.top - box.height / 2,
      }
      // The radius is divided by the scale because it shrinks along with the photo: 50 px on
      // screen at scale 0.25 needs 200.
      leave({ scale: next, ...move }, Math.min(target.width, target.height) / 2 / next)
    } else if (pull.value) leave({ scale, x, y: window.innerHeight }, 0)
    else onGone()
  }

  return {
    shown,
    collapse,
    backdrop: computed(() => (collapse.value ? 0 : 1 - pulled.value * 0.8)),
    reset,
    dismiss,
    pullTo: (x: number, y: number): void => void (pull.value = { x, y }),
    isPulling: (): boolean => pull.value !== null,
    /** Answers whether the photo went. */
    release(): boolean {
      // Exactly 96 px isn't enough: the pull is dropped and the photo returns.
      const goes = (pull.value?.y ?? 0) > LET_GO_PX
      if (goes) dismiss()
      else pull.value = null
      return goes
    },
  }
}
