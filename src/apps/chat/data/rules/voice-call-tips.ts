import { trimmedText } from '@/platform/read-values'
import type { ChatMessage } from './chat-message'
import { voiceCallTipLabel } from './voice-call-tip-label'

/** The system message that a call leaves in its conversation. */
type Tip = Pick<ChatMessage, 'metadata'>

export function isVoiceCallTipMessage(message: Pick<ChatMessage, 'messageKind' | 'metadata'>): boolean {
  return message.messageKind === 'system' && message.metadata?.kind === 'wechat.voice_call_tip'
}

export function voiceCallIdOfMessage(message: Tip): string | null {
  return trimmedText(message.metadata?.voiceCallId) || null
}

export function isVoiceCallTipEnded(message: Pick<ChatMessage, 'messageKind' | 'metadata'>): boolean {
  return isVoiceCallTipMessage(message) && levelOf(message) === 3
}

/** Ringing 1, connected 2, ended 3; a tip of an unknown phase has ended when it says why. */
function levelOf({ metadata }: Tip): number {
  const phase = trimmedText(metadata?.tipPhase)
  const known = ['ringing', 'connected', 'ended'].indexOf(phase) + 1
  return known || (trimmedText(metadata?.endReason) ? 3 : 0)
}

/** The more advanced of two tips of one call: by phase, then time, then id. */
export function pickLaterCallTip<T extends Tip & Partial<Pick<ChatMessage, 'id' | 'createdAt'>>>(
  a: T,
  b: T,
): T {
  const level = levelOf(a) - levelOf(b)
  if (level) return level > 0 ? a : b
  const [timeA, timeB] = [a, b].map(({ createdAt }) => (createdAt ? Date.parse(createdAt) : 0))
  if (timeA !== timeB) return timeA! > timeB! ? a : b
  return (a.id ?? '') >= (b.id ?? '') ? a : b
}

export function tipInitiatorSide({ metadata }: Tip): 'npc' | 'user' {
  return metadata?.initiatorIsUser === false || metadata?.initiatorIsUser === 'f' ? 'npc' : 'user'
}

export function callTipLabel(tip: Tip): string {
  return (
    trimmedText(tip.metadata?.bubbleLabel) ||
    voiceCallTipLabel({ ...tip.metadata, initiatorIsUser: tipInitiatorSide(tip) === 'user' })
  )
}
