/*
 * Plays the short connect and hang-up sounds if the phone's tier allows them, and logs one that
 * failed or changed the audio category. Calling prepare early asks for the tier ahead of the first
 * sound.
 */
import { playVoiceCallSfxDetailed } from '../../call/bridge/call-sound'
import type { CallParts } from '../call-parts'
import { knownCallTier, resolveCallTier } from './device-tier'

/** The short sounds at a call's turns, where the phone can play them beside the talk. */
export function createCallSounds({ state, logTogether }: CallParts) {
  return {
    prepare: (): void => void resolveCallTier(),
    async play(kind: 'connected' | 'hangup'): Promise<boolean> {
      // A hang-up takes the tier known so far, so that the end of the call doesn't wait for the
      // phone's answer.
      const tier = state.hangingUp ? knownCallTier() : await resolveCallTier()
      if (!tier.callSfxEnabled) return false
      const { played, categoryChanged, err } = await playVoiceCallSfxDetailed(kind)
      if (!played || categoryChanged) {
        logTogether('call_sfx.fail', { kind, played, categoryChanged, err, tier: tier.name }, 'warn')
      }
      return played
    },
  }
}

export type CallSounds = ReturnType<typeof createCallSounds>
