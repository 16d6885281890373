/*
 * Decides at each tick whether the current minute of quiet company should ask the server for a
 * sound, and plays what comes back. Minutes count from the start of together mode: even ones are
 * passed over, odd ones get a random delay and then a request. `handled` is the highest minute
 * that is done with, while `notBefore` and `lastAsked` steer the retry after a failure. Leaving
 * quiet company drops a waiting timer.
 */
import { shallowReactive } from 'vue'
import { getTogetherModeStartedAt } from '@/apps/chat/data/calls/together-mode'
import { errorText } from '../../call/bridge/native-steps'
import { logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'
import { AmbientSound } from './ambient-sound'

const MINUTE_MS = 60_000
const DELAY_MS = { least: 5000, most: 25_000 }
const RETRY_MS = { soundIsMade: 1500, other: 3000 }

/**
 * Both ends can occur: the random part runs from 0 to 20000, so the delay lies between 5000 and
 * 25000 ms.
 */
const randomDelay = () => DELAY_MS.least + Math.floor(Math.random() * (DELAY_MS.most - DELAY_MS.least + 1))

/** Every other minute of quiet company the server is asked for something to hear. */
export function createAmbientBeats(
  { state, chat, logTogether }: CallParts,
  eventIdOf: (minute: number) => string,
) {
  const shown = shallowReactive({ isOn: true })
  const sound = new AmbientSound(logTogether)
  let handled = 0
  let isAsking = false
  let notBefore = 0
  let lastAsked = 0
  let delayed: { minute: number; timer: ReturnType<typeof setTimeout> } | null = null

  // Asked again when the delay is over and when the answer arrives, since the call can change
  // during either wait.
  const isQuiet = () =>
    state.togetherOn && !state.hangingUp && state.phase === 'live' && !state.billingHalt && state.voiceCallId
  // Doesn't go backwards: an answer for minute 3 that comes after minute 4 was settled leaves
  // `handled` at 4.
  const settle = (minute: number) => void (handled = Math.max(handled, minute))

  // Gives back the minute that was waiting, or 0 for none; settling 0 changes nothing.
  function dropDelayed(): number {
    const minute = delayed?.minute ?? 0
    clearTimeout(delayed?.timer)
    delayed = null
    return minute
  }

  function skip(boundary: number, during?: string): void {
    settle(boundary)
    logCallStep('together.audio.beat.skip_toggle_off', { boundary, ...(during && { during }) })
  }

  async function ask(minute: number): Promise<void> {
    if (!isQuiet()) return
    if (!shown.isOn) return skip(minute, 'fire')
    const { conversationLocalId, voiceCallId } = state
    isAsking = true
    // Remembered even if the request fails, so that tick repeats this minute without a second
    // random delay.
    lastAsked = minute
    try {
      const ack = await chat.submitVoiceCallTogetherAudioBeat(
        conversationLocalId,
        voiceCallId,
        minute,
        true,
        eventIdOf(minute),
      )
      settle(minute)
      notBefore = 0
      const { togetherAudioAction, togetherAudioUrl, togetherAudioVolume, togetherAudioKind } = ack
      if (togetherAudioAction === 'play' && togetherAudioUrl && isQuiet() && shown.isOn) {
        sound.play(togetherAudioUrl, togetherAudioVolume)
      }
      const told = { action: togetherAudioAction, volume: togetherAudioVolume, kind: togetherAudioKind }
      logCallStep('together.audio.beat.ok', { boundary: minute, ...told })
    } catch (error) {
      const code = (error as { code?: string }).code
      const pending = code === 'voice_call_together_audio_pending'
      // A failed minute stays unsettled, and tick asks again after 1.5 seconds if the sound is
      // still being made, or 3 seconds otherwise. The chance ends when the next, even minute is
      // settled over it.
      notBefore = Date.now() + RETRY_MS[pending ? 'soundIsMade' : 'other']
      const detail = { err: errorText(error), code, boundary: minute, pending }
      logCallStep('together.audio.beat.fail', detail, 'warn')
    } finally {
      isAsking = false
    }
  }

  return {
    shown,
    isPlaying: (): boolean => sound.isPlaying,

    /** Once a second. */
    tick(): void {
      if (!isQuiet()) return void dropDelayed()
      const since = getTogetherModeStartedAt(state.voiceCallId)
      if (isAsking || Date.now() < notBefore || since === null) return
      const minute = Math.floor((Date.now() - since) / MINUTE_MS)
      if (minute <= handled) return
      if (minute % 2 === 0) return settle(minute)
      if (!shown.isOn) {
        dropDelayed()
        return skip(minute)
      }
      // The timer for this minute is already running; going on would draw a new delay every second
      // and the request would never come due.
      if (delayed?.minute === minute) return
      // A timer left from an earlier minute is dropped and that minute given up, so no more than
      // one waits.
      settle(dropDelayed())
      if (minute === lastAsked) return void ask(minute)
      const delayMs = randomDelay()
      logCallStep('together.audio.beat.delay', { boundary: minute, delayMs })
      const timer = setTimeout(() => {
        delayed = null
        void ask(minute)
      }, delayMs)
      delayed = { minute, timer }
    },

    toggle(): void {
      shown.isOn = !shown.isOn
      // Switching on needs nothing more, as the next tick looks at the current minute by itself.
      if (shown.isOn) return
      sound.stop()
      if (delayed) skip(dropDelayed(), 'delay')
    },
    reset(): void {
      dropDelayed()
      // Values of an earlier round would hold back a new one: with `handled` at 9, minutes 1 to 9
      // would be passed over.
      handled = notBefore = lastAsked = 0
      isAsking = false
      shown.isOn = true
    },
    stop(): void {
      dropDelayed()
      sound.stop()
    },
  }
}

export type AmbientBeats = ReturnType<typeof createAmbientBeats>
