/*
 * Puts a call on hold for lack of funds without hanging up: billing and the clock stop, the user
 * is told, and the microphone and speech recognition are shut off. The shut-off repeats on a timer
 * until the halt is lifted or the call ends.
 */
import { showBatteryInsufficientBanner } from '@/core/notices/global-action-banner'
import { setRealtimeVoiceMicMuted } from '../../call/bridge/voice-connection'
import { logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'

const REPEAT_MS = 5000

const ignore = () => undefined

/** Nothing is left to pay with: the call stays connected, but no longer hears the user. */
export function createBillingHalt(call: CallParts) {
  const { state } = call
  let timer: ReturnType<typeof setTimeout> | undefined

  function silence(): void {
    void setRealtimeVoiceMicMuted(true).catch(ignore)
    state.session?.suspendAsr().catch(ignore)
    // Clearing first keeps a single chain of repeats, even when a halt is asserted again while one
    // is running.
    clearTimeout(timer)
    timer = setTimeout(() => {
      if (state.billingHalt && !state.hangingUp && state.phase !== 'ended') silence()
    }, REPEAT_MS)
  }

  function stopListening(reason: string): void {
    state.micOn = false
    // For a call that the phone owns, the page sends no mute commands and starts no timer.
    if (!state.nativeOwned) silence()
    logCallStep('billing.halt.asr_stop', { reason })
  }

  return {
    stopListening,
    begin(source: string): void {
      if (state.hangingUp || state.phase === 'ended') return
      // A repeated halt only shuts off listening again; the banner is not shown twice.
      if (state.billingHalt) return stopListening(`reassert:${source}`)
      call.clock.closeBillable()
      state.billingHalt = true
      call.clock.stop()
      if (state.togetherOn) call.together.stopTick()
      state.partialText = ''
      call.idle.mark()
      showBatteryInsufficientBanner()
      stopListening(source)
      logCallStep('billing.halt', { source })
    },
    stop: (): void => clearTimeout(timer),
  }
}

export type BillingHalt = ReturnType<typeof createBillingHalt>
