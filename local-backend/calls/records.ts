import { randomUUID } from 'node:crypto'
import { voiceCallTipLabel } from '../../src/apps/chat/data/rules/voice-call-tip-label'
import { deliver, pushUpdate } from '../chat/delivery'
import { chatIn, messagesIn, type Conversation } from '../chat/records'
import { toWire } from '../chat/wire'
import type { Backend } from '../context'
import { findByVirtualAccount, type CharacterRecord } from '../domains/characters'
import { ApiFailure, text } from '../http'
import { stopTalkTime } from './talk-time'

/** A call that rings or goes on. */
export interface Call {
  voiceCallId: string
  userId: string
  conversationLocalId: string
  peerAccount: string
  startedByUser: boolean
  startedAt: number
  connectedAt: number | null
  /** The message that the call leaves in the chat. */
  tipId: string
  /** Since when the bought talk time runs. */
  talkingSince: number | null
  /** Both only keep each other company, or the app is away: nothing is to be heard for long. */
  isQuiet: boolean
  heardAt: number
  said: string[]
  lines: { id: string; text: string }[]
}

type EndReason = 'completed' | 'cancelled' | 'rejected' | 'failed_unanswered'

/** Phones that vanished without a word: a live one pays or speaks each minute. */
const LOST_AFTER_MS = { live: 150_000, quiet: 1_800_000 }

/** Each user's one call. */
const callsIn = (backend: Backend) => backend.state.slice<Record<string, Call>>('voiceCalls', () => ({}))

export function callOf(backend: Backend, userId: string): Call | null {
  const call = callsIn(backend)[userId]
  if (!call) return null
  if (Date.now() - call.heardAt < LOST_AFTER_MS[call.isQuiet ? 'quiet' : 'live']) return call
  endCall(backend, call, call.connectedAt ? 'completed' : 'failed_unanswered')
  return null
}

/** The running call that a signal names; it counts as a sign of life. */
export function namedCall(backend: Backend, userId: string, voiceCallId: unknown): Call {
  const call = callOf(backend, userId)
  if (call?.voiceCallId !== text(voiceCallId)) throw new ApiFailure(404, 'voice_call_not_found', '通话已结束')
  call.heardAt = Date.now()
  backend.state.changed()
  return call
}

export function openCall(
  backend: Backend,
  userId: string,
  conversation: Conversation,
  peer: CharacterRecord,
  startedByUser: boolean,
): Call {
  const running = callOf(backend, userId)
  if (running) {
    const { voiceCallId, conversationLocalId } = running
    throw new ApiFailure(409, 'voice_call_already_active', '你已有进行中的通话', {
      voiceCallId,
      conversationLocalId,
    })
  }
  const call: Call = {
    voiceCallId: randomUUID(),
    userId,
    conversationLocalId: conversation.conversationLocalId,
    peerAccount: peer.virtualAccountId,
    startedByUser,
    startedAt: Date.now(),
    connectedAt: null,
    tipId: '',
    talkingSince: null,
    isQuiet: false,
    heardAt: Date.now(),
    said: [],
    lines: [],
  }
  const tip = { senderVirtualAccountId: null, messageKind: 'system', ...tipOf(backend, call, 'ringing') }
  call.tipId = deliver(backend, conversation, tip).id
  callsIn(backend)[userId] = call
  backend.state.changed()
  return call
}

/** Without a trace, for a user who has gone. */
export function forgetCall(backend: Backend, userId: string): void {
  delete callsIn(backend)[userId]
}

export function endCall(backend: Backend, call: Call, reason: EndReason): Record<string, unknown> {
  stopTalkTime(backend, call)
  delete callsIn(backend)[call.userId]
  return showPhase(backend, call, 'ended', reason)
}

/** Brings the call's message up to date; returns what the ack says of it. */
export function showPhase(
  backend: Backend,
  call: Call,
  tipPhase: 'connected' | 'ended',
  endReason?: EndReason,
): Record<string, unknown> {
  const conversation = chatIn(backend).conversations[call.conversationLocalId]
  const tip = findTip(backend, call)
  if (conversation && tip)
    pushUpdate(backend, conversation, Object.assign(tip, tipOf(backend, call, tipPhase, endReason)))
  return tipAck(backend, call)
}

export function tipAck(backend: Backend, call: Call): Record<string, unknown> {
  const tip = findTip(backend, call)
  return tip ? { systemMessageId: tip.id, systemMessage: toWire(backend, tip) } : {}
}

const findTip = (backend: Backend, { conversationLocalId, tipId }: Call) =>
  messagesIn(backend, conversationLocalId).find(({ id }) => id === tipId)

function tipOf(backend: Backend, call: Call, tipPhase: string, endReason?: EndReason) {
  const { voiceCallId, startedByUser: initiatorIsUser, connectedAt } = call
  const durationMs = endReason && connectedAt ? Date.now() - connectedAt : 0
  const bubbleLabel = voiceCallTipLabel({ tipPhase, endReason, initiatorIsUser, durationMs })
  return {
    body: bubbleLabel,
    metadata: {
      kind: 'wechat.voice_call_tip',
      voiceCallId,
      tipPhase,
      endReason: endReason ?? null,
      initiatorIsUser,
      // Whose face stands beside it; the app knows the user's own.
      initiatorCharacterId: initiatorIsUser ? null : findByVirtualAccount(backend, call.peerAccount)?.id,
      durationMs,
      bubbleLabel,
    },
  }
}

export function peerOf(backend: Backend, { peerAccount }: Call): CharacterRecord {
  const peer = findByVirtualAccount(backend, peerAccount)
  if (!peer) throw new ApiFailure(404, 'wechat_conversation_not_found')
  return peer
}
