/*
 * Turns touch and wheel movement into an offset for a calendar stage and, past a third of its
 * height, into a change of month. Movement goes through step, the end of a gesture through release
 * and settle, and endSettling finally resets the state and shows the new month. A positive offset
 * means the older month, a negative one the newer. No new gesture starts while the stage is
 * settling.
 */
import { onScopeDispose, readonly, ref } from 'vue'

const DEAD_ZONE_PX = 8
const RELEASE_SHARE = 1 / 3
const WHEEL_END_MS = 80
/** A little longer than the stage's own transition, whose end may never be told. */
const SETTLE_FALLBACK_MS = 240

export interface MonthDragOptions {
  canDrag: () => boolean
  stageHeight: () => number
  /** The months beside the visible one; null where there is no way on. */
  older: () => string | null
  newer: () => string | null
  /** A month comes into view. */
  ensure: (month: string) => void
  show: (month: string) => void
}

/** Pulls the months of a calendar over the screen: down for the one before, up for the one after. */
export function useMonthDrag(options: MonthDragOptions) {
  const offset = ref(0)
  const incoming = ref<string | null>(null)
  const isSettling = ref(false)
  // The month to show once settling ends; null when the stage just falls back.
  let target: string | null = null
  let gesture: 'touch' | 'wheel' | null = null
  let lastY = 0
  let wheelTimer: ReturnType<typeof setTimeout> | undefined
  let settleTimer: ReturnType<typeof setTimeout> | undefined

  const canStart = (): boolean => !isSettling.value && options.canDrag()

  // Adds a movement to the offset, at most one stage height either way. Without a neighbour on
  // that side the offset stays at 0, and within the dead zone the neighbour isn't reported yet.
  function step(delta: number): void {
    const height = options.stageHeight()
    let next = offset.value + delta
    if (height > 0) next = Math.min(height, Math.max(-height, next))
    const neighbour = next > 0 ? options.older() : options.newer()
    offset.value = neighbour === null ? 0 : next
    incoming.value = Math.abs(offset.value) < DEAD_ZONE_PX ? null : neighbour
    if (incoming.value) options.ensure(incoming.value)
  }

  function release(): void {
    gesture = null
    clearTimeout(wheelTimer)
    // Dragging may have been ruled out since the gesture began; then nothing is turned.
    if (!options.canDrag()) {
      reset()
      return
    }
    const height = options.stageHeight()
    // On a stage of 300 px the turn needs 100 px. An unknown height of 0 never turns, though any
    // offset would reach a third of it.
    const isFar = height > 0 && Math.abs(offset.value) >= height * RELEASE_SHARE
    const month = isFar ? (offset.value > 0 ? options.older() : options.newer()) : null
    if (month) options.ensure(month)
    settle(month ? Math.sign(offset.value) * height : 0, month)
  }

  function settle(to: number, month: string | null): void {
    target = month
    // With no distance left there is no transition to wait for, so the end is called directly.
    if (offset.value === to) {
      endSettling()
      return
    }
    isSettling.value = true
    offset.value = to
    // The transition event or this timer ends the settling, whichever is first; reset clears the
    // timer, so it can't end twice.
    settleTimer = setTimeout(endSettling, SETTLE_FALLBACK_MS)
  }

  function endSettling(): void {
    // Taken before reset, which clears the target.
    const month = target
    reset()
    if (month) options.show(month)
  }

  function reset(): void {
    clearTimeout(wheelTimer)
    clearTimeout(settleTimer)
    isSettling.value = false
    offset.value = 0
    incoming.value = null
    target = gesture = null
  }

  onScopeDispose(reset)

  return {
    offset: readonly(offset),
    incoming: readonly(incoming),
    isSettling: readonly(isSettling),
    reset,
    on: {
      touchstart({ touches }: TouchEvent): void {
        if (!canStart() || touches.length !== 1) return
        // A finger takes over from a wheel pull: its pending release would otherwise end the touch
        // halfway.
        clearTimeout(wheelTimer)
        gesture = 'touch'
        lastY = touches[0]!.clientY
      },
      touchmove({ touches }: TouchEvent): void {
        if (gesture !== 'touch') return
        const { clientY } = touches[0]!
        step(clientY - lastY)
        // step expects the distance since the last move, not since the touch began.
        lastY = clientY
      },
      touchend: () => void (gesture === 'touch' && release()),
      touchcancel: () => void (gesture === 'touch' && release()),
      wheel({ deltaY }: WheelEvent): void {
        if (gesture === 'touch' || !canStart()) return
        gesture = 'wheel'
        // Scrolling down has a positive deltaY and should act like pulling the stage up, so the
        // sign is turned.
        step(-deltaY)
        clearTimeout(wheelTimer)
        // A wheel gives no sign of its end, so 80 ms without another event count as the release.
        wheelTimer = setTimeout(release, WHEEL_END_MS)
      },
    },
    onStageTransitionend({ target: moved, currentTarget, propertyName }: TransitionEvent): void {
      // Transitions of child elements bubble up here, and the stage may animate other properties;
      // neither may end the settling.
      if (isSettling.value && moved === currentTarget && propertyName === 'transform') endSettling()
    },
  }
}
