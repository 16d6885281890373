/*
 * Turns the pointer events on the button into calls of `start`, `end` and `cancel`. A press
 * records its pointer in `held`, and events of other pointers are ignored. Letting go, losing the
 * pointer, a lock or the time limit clears `held` and the timers before the owner is told. The
 * phase comes from outside: changing to 'holding' starts the clock, changing to 'idle' or
 * 'transcribing' drops the pointer without calling an event.
 */
import { onBeforeUnmount, ref, watch, type Ref } from 'vue'
import { logComposerEvent } from '../data/meet-log'
import type { VoicePhase } from '../session/use-meet-voice-input'
import { isInVoiceCancelZone, VOICE_HOLD_MAX_MS } from './voice-hold-rules'

const TICK_MS = 200

export interface VoiceHoldEvents {
  start(): void
  end(cancelled: boolean): void
  cancel(): void
}

/** The finger on the button: press and talk, let go to send, move up to take it back. */
export function useVoiceHold(
  phase: () => VoicePhase,
  isDisabled: () => boolean,
  locks: () => Record<'waiting' | 'ended' | 'plusLocked', boolean>,
  events: VoiceHoldEvents,
): {
  cancelling: Readonly<Ref<boolean>>
  elapsedMs: Readonly<Ref<number>>
  reset(): void
  on: Record<string, (event: PointerEvent) => void>
} {
  const cancelling = ref(false)
  const elapsedMs = ref(0)
  let held: { pointerId: number; element: Element; startY: number } | null = null
  let ticker: ReturnType<typeof setInterval> | undefined
  let finishTimer: ReturnType<typeof setTimeout> | undefined

  function stopTimers(): void {
    clearInterval(ticker)
    clearTimeout(finishTimer)
  }

  function release(): void {
    const { pointerId, element } = held ?? {}
    held = null
    cancelling.value = false
    try {
      if (pointerId !== undefined) element?.releasePointerCapture(pointerId)
    } catch {
      // The browser had let go of it already.
    }
  }

  function reset(): void {
    stopTimers()
    release()
  }

  // With nothing held the left side is undefined, which matches no pointer id, so a late pointerup
  // after a time-out does nothing.
  const isHeld = ({ pointerId }: PointerEvent): boolean => held?.pointerId === pointerId

  function press(event: PointerEvent): void {
    const isOtherButton = event.pointerType === 'mouse' && event.button !== 0
    if (phase() !== 'idle' || isDisabled() || isOtherButton) return
    stopTimers()
    const element = event.currentTarget as Element
    held = { pointerId: event.pointerId, element, startY: event.clientY }
    cancelling.value = false
    try {
      element.setPointerCapture(event.pointerId)
    } catch {
      // Without it the hold ends at the button's edge.
    }
    logComposerEvent('voice:hold_start')
    events.start()
  }

  function move(event: PointerEvent): void {
    if (!held || !isHeld(event) || !['starting', 'holding'].includes(phase())) return
    const isInZone = isInVoiceCancelZone(held.startY, event.clientY)
    // Goes on only when the finger crosses the border, which gives one log entry for each
    // crossing.
    if (isInZone === cancelling.value) return
    cancelling.value = isInZone
    logComposerEvent(isInZone ? 'voice:cancel_zone' : 'voice:cancel_back')
  }

  function letGo(event: PointerEvent): void {
    if (!isHeld(event)) return
    // Has to be read before `reset`, which sets it to false; otherwise a hold taken back would be
    // sent.
    const isCancelled = cancelling.value
    reset()
    logComposerEvent(isCancelled ? 'voice:cancelled' : 'voice:release')
    events.end(isCancelled)
  }

  // The browser took the pointer away, so nothing tells whether the user meant to send; the hold
  // is cancelled.
  function lose(event: PointerEvent): void {
    if (!isHeld(event)) return
    reset()
    logComposerEvent('voice:pointer_cancel')
    events.cancel()
  }

  function finishLongHold(): void {
    // The watcher that stops this timer may run a little after the phase changes, so the phase is
    // asked again.
    if (phase() !== 'holding') return
    const isCancelled = cancelling.value
    logComposerEvent('voice:auto_finish', { cancelled: isCancelled })
    reset()
    events.end(isCancelled)
  }

  watch(phase, (now) => {
    // Each change of phase starts from zero. The time spent in 'starting' doesn't count towards
    // the minute.
    stopTimers()
    elapsedMs.value = 0
    if (now === 'holding') {
      const start = Date.now()
      ticker = setInterval(() => {
        // A late tick could pass the limit, so the value is capped at 60,000.
        elapsedMs.value = Math.min(VOICE_HOLD_MAX_MS, Date.now() - start)
      }, TICK_MS)
      finishTimer = setTimeout(finishLongHold, VOICE_HOLD_MAX_MS)
    } else if (now === 'idle' || now === 'transcribing') release()
  })
  // The sync flush cancels the hold as soon as a lock is set, before a pointerup could still end
  // it as a message. `isDisabled` is asked only at the press.
  watch(
    () => Object.values(locks()).includes(true),
    (isLocked) => {
      if (!isLocked || !held) return
      logComposerEvent('voice:reset_locked', locks())
      reset()
      events.cancel()
    },
    { flush: 'sync' },
  )
  // Clears timers and pointer without calling `end` or `cancel`.
  onBeforeUnmount(reset)

  return {
    cancelling,
    elapsedMs,
    reset,
    on: { pointerdown: press, pointermove: move, pointerup: letGo, pointercancel: lose },
  }
}
