import type { useWechat } from '@/core/root/use-wechat'
import type { LogCallStep } from '../call/call-steps'
import type { MediaRecovery } from '../call/media/media-recovery'
import type { createRecoveryTriggers } from '../call/media/recovery-triggers'
import type { RecordingControl } from '../call/recording-control'
import type { VoiceCallState } from '../call/voice-call-state'
import type { CallEnding } from './call-ending'
import type { CallPeer } from './call-peer'
import type { BillingHalt } from './clock/billing-halt'
import type { CallClock } from './clock/call-clock'
import type { IdleWatch } from './clock/idle-watch'
import type { StatusTip } from './status-tip'
import type { AudioOutput } from './talk/audio-output'
import type { CallTalk } from './talk/call-talk'
import type { Subtitles } from './talk/subtitles'
import type { CallSounds } from './together/call-sounds'
import type { TogetherMode } from './together/together-mode'

/**
 * The parts of one call's page, joined once by `useVoiceCall`. They lean on each other, so each takes them all
 * and asks for another only when it is used.
 */
export interface CallParts {
  state: VoiceCallState
  /** The chat app, through which the server learns of the call. */
  chat: ReturnType<typeof useWechat>
  tip: StatusTip
  peer: CallPeer
  clock: CallClock
  idle: IdleWatch
  halt: BillingHalt
  talk: CallTalk
  output: AudioOutput
  subtitles: Subtitles
  sounds: CallSounds
  together: TogetherMode
  recovery: MediaRecovery
  triggers: ReturnType<typeof createRecoveryTriggers>
  recording: RecordingControl
  ending: CallEnding
  logTogether: LogCallStep
  /** Keeps the buttons as they are while the page goes. */
  freezeDock(): void
  /** Closes the page, as soon as nothing lies over it. */
  leave(): void
}
