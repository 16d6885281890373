/*
 * Keeps one voice call's speech and listening in step between the app, the server and the phone's
 * native adapter. A single active generation id decides which speech is current: replies must
 * match it, new utterances replace it, and the end of its playback clears it. Messages asked for
 * before `markNativeReady` wait in `pending`; afterwards they run through one promise chain, so
 * the phone gets them one by one. Server messages come in through `handleVoiceJson`. An adapter
 * must be bound before anything can reach the phone, and parking or ending closes the session for
 * good.
 */
import type { LiveVoiceSession, SpeechOptions } from '@/apps/chat/data/active-voice-call'
import { resolveVoiceCallGenerationId } from '@/apps/chat/data/calls/voice-call-ids'
import { resolveRealtimeVoiceBase } from '@/apps/chat/data/voice-call-settings'
import { codedError } from '@/core/gateway/coded-error'
import { oneOf, trimmedText, type Dictionary } from '@/platform/read-values'
import { errorText, reportNativeStep } from '../bridge/native-steps'
import { rejectAfter, settleWithin } from '@/platform/within'
import { AsrWait, type AsrControl } from './asr-wait'
import { dispatchServerMessage } from './server-messages'
import type {
  VoiceControlMessage,
  VoiceNativeAdapter,
  VoiceSessionDescriptor,
  VoiceSessionHandlers,
} from './session-types'
import { speechFields } from './speech-fields'

const PARK_TIMEOUT_MS = 1500
const END_MESSAGE_MS = 800
const DISCONNECT_MS = 1200
const SAMPLE_RATE = 16_000
const RECONNECT_GRACE_MS = 15_000
const OUTCOMES = ['completed', 'aborted', 'failed'] as const

/**
 * A message held back until the phone is ready, with the callbacks that settle the promise its
 * sender is waiting on.
 */
interface PendingControl {
  message: VoiceControlMessage
  resolve(value?: unknown): void
  reject(error: unknown): void
}

const ignore = () => undefined
const staleGeneration = () => codedError('generation_mismatch', 'stale voice generation')

/** The control side of one call's voice: what may be said and heard, and in which order it is asked for. */
export class VoiceCallSession implements LiveVoiceSession {
  sessionId: string | null = null
  voiceCallId: string | null = null
  activeGenerationId: string | null = null
  readonly baseUrl: string

  private adapter: VoiceNativeAdapter | null = null
  private isNativeReady = false
  /**
   * Set by `close` and never taken back, so a closed session can't be made ready again.
   */
  private isClosed = false
  /**
   * The tail of the chain that `inTurn` extends; it never rejects, so one failed call doesn't
   * block those after it.
   */
  private lastCall: Promise<unknown> = Promise.resolve()
  private pending: PendingControl[] = []
  private readonly asr = new AsrWait()

  constructor(
    private readonly handlers: VoiceSessionHandlers = {},
    base = '',
  ) {
    this.baseUrl = resolveRealtimeVoiceBase(base)
  }

  bindNativeAdapter(adapter: VoiceNativeAdapter): void {
    this.adapter = adapter
  }

  async create(call: {
    voiceCallId: string
    ttsVoiceId: string
    displayName?: string
    client?: string
  }): Promise<VoiceSessionDescriptor> {
    const sessionId = call.voiceCallId.trim()
    if (!sessionId) throw codedError('voice_call_id_required')
    if (!call.ttsVoiceId.trim()) throw codedError('tts_voice_required')
    // Both ids start out the same, but `close` clears only `sessionId`; the call's id stays
    // available.
    this.sessionId = this.voiceCallId = sessionId
    reportNativeStep('sess.create.ok', { sessionId, transport: 'gateway-stream-v1' })
    return {
      sessionId,
      wsPath: '/v1/gateway/ws',
      media: { sampleRate: SAMPLE_RATE },
      sampleRate: SAMPLE_RATE,
      reconnectGraceMs: RECONNECT_GRACE_MS,
    }
  }

  /** The phone listens and speaks from now on; what had to wait for it goes out. */
  async markNativeReady(): Promise<void> {
    if (this.isClosed) throw codedError('voice_session_ended')
    this.isNativeReady = true
    const active = this.activeGenerationId
    // Queued ahead of the waiting messages, so that the phone knows the active generation before
    // it gets speech that belongs to it.
    const told = active ? this.inTurn((native) => native.setVoiceGeneration(active)) : null
    for (const { message, resolve, reject } of this.pending.splice(0)) {
      // Messages without a generation, such as listening controls, go out in any case. One for
      // `proactive:a` is refused when `proactive:b` has become active while it waited.
      const generationId = trimmedText(message.generationId)
      if (generationId && generationId !== active) reject(staleGeneration())
      else this.inTurn((native) => native.sendVoiceJson(message)).then(resolve, reject)
    }
    // Only the generation is waited for here; each held message settles the promise of its own
    // sender.
    await told
  }

  isMediaUsable(): boolean {
    return Boolean(this.sessionId) && this.isNativeReady && !this.isClosed
  }

  async setActiveGeneration(id: string): Promise<void> {
    const generationId = id.trim()
    if (!generationId) throw codedError('generation_id_required')
    // Set before the first await, so that a check made right after the call already sees it. While
    // the phone isn't ready only this field changes, and `markNativeReady` passes it on later.
    this.activeGenerationId = generationId
    if (this.isNativeReady) await this.inTurn((native) => native.setVoiceGeneration(generationId))
  }

  isActiveGeneration(id: string | null | undefined): boolean {
    return Boolean(id) && id === this.activeGenerationId
  }

  /** Without an id whichever is active. */
  async clearActiveGeneration(id?: string): Promise<void> {
    // A late clear for an older generation must not wipe the one that has replaced it.
    if (id && id !== this.activeGenerationId) return
    this.activeGenerationId = null
    if (this.isNativeReady) await this.inTurn((native) => native.setVoiceGeneration(''))
  }

  /** Answers the user's turn, as long as nothing newer was said. */
  async submitNpcReply(
    text: string,
    options: SpeechOptions & { turnId: string; generationId?: string },
  ): Promise<void> {
    const turnId = options.turnId.trim()
    const generationId = resolveVoiceCallGenerationId(options.generationId, {
      deliveryMode: 'reactive',
      sessionTurnId: turnId,
    })
    // With `reactive:2` active, a reply to turn 1 resolves to `reactive:1` and is refused before
    // anything is sent.
    if (!this.isActiveGeneration(generationId)) throw staleGeneration()
    await this.send({ type: 'npc_reply', text, turnId, generationId, ...speechFields(options) })
  }

  /** Says something of the character's own accord; that never cuts into an answer. */
  async submitNpcSpeak(
    text: string,
    options: SpeechOptions & { utteranceId: string; generationId?: string },
  ): Promise<void> {
    const utteranceId = options.utteranceId.trim()
    const generationId = proactiveGeneration(utteranceId, options.generationId)
    // Only an answer blocks the way; an earlier utterance of the character's own is simply
    // replaced as the active generation.
    if (this.activeGenerationId?.startsWith('reactive:')) throw staleGeneration()
    const speech = { text, utteranceId, generationId, gateFromAccept: true, ...speechFields(options) }
    // Both take their turn now, before whatever is asked next.
    await Promise.all([this.setActiveGeneration(generationId), this.send({ type: 'npc_speak', ...speech })])
  }

  async cancelNpcSpeak(utterance: string, explicitGenerationId?: string): Promise<void> {
    const utteranceId = utterance.trim()
    const generationId = proactiveGeneration(utteranceId, explicitGenerationId)
    await this.send({ type: 'npc_speak_cancel', utteranceId, generationId })
    // Checked after the message is sent: if other speech has become active by then, its sound goes
    // on.
    if (this.isActiveGeneration(generationId)) await this.native.stopTts()
  }

  async interrupt(reason = 'client', generation?: string): Promise<void> {
    // Taken before the wait, because `end` may release the adapter meanwhile and the stop below
    // still needs it. Without a bound adapter the interrupt rejects here.
    const { native } = this
    const generationId = generation?.trim()
    await this.send({ type: 'interrupt', reason, ...(generationId && { generationId }) }).catch(ignore)
    // Without an id whatever plays is stopped. With the id of an older generation the server is
    // told, but the current sound goes on.
    if (!generationId || this.isActiveGeneration(generationId)) await native.stopTts().catch(ignore)
  }

  /**
   * These four are fields holding arrow functions, so they keep their `this` when handed over as
   * plain callbacks.
   */
  suspendAsr = (): Promise<void> => this.controlAsr('asr_suspend')
  resumeAsr = (): Promise<void> => this.controlAsr('asr_resume')
  stopAsrListen = (): Promise<void> => this.controlAsr('asr_listen_stop')
  startAsrListen = (): Promise<void> => this.controlAsr('asr_listen_start')

  /** Silences whatever the character is saying. Never fails. */
  async discardActivePlayback(reason = 'together_enter'): Promise<void> {
    const { voiceCallId, activeGenerationId: generationId } = this
    // `proactive:b` gives `proactive`, an id with an unknown prefix gives `other`, and no id gives
    // `none`.
    const kind = generationId ? (oneOf(['proactive', 'reactive'], prefixOf(generationId)) ?? 'other') : 'none'
    const mediaUsable = this.isMediaUsable()
    reportNativeStep('sess.discard_playback.begin', { voiceCallId, generationId, reason, mediaUsable, kind })
    try {
      // When media isn't usable the id is withheld, so the phone is only stopped and no message is
      // left waiting in the queue.
      await this.silence(mediaUsable ? generationId : null, reason)
      await this.clearActiveGeneration()
      reportNativeStep('sess.discard_playback.ok', { voiceCallId, generationId })
    } catch (error) {
      reportNativeStep('sess.discard_playback.fail', { voiceCallId, err: errorText(error) }, 'warn')
    }
  }

  discardActiveProactive = (reason = 'together_enter'): Promise<void> => this.discardActivePlayback(reason)

  /** Ends this session while the call goes on without sound. After a failure it stays open. */
  async parkForTogether({ timeoutMs = 0 }: { timeoutMs?: number } = {}): Promise<void> {
    const { adapter } = this
    if (!adapter?.park) throw codedError('voice_park_unsupported')
    // Happens before the phone is asked, so waiting messages and listening requests are refused
    // even if parking then fails.
    this.refuseWaiting('voice_session_parked')
    // Zero, negative, `NaN` and infinite limits all fall back to 1500 ms.
    const limit = timeoutMs > 0 && Number.isFinite(timeoutMs) ? timeoutMs : PARK_TIMEOUT_MS
    await rejectAfter(adapter.park(), limit, 'voice_park_timeout')
    // Reported before `close`, which clears `sessionId` and would make `hadSession` false.
    reportNativeStep('sess.park.ok', { voiceCallId: this.voiceCallId, hadSession: Boolean(this.sessionId) })
    this.close()
  }

  /** Never fails, and never waits long. */
  async end({ releaseNative = true }: { releaseNative?: boolean } = {}): Promise<void> {
    if (!this.isClosed) {
      // Read before `close` resets the ready flag; otherwise the end message would never go out.
      const { adapter, isNativeReady } = this
      this.close()
      this.refuseWaiting('voice_session_ended')
      // Straight to the phone: the end may overtake whatever still waits for its turn.
      if (adapter && isNativeReady) await settleWithin(adapter.sendVoiceJson({ type: 'end' }), END_MESSAGE_MS)
    }
    // With `releaseNative` false the adapter stays bound, and a later `end` skips the block above
    // and only disconnects.
    if (!releaseNative || !this.adapter) return
    const { adapter } = this
    // Let go before the wait, so that an overlapping `end` doesn't disconnect twice. Both limits
    // together allow about 800 + 1200 = 2000 ms.
    this.adapter = null
    await settleWithin(adapter.disconnect(), DISCONNECT_MS)
  }

  handleVoiceJson(message: Dictionary): void {
    const control: VoiceControlMessage = { ...message, type: trimmedText(message.type) }
    dispatchServerMessage(this, this.handlers, this.asr, control)
    // Comes after the dispatch, so the listener sees the session as the message has left it.
    this.handlers.onControl?.(control)
  }

  handleNativePlaybackStarted(event: Dictionary): void {
    const generationId = trimmedText(event.generationId)
    this.handlers.onPlaybackStart?.({
      turnId: trimmedText(event.turnId),
      ...(generationId && { generationId }),
    })
  }

  handleNativePlaybackEnded(event: Dictionary): void {
    const generationId = trimmedText(event.generationId)
    const outcome = oneOf(OUTCOMES, event.outcome)
    this.handlers.onPlaybackEnd?.({
      turnId: trimmedText(event.turnId),
      ...(generationId && { generationId }),
      ...(outcome && { outcome }),
      source: 'native',
    })
    // An end with an unknown outcome, or for a generation that is no longer active, is reported
    // but clears nothing. The handler above runs while the generation is still active.
    if (outcome && this.isActiveGeneration(generationId)) this.clearActiveGeneration().catch(ignore)
  }

  /** Stops what the phone plays, without a word to the server. */
  stopSpeech(): void {
    // Goes around the queue, so it doesn't wait for calls already asked for.
    this.adapter?.stopTts().catch(ignore)
  }

  private get native(): VoiceNativeAdapter {
    if (!this.adapter) throw codedError('voice_native_adapter_not_bound')
    return this.adapter
  }

  /** The phone hears everything in the order in which it was asked. */
  private inTurn(call: (native: VoiceNativeAdapter) => Promise<unknown>): Promise<unknown> {
    // The adapter is looked up when the turn comes, not when the call is asked for; if it was
    // released in between, this call rejects.
    const result = this.lastCall.then(() => call(this.native))
    this.lastCall = result.catch(ignore)
    return result
  }

  private async send(message: VoiceControlMessage): Promise<void> {
    if (this.isClosed) throw codedError('voice_session_ended')
    // The flag decides at the moment of asking. A held message settles only through
    // `markNativeReady` or `refuseWaiting`.
    if (this.isNativeReady) await this.inTurn((native) => native.sendVoiceJson(message))
    else await new Promise((resolve, reject) => this.pending.push({ message, resolve, reject }))
  }

  private async controlAsr(type: AsrControl): Promise<void> {
    // The wait begins before the message is sent, so an early acknowledgement still finds it.
    const acknowledged = this.asr.begin(type)
    // The wait may fail while the message is still on its way; this keeps that from counting as an
    // unhandled rejection. The caller still gets the error from the await below.
    acknowledged.catch(ignore)
    try {
      await this.send({ type })
    } catch (error) {
      this.asr.fail('asr_control_failed', errorText(error))
      throw error
    }
    await acknowledged
  }

  private async silence(generationId: string | null, reason: string): Promise<void> {
    // `proactive:b` leaves `b`, which is cancelled by utterance. `reactive:1` is left unchanged
    // and is interrupted as a generation. No id, or a bare `proactive:`, only stops the phone.
    const utteranceId = generationId?.replace(/^proactive:/, '').trim()
    if (!generationId || !utteranceId) await this.adapter?.stopTts().catch(ignore)
    else if (generationId.startsWith('proactive:')) await this.cancelNpcSpeak(utteranceId).catch(ignore)
    else await this.interrupt(reason, generationId).catch(ignore)
  }

  private refuseWaiting(code: string): void {
    this.asr.fail(code)
    // Emptying the list also keeps a later `markNativeReady` from sending what was refused here.
    for (const { reject } of this.pending.splice(0)) reject(codedError(code))
  }

  private close(): void {
    this.isClosed = true
    this.isNativeReady = false
    this.activeGenerationId = this.sessionId = null
  }
}

/**
 * The limit of 1 keeps just the part before the first colon; an id without a colon comes back
 * whole.
 */
const prefixOf = (generationId: string) => generationId.split(':', 1)[0]

const proactiveGeneration = (utteranceId: string, explicitId?: string) =>
  resolveVoiceCallGenerationId(explicitId, { deliveryMode: 'proactive', utteranceId })
