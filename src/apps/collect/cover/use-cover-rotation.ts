/*
 * Turns a pointer gesture on an item's handle into reported rotations. A gesture starts as pending
 * and becomes a drag by moving or a hold by waiting, whichever comes first; a release while still
 * pending adds one step. Each gesture measures from the rotation the item had at the start, not
 * from the last one reported. Starting again or disposing the scope stops the running gesture with
 * its timer and animation frame.
 */
import { onScopeDispose } from 'vue'
import type { CollectCoverItem } from '../data/collect-records'
import { normalizeCoverRotation } from './notebook-texts'
import { followPointer } from './pointer-gesture'

const HOLD_MS = 260
const START_PX = 4
const STEP = 15
const DEGREES_PER_SECOND = 90
const CLICK_AFTER_GESTURE_MS = 450

/** The handle that turns an item: tapped a step, held a steady spin, dragged as far as the finger goes. */
export function useCoverRotation(rotate: (itemId: string, rotation: number) => void) {
  let noClicksUntil = 0
  let stop: (() => void) | undefined
  onScopeDispose(() => stop?.())

  function start(event: PointerEvent, { id, rotation }: CollectCoverItem): void {
    if (event.button !== 0) return
    event.preventDefault()
    event.stopPropagation()
    stop?.()
    // The turn is measured around the centre of the handle's parent, taken once at the start.
    const box = (event.currentTarget as HTMLElement).parentElement?.getBoundingClientRect()
    if (!box) return
    const [centerX, centerY] = [box.left + box.width / 2, box.top + box.height / 2]
    const angleOf = ({ clientX, clientY }: PointerEvent) =>
      (Math.atan2(clientY - centerY, clientX - centerX) * 180) / Math.PI
    const startAngle = angleOf(event)
    let phase: 'pending' | 'hold' | 'drag' = 'pending'
    let last = rotation
    let frame = 0
    const report = (degrees: number) => {
      const turned = normalizeCoverRotation(degrees)
      // Rounding gives the same degree for many events, so only changes are reported.
      if (turned !== last) rotate(id, (last = turned))
    }
    const spin = (since: number) => () => {
      // Uses elapsed time and not a count of frames: half a second adds 45 degrees at any frame
      // rate.
      report(rotation + ((performance.now() - since) / 1000) * DEGREES_PER_SECOND)
      frame = requestAnimationFrame(spin(since))
    }
    const timer = setTimeout(() => {
      phase = 'hold'
      spin(performance.now())()
    }, HOLD_MS)
    const rest = () => {
      clearTimeout(timer)
      cancelAnimationFrame(frame)
    }
    const letGo = followPointer(event, {
      move(moved) {
        const travel = Math.hypot(moved.clientX - event.clientX, moved.clientY - event.clientY)
        if (phase === 'pending' && travel >= START_PX) {
          phase = 'drag'
          rest()
        }
        if (phase !== 'drag') return
        // Takes the shorter way across the seam at 180: from 170 to -170 is -340, which becomes
        // 200 and then a turn of 20.
        report(rotation + ((((angleOf(moved) - startAngle + 540) % 360) + 360) % 360) - 180)
      },
      up() {
        rest()
        noClicksUntil = performance.now() + CLICK_AFTER_GESTURE_MS
        if (phase === 'pending') report(rotation + STEP)
      },
      cancel: rest,
    })
    stop = () => {
      letGo()
      rest()
    }
  }

  return {
    start,
    /** From the keyboard. */
    step({ id, rotation }: CollectCoverItem): void {
      if (performance.now() >= noClicksUntil) rotate(id, normalizeCoverRotation(rotation + STEP))
    },
  }
}
