/*
 * Finds the current photo and its neighbours and moves the strip by offset. drag follows the
 * finger, while turn and settleBack slide to a resting place and let a timer call finish. Only
 * finish reports a turn through onTurned; reset drops it silently.
 */
import { computed, ref } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import { useTimer } from './use-timer'

export interface PhotoPreviewItem {
  id: string
  src: string
}

interface PhotoPagerOptions {
  items: () => readonly PhotoPreviewItem[]
  currentId: () => string
  /** A zoomed photo has no neighbours. */
  hasNeighbours: () => boolean
  stageWidth: () => number
  /** The neighbour has taken the middle. */
  onTurned: (id: string) => void
}

const SETTLE_MS = 200
const EDGE_RESISTANCE = 0.35
const MOVE_PX = 8

/** The strip on which the photos lie side by side. */
export function usePhotoPager(options: PhotoPagerOptions) {
  const offset = ref(0)
  const isSettling = ref(false)
  const settle = useTimer()
  let target: PhotoPreviewItem | null = null

  const index = computed(() => options.items().findIndex(({ id }) => id === options.currentId()))
  const current = computed(() => options.items()[index.value])
  // At either end the index runs out of the list and gives undefined, so the first and last photo
  // need no check of their own.
  const neighbour = (step: 1 | -1) =>
    options.hasNeighbours() ? options.items()[index.value + step] : undefined
  const previous = computed(() => neighbour(-1))
  const next = computed(() => neighbour(1))

  function reset(): void {
    settle.stop()
    target = null
    isSettling.value = false
    offset.value = 0
  }

  function finish(): void {
    // target is kept before reset clears it, and the strip is back at 0 before the new photo is
    // announced.
    const turnedTo = target
    reset()
    if (turnedTo) options.onTurned(turnedTo.id)
  }

  function slideTo(left: number): void {
    isSettling.value = !prefersReducedMotion()
    offset.value = left
    settle.start(isSettling.value ? SETTLE_MS : 0, finish)
  }

  return {
    offset,
    isSettling,
    current,
    previous,
    next,
    reset,
    /** Ends a running page turn at once. */
    finish,

    drag(dx: number, dy: number): void {
      const isSideways = Math.abs(dx) > MOVE_PX && Math.abs(dx) > Math.abs(dy)
      // Without a neighbour the strip lags behind the finger: 100 px of drag moves it 35 px.
      const resistance = (dx < 0 ? next.value : previous.value) ? 1 : EDGE_RESISTANCE
      offset.value = isSideways ? dx * resistance : 0
    },

    turn(step: 1 | -1): void {
      target = (step > 0 ? next.value : previous.value) ?? null
      // On a stage 390 px wide, turn(1) slides to -390. Without a neighbour it slides to 0 and
      // finish has no turn to report.
      if (target && prefersReducedMotion()) finish()
      else slideTo(target ? -step * options.stageWidth() : 0)
    },

    settleBack(): void {
      if (offset.value) slideTo(0)
    },
  }
}
