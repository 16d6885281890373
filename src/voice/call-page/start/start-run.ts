import type { VoiceCallState } from '../../call/voice-call-state'

/** Ends a step whose start was overtaken. */
export class CallAborted extends Error {
  override readonly name = 'CallAborted'

  constructor() {
    super('voice_bootstrap_aborted')
  }
}

/** One attempt to bring the call up: over as soon as another begins or the call ends. */
export interface StartRun {
  isCurrent(): boolean
  /** Throws `CallAborted` once it is over. */
  check(): void
}

export function beginRun(state: VoiceCallState): StartRun {
  state.bootstrapEpoch += 1
  const epoch = state.bootstrapEpoch
  const isCurrent = () =>
    state.bootstrapEpoch === epoch && !state.hangingUp && !state.endedMainChain && state.phase !== 'ended'
  return {
    isCurrent,
    check() {
      if (!isCurrent()) throw new CallAborted()
    },
  }
}
