import type { Dictionary } from '@/platform/read-values'
import type { LogCallStep } from '../call-steps'
import type { VoiceSessionHandlers } from '../session/session-types'
import type { VoiceCallState } from '../voice-call-state'

/** The line that says how the call is doing. */
export interface CallStatusTip {
  /** Stays until it is cleared; with `isAction` a tap on it asks for `retryFromTip`. */
  showSticky(text: string, isAction?: boolean): void
  clear(): void
}

/** What mending a call's sound needs of its page. */
export interface RecoverableCall {
  state: VoiceCallState
  tip: CallStatusTip
  /** What a session of this call and owner tells the page. */
  sessionHandlers(voiceCallId: string, callOwnerToken: string): VoiceSessionHandlers
  /** Makes the call known to the rest of the app, with the state's session. */
  publishActiveCall(): void
  applyMicAndRoute(): Promise<unknown>
  /** `completed` when the user has said something, else `cancelled`. */
  hangUpByUserText(source: string): unknown
  /** A drop that must not end the call now. */
  isSuppressedSource(source: string): boolean
  ignoreDrop(source: string, detail: Dictionary): void
  resumeRecording(): unknown
  /** Of `createTogetherLog`. */
  logTogether: LogCallStep
}
