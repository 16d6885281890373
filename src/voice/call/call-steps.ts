/*
 * Reports the page's steps of a call to telemetry under a 'page.' prefix, along with a snapshot of
 * the call's state. The together log built here adds more of that state and leaves out ordinary
 * steps that are not on a short list.
 */
import type { VoiceCallSeverity } from '@/apps/chat/data/calls/voice-call-log'
import type { Dictionary } from '@/platform/read-values'
import { flushVoiceCallTelemetryNow, reportVoiceCallStep } from '../data/call-telemetry'
import type { VoiceCallState } from './voice-call-state'

export type LogCallStep = (step: string, detail?: Dictionary, severity?: VoiceCallSeverity) => void

export const logCallStep: LogCallStep = (step, detail, severity) =>
  reportVoiceCallStep(`page.${step}`, detail, severity)

/** Where the page stood when it took a step. */
export const callContext = (state: VoiceCallState): Dictionary => ({
  hangingUp: state.hangingUp,
  endedMainChain: state.endedMainChain,
  phase: state.phase,
  voiceCallId: state.voiceCallId,
  visibility: document.visibilityState,
  tPage: Date.now(),
})

/**
 * A time of zero or null means not entered and gives null, which keeps it apart from a true 0 ms.
 */
export const sinceTogetherEnterMs = ({ togetherEnteredAt }: VoiceCallState): number | null =>
  togetherEnteredAt ? Date.now() - togetherEnteredAt : null

/**
 * Tested only for 'info' steps: 'together.enter.ok' and 'together.exit.ensure.begin' are reported,
 * 'together.enter.begin' is not. Warnings and errors get through whatever their name.
 */
const PLAIN_STEPS = /^together\.(enter\.ok|exit\.ok|exit\.ensure\..*|ws_drop\.ignored)$/

/** Reports the steps of quiet company and of mended sound, the plain ones only where they end something. */
export function createTogetherLog(state: VoiceCallState, togetherContext: () => Dictionary): LogCallStep {
  return (step, detail, severity = 'info') => {
    if (severity === 'info' && !PLAIN_STEPS.test(step)) return
    const { togetherOn, togetherImmersed, togetherBusy, micOn, billingHalt, sessionState } = state
    const here = { togetherOn, togetherImmersed, togetherBusy, micOn, billingHalt, sessionState }
    const context = { ...callContext(state), ...here, hasSession: state.session !== null }
    // Later spreads win, so a caller's detail can replace a value from the state or from
    // togetherContext under the same key.
    logCallStep(step, { ...context, ...togetherContext(), ...detail }, severity)
    // Problems and rebuild steps are sent at once instead of waiting in the queue; a plain
    // 'together.enter.ok' waits.
    if (severity !== 'info' || step.includes('.ensure.')) flushVoiceCallTelemetryNow()
  }
}
