/*
 * Derives the labels, icons and button visibility of the call screen from the call state, without
 * changing it. freezeDock() takes a snapshot that hangUpLabel() then prefers over the moving
 * state.
 */
import { showVoiceCallRecordButton } from '../../data/call-recordings'
import type { AudioRoute } from '../../call/bridge/audio-route'
import type { VoiceCallState } from '../../call/voice-call-state'

/** The buttons that were there when the page began to go. */
export interface FrozenDock {
  isIncoming: boolean
  record: boolean
  translate: boolean
  /** The call was live. */
  live: boolean
}

export const isRinging = ({ incoming, incomingAccepted, phase }: VoiceCallState): boolean =>
  incoming && !incomingAccepted && phase === 'ringing'

export const freezeDock = (state: VoiceCallState): FrozenDock => ({
  isIncoming: isRinging(state),
  record: showVoiceCallRecordButton({ phase: state.phase, together: state.togetherOn }),
  translate: state.phase === 'live' && state.translationAvailable,
  live: state.phase === 'live',
})

export function hangUpLabel({ phase, hangingUp }: VoiceCallState, frozen: FrozenDock | null): string {
  // The snapshot wins, so a call that was live keeps "挂断" even after its phase has become ended.
  if (frozen) return frozen.live ? '挂断' : '取消'
  if (phase === 'live') return '挂断'
  return hangingUp ? '…' : '取消'
}

export function statusText(state: VoiceCallState, tip: string): string {
  const { phase, incoming, incomingAccepted, errorText } = state
  if (phase === 'live') return tip
  // Tested before the incoming cases, so an ended call reads the same whoever placed it.
  if (phase === 'ended') return '通话已结束'
  // Nobody is being called after a start that failed.
  if (!incoming) return errorText ? '' : '等待对方接受邀请'
  if (incomingAccepted) return '正在接通'
  return phase === 'ringing' ? '对方邀请语音通话' : ''
}

export function outputView({ mode, label, deviceName }: AudioRoute): { label: string; icon: string } {
  if (mode === 'speaker') return { label: '扬声器已开', icon: 'speaker-high' }
  if (mode === 'earpiece') return { label: '听筒', icon: 'ear' }
  // In this branch the sound is on neither speaker nor earpiece, so a label that still says "扬声器"
  // would mislead. With no device name it becomes "设备"; a device name goes before either.
  return { label: deviceName || (label === '扬声器' ? '设备' : label) || '设备', icon: 'headphones' }
}
