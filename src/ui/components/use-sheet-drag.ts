import { computed, onBeforeUnmount, ref } from 'vue'
import type { Ref } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'

const MOVED_PX = 2
const CLOSE_PX = 72
const FLICK_PX = 40
const FLICK_SPEED = 0.55
export const SETTLE_MS = 180

export interface SheetDrag {
  /** How far the panel stands below its place, in px. */
  offset: Readonly<Ref<number>>
  /** How much of the panel is still in view, 1 to 0. */
  shown: Readonly<Ref<number>>
  isDragging: Readonly<Ref<boolean>>
  /** The panel glides back to its place, or out. */
  isSettling: Readonly<Ref<boolean>>
  start: (event: PointerEvent) => void
  reset: () => void
  /** For the click after a release: true when it only ended a drag. */
  takeMoved: () => boolean
}

/** Lets a finger on the handle pull a sheet down, and close it by distance or by speed. */
export function useSheetDrag(panelHeight: () => number, close: () => void): SheetDrag {
  const offset = ref(0)
  const height = ref(1)
  const shown = computed(() => Math.max(0, 1 - offset.value / height.value))
  const isDragging = ref(false)
  const isSettling = ref(false)
  let moved = false
  let settleTimer: ReturnType<typeof setTimeout> | undefined
  let listening: AbortController | undefined

  function settle(to: number, then?: () => void): void {
    if (prefersReducedMotion()) {
      stop()
      then?.()
      return
    }
    isSettling.value = true
    offset.value = to
    settleTimer = setTimeout(() => {
      stop()
      then?.()
    }, SETTLE_MS)
  }

  function start(event: PointerEvent): void {
    if (event.button !== 0 || isSettling.value) return
    stop()
    moved = false
    isDragging.value = true
    height.value = panelHeight() || window.innerHeight
    const { pointerId, clientY: startY } = event
    const startedAt = performance.now()
    const handle = event.currentTarget as HTMLElement

    const only = (act: (event: PointerEvent) => void) => (event: PointerEvent) => {
      if (event.pointerId === pointerId) act(event)
    }
    const move = only(({ clientY }) => {
      const dy = clientY - startY
      if (Math.abs(dy) > MOVED_PX) moved = true
      offset.value = Math.max(0, dy)
    })
    const release = only(({ clientY }) => {
      letGo()
      const distance = offset.value
      const speed = Math.abs(clientY - startY) / Math.max(1, performance.now() - startedAt)
      if (distance >= CLOSE_PX || (distance >= FLICK_PX && speed >= FLICK_SPEED)) {
        settle(height.value, close)
      } else settle(0)
    })
    const cancel = only(() => {
      letGo()
      settle(0)
    })

    listening = new AbortController()
    const { signal } = listening
    const captured = capturePointer(handle, pointerId)
    const target = captured ? handle : window
    const options = { signal, capture: !captured }
    target.addEventListener('pointermove', move as EventListener, options)
    target.addEventListener('pointerup', release as EventListener, options)
    target.addEventListener('pointercancel', cancel as EventListener, options)
  }

  function letGo(): void {
    listening?.abort()
    isDragging.value = false
  }

  /** `moved` outlives this: the click that follows the release still asks for it. */
  function stop(): void {
    clearTimeout(settleTimer)
    letGo()
    isSettling.value = false
    offset.value = 0
  }

  onBeforeUnmount(stop)

  return {
    offset,
    shown,
    isDragging,
    isSettling,
    start,
    reset: () => {
      stop()
      moved = false
    },
    takeMoved: () => {
      const was = moved
      moved = false
      return was
    },
  }
}

function capturePointer(handle: HTMLElement, pointerId: number): boolean {
  if (typeof handle.setPointerCapture !== 'function') return false
  try {
    handle.setPointerCapture(pointerId)
    return true
  } catch {
    return false // the pointer has already gone; the window still hears its end
  }
}
