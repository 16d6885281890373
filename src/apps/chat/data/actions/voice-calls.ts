/*
 * Sends the steps of a voice call to the server and brings the answers back into the chat. Most
 * functions gather the ids of the step in a subject, build the payload from it and hand both to
 * submitCallStep with an event id and a delivery mode. Starting, connecting and ending also pass
 * their ack on, so that the call's line appears in the chat and its list. Nothing about the call
 * is kept here, so callers must hold on to the call id that the start ack brings.
 */
import type { SignalAck, SignalSubmitOptions } from '@/core/gateway/signal-types'
import type { VoiceCallClientTips, VoiceCallEntryPrecheck } from '../api/voice-calls'
import { submitCallStep } from '../calls/call-step'
import { applyCallTip, showCallTipInList, type CallTipAck } from '../calls/call-tip'
import { voiceCallEventId } from '../calls/voice-call-ids'
import { voiceCallLog } from '../calls/voice-call-log'
import { CHAT_APP_ID } from '../chat-state'
import type { ChatMessage } from '../rules/chat-message'
import type { ChatSendContext } from '../rules/send-context'
import type { ChatContext } from './context'
import { refreshMessagesBestEffort } from './message-loading'

/**
 * Null and undefined are both fine, because spreading either adds no fields to a payload.
 */
type Context = ChatSendContext | null | undefined

const RESILIENT: SignalSubmitOptions = { mode: 'resilient' }
const INTERACTIVE: SignalSubmitOptions = { mode: 'interactive' }
/** The server may have to make the sound first. */
const AUDIO_BEAT: SignalSubmitOptions = { mode: 'resilient', ackTimeoutMs: 90_000 }

/** Rings the other side; the ack names the call. */
export async function startVoiceCall(
  chat: ChatContext,
  conversationLocalId: string,
  context: Context,
  clientEventId: string,
): Promise<SignalAck> {
  // There is no call id yet, so the subject names only the conversation. The context is spread
  // first here, so the conversation id argument wins over a field of the same name; in the other
  // steps the context comes last and would win.
  const ack = await submitCallStep(chat, 'start', {
    subject: { conversationLocalId },
    payload: { ...context, conversationLocalId },
    clientEventId,
    options: INTERACTIVE,
    // A missing call id becomes null instead of undefined.
    ok: ({ voiceCallId = null }) => ({ voiceCallId }),
  })
  // Not awaited, so the caller gets the ack at once even if the line has to be fetched first. This
  // relies on the promise never rejecting, as nobody would catch it.
  void applyVoiceCallTipFromAck(chat, conversationLocalId, ack)
  return ack
}

/** The call has been answered. */
export async function connectVoiceCall(
  chat: ChatContext,
  conversationLocalId: string,
  voiceCallId: string,
  context: Context,
  clientEventId: string,
  options: { specialOpeningEnabled?: boolean } = {},
): Promise<SignalAck> {
  // Only an explicit false switches it off; a missing option is sent as true.
  const specialOpeningEnabled = options.specialOpeningEnabled !== false
  const subject = { conversationLocalId, voiceCallId, specialOpeningEnabled }
  const ack = await submitCallStep(chat, 'connect', {
    subject,
    kind: 'connected',
    payload: { ...subject, ...context },
    clientEventId,
    options: INTERACTIVE,
  })
  // Left running for the same reason as at the start: the answered call should not wait for its
  // line in the chat.
  void applyVoiceCallTipFromAck(chat, conversationLocalId, ack)
  return ack
}

/** The user is still there, though silent. */
export function endorseVoiceCall(
  chat: ChatContext,
  conversationLocalId: string,
  voiceCallId: string,
  { utteranceId, ctx, clientEventId }: { utteranceId?: string; ctx?: Context; clientEventId?: string } = {},
): Promise<SignalAck> {
  const subject = { conversationLocalId, voiceCallId }
  // An empty or missing utterance id adds no field at all, rather than an empty one.
  return submitCallStep(chat, 'endorse', {
    subject,
    payload: { ...subject, ...(utteranceId && { utteranceId }), ...ctx },
    clientEventId,
    options: RESILIENT,
  })
}

/** What the user has said in one turn. */
export async function submitVoiceCallUtterance(
  chat: ChatContext,
  conversationLocalId: string,
  voiceCallId: string,
  transcript: string,
  context: Context,
  clientEventId: string,
  turn: { sessionTurnId: string; userAudioUrl?: string; userAudioObjectKey?: string },
): Promise<SignalAck> {
  const { userAudioUrl, userAudioObjectKey } = turn
  const sessionTurnId = turn.sessionTurnId.trim()
  const subject = { conversationLocalId, voiceCallId }
  // Holds the length of the transcript without outer spaces, not its words: " hi " counts as 2.
  // The payload still carries the transcript as it was given.
  const begin = { textLen: transcript.trim().length, sessionTurnId: sessionTurnId || null }
  // A blank turn id is logged and then refused before anything is submitted. The function is
  // async, so the caller sees a rejected promise, and can tell the case by its code.
  if (!sessionTurnId) {
    voiceCallLog('main.utterance.begin', { ...subject, ...begin })
    throw Object.assign(new Error('sessionTurnId required'), { code: 'session_turn_id_required' })
  }
  // The recording's address and key are sent independently of each other, each only when it is
  // filled.
  return submitCallStep(chat, 'utterance', {
    subject,
    begin,
    payload: {
      ...subject,
      transcript,
      sessionTurnId,
      ...(userAudioUrl && { userAudioUrl }),
      ...(userAudioObjectKey && { userAudioObjectKey }),
      ...context,
    },
    clientEventId,
    options: RESILIENT,
  })
}

/** From now on both listen to something instead of talking. */
export function startVoiceCallTogether(
  chat: ChatContext,
  conversationLocalId: string,
  voiceCallId: string,
  context: Context,
  clientEventId: string,
): Promise<SignalAck> {
  const subject = { conversationLocalId, voiceCallId }
  const payload = { ...subject, ...context }
  return submitCallStep(chat, 'together_start', { subject, payload, clientEventId, options: INTERACTIVE })
}

/** Asks what is to be heard in the coming minute. */
export async function submitVoiceCallTogetherAudioBeat(
  chat: ChatContext,
  conversationLocalId: string,
  voiceCallId: string,
  minuteBoundary: number,
  audioEnabled: boolean,
  clientEventId?: string,
): Promise<SignalAck> {
  const subject = { conversationLocalId, voiceCallId }
  // The floored minute goes into both the payload and the derived event id, so beats at 2 and 2.7
  // are the same event. Using the raw number in one of them would break that match.
  const minute = wholeMinute(minuteBoundary)
  const beat = { togetherMinuteBoundary: minute, audioEnabled }
  return submitCallStep(chat, 'together_audio_beat', {
    subject,
    begin: beat,
    payload: { ...subject, ...beat },
    clientEventId: clientEventId ?? voiceCallEventId('together_audio_beat', voiceCallId, String(minute)),
    options: AUDIO_BEAT,
    // Reduces the address of the sound to whether there is one.
    ok: ({ togetherAudioAction, togetherAudioUrl }) => ({
      action: togetherAudioAction ?? null,
      hasUrl: Boolean(togetherAudioUrl),
    }),
  })
}

export function endVoiceCallTogether(
  chat: ChatContext,
  conversationLocalId: string,
  voiceCallId: string,
  context: Context,
  clientEventId: string,
): Promise<SignalAck> {
  const subject = { conversationLocalId, voiceCallId }
  const payload = { ...subject, ...context }
  return submitCallStep(chat, 'together_end', { subject, payload, clientEventId, options: INTERACTIVE })
}

/** Pays for the minute that begins; the ack says when there is nothing left to pay with. */
export async function submitVoiceCallKeepaliveMinute(
  chat: ChatContext,
  conversationLocalId: string,
  voiceCallId: string,
  minuteBoundary: number,
  clientEventId?: string,
): Promise<SignalAck> {
  const minute = wholeMinute(minuteBoundary)
  // The minute is part of the subject, which is also the whole payload. A repeat for the same
  // minute gets the same derived id, which is what lets it be recognised instead of paid for
  // again.
  const subject = { conversationLocalId, voiceCallId, billableMinuteBoundary: minute }
  return submitCallStep(chat, 'keepalive_minute', {
    subject,
    payload: subject,
    clientEventId: clientEventId ?? voiceCallEventId('keepalive_minute', voiceCallId, String(minute)),
    options: RESILIENT,
    // Only an exact true counts as a halt, so an ack without the field reads as false.
    ok: ({ billingHalt, prepaidThroughMinute }) => ({
      billingHalt: billingHalt === true,
      prepaidThroughMinute,
    }),
  })
}

/** Stops the clock of the call's length while the app is away, and starts it again. */
export async function submitVoiceCallDurationBackground(
  chat: ChatContext,
  conversationLocalId: string,
  voiceCallId: string,
  frozen: boolean,
  clientEventId?: string,
): Promise<SignalAck> {
  const subject = { conversationLocalId, voiceCallId, frozen }
  // A call can be frozen and resumed many times, so the id includes the time, as in
  // "freeze:1700000000000". A caller that wants to repeat the same change under the same id has to
  // pass its own.
  const moment = `${frozen ? 'freeze' : 'resume'}:${Date.now()}`
  return submitCallStep(chat, 'duration_background', {
    subject,
    payload: subject,
    clientEventId: clientEventId ?? voiceCallEventId('duration_background', voiceCallId, moment),
    options: RESILIENT,
    ok: ({ durationDeadlineAt = null }) => ({ durationDeadlineAt }),
  })
}

export async function endVoiceCall(
  chat: ChatContext,
  conversationLocalId: string,
  voiceCallId: string,
  endReason: string,
  context?: Context,
  clientEventId?: string,
  connectAccepted?: boolean,
): Promise<SignalAck> {
  // The flag for a refused connection is kept out of the subject and joins the payload only when
  // it is exactly false.
  const subject = { conversationLocalId, voiceCallId, endReason }
  const ack = await submitCallStep(chat, 'end', {
    subject,
    payload: { ...subject, ...(connectAccepted === false && { connectAccepted }), ...context },
    clientEventId,
    options: INTERACTIVE,
  })
  // Awaited, unlike at the start, so the forced refresh begins only after the call's line has been
  // dealt with. The refresh itself is not waited for.
  await applyVoiceCallTipFromAck(chat, conversationLocalId, ack)
  refreshMessagesBestEffort(chat, conversationLocalId, { force: true })
  return ack
}

/** How the playing of one piece of speech has ended. */
export function submitVoiceCallNpcPlaybackTerminal(
  { signal }: ChatContext,
  voiceCallId: string,
  generationId: string,
  outcome: string,
  clientEventId: string,
): Promise<SignalAck> {
  // Goes straight to the signal instead of through submitCallStep, so the kind is put together
  // here. The payload names no conversation.
  const kind = `${CHAT_APP_ID}.voice_call_npc_playback_terminal`
  const payload = { voiceCallId, generationId, outcome }
  return signal.submit(CHAT_APP_ID, kind, payload, clientEventId, RESILIENT)
}

/** Puts the call's line into the chat and its list as soon as an ack names it. Never fails. */
export function applyVoiceCallTipFromAck(
  chat: ChatContext,
  conversationLocalId: string,
  ack: CallTipAck,
): Promise<void> {
  return applyCallTip(chat, conversationLocalId, ack)
}

export function patchConversationPreviewForVoiceCallTip(
  { store }: ChatContext,
  conversationLocalId: string,
  tip: ChatMessage,
): void {
  // For a caller that already holds the tip as a message and has no ack to apply.
  showCallTipInList(store, conversationLocalId, tip)
}

export function fetchVoiceCallClientTips({ api }: ChatContext): Promise<VoiceCallClientTips> {
  return api.fetchVoiceCallClientTips()
}

export function fetchVoiceCallEntryPrecheck(
  { api }: ChatContext,
  peerCharacterId: string,
): Promise<VoiceCallEntryPrecheck> {
  return api.fetchVoiceCallEntryPrecheck(peerCharacterId)
}

export function fetchVoiceCallIncomingStatus(
  { api }: ChatContext,
  voiceCallId: string,
): Promise<{ ringing: boolean }> {
  return api.fetchVoiceCallIncomingStatus(voiceCallId)
}

/**
 * Rounds down, so 2.7 gives 2, and turns NaN into 0. Negative and infinite values are not caught:
 * -0.5 gives -1.
 */
const wholeMinute = (minute: number) => Math.floor(Number(minute)) || 0
