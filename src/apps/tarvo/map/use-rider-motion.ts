/*
 * Moves a point along an SVG path so that it follows a progress share between 0 and 1. Each change
 * of progress starts a new animation from the share shown last, cancelling the one before; a
 * change of phase starts over at 0 on the new path. While pathOf yields no element, the share is
 * remembered but the point stays as it was.
 */
import { nextTick, onMounted, onUnmounted, ref, shallowRef, watch } from 'vue'
import { headingFor, HOME, type Point, type RiderWay } from './rider-way'

export type RiderPhase = 'approach' | 'deliver'

const JUMP_BELOW = 0.0005
const STEADY_BELOW = 0.03
const STEADY_MS = 1000
const CATCH_UP_MS = 900
const LOOK_PX = 4

/**
 * NaN counts as 0.
 */
const clamp = (value: number) => Math.min(1, Math.max(0, value || 0))

interface Motion {
  progress: () => number
  phase: () => RiderPhase
  way: () => RiderWay
  pathOf: (phase: RiderPhase) => SVGPathElement | null
}

/** Where the rider is and looks to, gliding between the shares of the way that the page tells. */
export function useRiderMotion({ progress, phase, way, pathOf }: Motion) {
  const point = shallowRef<Point | null>(null)
  const heading = ref(HOME.x < way().shop.x ? 4 : 0)
  let shown = clamp(progress())
  let frame = 0

  function place(share: number): void {
    shown = share
    const path = pathOf(phase())
    if (!path) return
    const length = path.getTotalLength()
    const along = length * share
    // At either end one sample falls on the rider itself, so the direction still comes from a
    // stretch of 4 units.
    const behind = path.getPointAtLength(Math.max(along - LOOK_PX, 0))
    const ahead = path.getPointAtLength(Math.min(along + LOOK_PX, length))
    const { x, y } = path.getPointAtLength(along)
    point.value = { x, y }
    heading.value = headingFor(heading.value, ahead.x - behind.x, ahead.y - behind.y)
  }

  function glide(): void {
    cancelAnimationFrame(frame)
    const from = shown
    const to = clamp(progress())
    const difference = Math.abs(to - from)
    if (difference < JUMP_BELOW) return place(to)
    // Small steps run evenly, larger ones slow down toward the end: at half the time they have
    // covered 0.75 of the way.
    const isSteady = difference < STEADY_BELOW
    const duration = isSteady ? STEADY_MS : CATCH_UP_MS
    const start = performance.now()
    const step = (now: number): void => {
      const time = clamp((now - start) / duration)
      place(from + (to - from) * (isSteady ? time : 1 - (1 - time) ** 2))
      if (time < 1) frame = requestAnimationFrame(step)
    }
    frame = requestAnimationFrame(step)
  }

  onMounted(async () => {
    await nextTick()
    place(shown)
  })
  watch(progress, glide)
  watch(phase, () => {
    cancelAnimationFrame(frame)
    place(0)
    glide()
  })
  onUnmounted(() => cancelAnimationFrame(frame))
  return { point, heading }
}
