/*
 * Holds a voice call without the app's page: it opens the line, submits each step of the call to
 * the server and tells the page what happens. Call connect first, then connected, which starts the
 * minute and deadline timers. Server messages go through hear, which turns a user's finished turn
 * into a submitted utterance, while commands go through obey, which makes the character speak.
 * Every ending runs through hangUp, so the server is told of it once.
 */
import { voiceCallEventId } from '../../src/apps/chat/data/calls/voice-call-ids'
import type { Options } from '../phone-plugin'
import { SystemCallLine } from './system-call-line'

const MINUTE_MS = 60_000
const CHAT = 'rerazozivuriv'

interface Phone {
  /** Tells the app's page what happens in the call. */
  tell(event: string, data?: Options): void
  hearServer(message: Options): void
  hearSound(samples: Int16Array): void
  allow(generationId: string): void
  setMuted(muted: boolean): void
}

/** A whole call in the phone's own hands: what is said, what it costs, and when it ends. */
export class SystemCall {
  readonly line: SystemCallLine
  private minutes = 0
  private minuteTimer: ReturnType<typeof setInterval> | undefined
  private deadlineTimer: ReturnType<typeof setTimeout> | undefined
  private isTogether = false
  /** How often both were together in this call: each time is a step of its own. */
  private rounds = 0
  private ending: Promise<boolean> | null = null

  constructor(
    private readonly call: Options,
    private readonly phone: Phone,
  ) {
    this.line = new SystemCallLine({ message: (frame) => this.hear(frame), sound: phone.hearSound })
    phone.setMuted(call.micMuted === true)
  }

  connect(): Promise<void> {
    const { voiceCallId, ttsVoiceId, displayName, sampleRate } = this.call
    return this.line.open({
      voiceCallId,
      ttsVoiceId,
      displayName,
      sampleRate,
      codec: 'pcm_s16le',
      channels: 1,
    })
  }

  connected({ durationDeadlineAt, openingHold }: Options): void {
    this.setDeadline(durationDeadlineAt)
    this.phone.tell('opening_hold', { active: openingHold === true })
    // The first minute is submitted after 60 seconds, with the boundary 1.
    this.minuteTimer = setInterval(() => void this.payMinute(), MINUTE_MS)
  }

  async enterTogether(): Promise<Options> {
    // Counted before submitting, so that this start and its later end get the same number.
    this.rounds += 1
    const ack = await this.submit('together_start', {}, this.round())
    // Set only after the server has agreed; if the submit fails, minutes are still paid and the
    // deadline stays.
    this.isTogether = true
    this.setDeadline('')
    return ack
  }

  async exitTogether(reason: string): Promise<Options> {
    const ack = await this.submit('together_end', { reason }, this.round(reason))
    this.isTogether = false
    // The server gives a new deadline for the rest of the call, as the earlier timer was cleared
    // on entering.
    this.setDeadline(ack.durationDeadlineAt)
    return ack
  }

  private round(reason = ''): string {
    // The first round adds no number. With the reason "left", the first exit gives "left" and the
    // second "left:2", so their event ids differ.
    return [reason, this.rounds > 1 && this.rounds].filter(Boolean).join(':')
  }

  /** True when the server knows of the end. Asked again, it is the same end. */
  hangUp(reason: string): Promise<boolean> {
    // The promise is stored before anything is awaited, so calls that overlap share one end, with
    // the reason of the first.
    this.ending ??= this.end(reason)
    return this.ending
  }

  played({ generationId, outcome, turnId }: Options): void {
    this.line.control({ type: 'phone_played', generationId, outcome })
    this.phone.tell('playback_end', { generationId, outcome, turnId })
    this.phone.tell('opening_hold', { active: false })
    // The generation id makes each playback's event its own. A failed submit is let go, and the
    // call continues.
    this.submit('npc_playback_terminal', { generationId, outcome }, String(generationId)).catch(
      () => undefined,
    )
  }

  private async end(reason: string): Promise<boolean> {
    // Timers stop first, so no further minute is charged while the end is on its way.
    this.stop()
    try {
      await this.submit('end', { endReason: reason })
      return true
    } catch {
      return false
    } finally {
      // The line closes only now, because the answer to the submit comes through it.
      this.line.end()
    }
  }

  private stop(): void {
    clearInterval(this.minuteTimer)
    clearTimeout(this.deadlineTimer)
  }

  private setDeadline(at: unknown): void {
    clearTimeout(this.deadlineTimer)
    const left = Date.parse(String(at)) - Date.now()
    // A missing deadline parses to NaN, which is not above 0, so the old timer is cleared and none
    // is set.
    if (left > 0) this.deadlineTimer = setTimeout(() => void this.endItself('duration_deadline'), left)
  }

  private async endItself(source: string): Promise<void> {
    const submitted = await this.hangUp('completed')
    // Told only after hangUp settles, so that submitted can say whether the server knows.
    this.phone.tell('ended', { reason: 'completed', source, submitted })
  }

  private async payMinute(): Promise<void> {
    // Time together isn't counted. If two minutes were paid before it, the next one paid after it
    // is the third.
    if (this.isTogether) return
    this.minutes += 1
    const minute = { billableMinuteBoundary: this.minutes }
    // A failed submit counts as an empty answer, so a lost connection doesn't halt the call; the
    // minute keeps its number and isn't sent again.
    const ack = await this.submit('keepalive_minute', minute, String(this.minutes)).catch((): Options => ({}))
    if (ack.billingHalt !== true) return
    // A halt ends the timers and mutes the microphone, but the line stays open until hangUp.
    this.stop()
    this.phone.setMuted(true)
    this.phone.tell('mic_muted', { muted: true })
    this.phone.tell('billing_halt', { reason: 'ack' })
  }

  private hear(frame: Options): void {
    // Commands stop here and don't reach hearServer.
    if (frame.type === 'cmd.frontend') return this.obey(String(frame.commandType), frame.payload as Options)
    this.phone.hearServer(frame)
    const { turnId, text, generationId } = frame
    if (frame.type === 'state') this.phone.tell('state', { state: frame.state })
    else if (frame.type === 'partial_transcript') this.phone.tell('partial', { text })
    else if (frame.type === 'final_transcript') this.phone.tell('final', { text, turnId })
    else if (frame.type === 'npc_text') this.phone.tell('npc_text', { text })
    else if (frame.type === 'playback_stop') this.phone.tell('interrupt', { reason: frame.reason })
    else if (frame.type === 'awaiting_reply') {
      // Allowed before the utterance is submitted, so that the reply's sound is not rejected when
      // it comes.
      this.phone.allow(String(generationId))
      const turn = { transcript: frame.userText, sessionTurnId: turnId }
      this.submit('utterance', turn, String(turnId)).then(
        ({ sensitiveBlocked }) => {
          if (sensitiveBlocked !== true) return
          const reason = 'user_sensitive_blocked'
          // A blocked utterance interrupts just the generation that would have answered it.
          this.line.control({ type: 'interrupt', reason, generationId })
          this.phone.tell('notice', { code: reason })
        },
        () => this.phone.tell('error'),
      )
    }
  }

  private obey(command: string, payload: Options): void {
    // The connection is shared, so commands of other kinds or for other calls are passed over.
    if (command !== `${CHAT}.voice_call_npc_utterance` || payload.voiceCallId !== this.call.voiceCallId)
      return
    const isReply = payload.deliveryMode === 'reactive'
    this.phone.allow(String(payload.generationId))
    this.phone.tell('npc_utterance_meta', payload)
    // The type comes after the payload's fields and replaces one of that name. A reply also names
    // the turn it answers; speech that the character starts itself has none added.
    this.line.control({
      ...payload,
      type: isReply ? 'npc_reply' : 'npc_speak',
      ...(isReply && { turnId: payload.sessionTurnId }),
    })
  }

  /** In the app's name, under the same event id that it would use. */
  private submit(step: string, payload: Options = {}, extra = ''): Promise<Options> {
    // The extra part keeps repeated steps apart: the minute's number for a keepalive, the turn's
    // id for an utterance. A step's own payload is spread last and so wins over the call's fields.
    const { envelopeBase, dmContext, conversationLocalId, voiceCallId } = this.call
    return this.line.ask({
      type: 'signal.submit',
      envelope: {
        ...(envelopeBase as Options),
        clientEventId: voiceCallEventId(step, String(voiceCallId), extra),
        kind: `${CHAT}.voice_call_${step}`,
        payload: { ...(dmContext as Options), conversationLocalId, voiceCallId, ...payload },
        emittedAt: new Date().toISOString(),
      },
    })
  }
}
