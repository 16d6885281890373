import { formatCallDuration } from './call-duration'

/** What the chat says about a call, by its phase or else by how it ended. */
export function voiceCallTipLabel(call: {
  tipPhase?: unknown
  endReason?: unknown
  initiatorIsUser?: unknown
  durationMs?: unknown
}): string {
  const byCharacter = call.initiatorIsUser === false
  if (call.tipPhase === 'ringing') return byCharacter ? '对方邀请语音通话' : '等待接听'
  if (call.tipPhase === 'connected') return '通话中'
  switch (call.endReason) {
    case 'completed':
      return `通话时长 ${formatCallDuration(call.durationMs)}`
    case 'cancelled':
      return byCharacter ? '对方已取消' : '已取消'
    case 'failed_unanswered':
      return byCharacter ? '未接听' : '对方无应答'
    case 'rejected':
      return byCharacter ? '已拒绝' : '对方已拒绝'
    default:
      return '语音通话'
  }
}
