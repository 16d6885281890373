import { VOICE_CALL_RING_WAIT_MS } from '@/apps/chat/data/voice-call-settings'
import { logCallStep } from '../../call/call-steps'
import type { CallParts } from '../call-parts'
import type { ConnectedCall } from './connect-call'
import type { StartRun } from './start-run'

/** How the sound of a call comes up, in the order in which `bringUp` asks for it. */
export interface MediaPath {
  /** Makes the phone ready while it still rings. */
  prepare(): Promise<void>
  /** The server has agreed: both can talk from now on. */
  open(connected: ConnectedCall): Promise<void>
  /** Undoes all of it when the call is over before it began. */
  abandon(): Promise<void>
}

/** Nobody answers at once; an accepted call has rung long enough. */
export async function letItRing({ state }: CallParts, run: StartRun): Promise<void> {
  if (!state.incoming) {
    const remainMs = (state.ringStartedAtMs || Date.now()) + VOICE_CALL_RING_WAIT_MS - Date.now()
    if (remainMs > 0) {
      logCallStep('ring.wait', { remainMs, floorMs: VOICE_CALL_RING_WAIT_MS })
      await new Promise((resolve) => setTimeout(resolve, remainMs))
    }
  }
  if (!run.isCurrent()) logCallStep('ring.wait.aborted', {}, 'warn')
  run.check()
}
