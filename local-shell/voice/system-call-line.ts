/*
 * Runs one voice stream over the gateway connection that the app uses too. Text messages are JSON
 * and binary ones are stream frames, so incoming data is split by its type and passed to the
 * hearing. Questions carry an id by which their answers find the waiting promise. Open the stream
 * first, and finish with end, which also stops the listening.
 */
import { packStreamFrame, readStreamFrame, STREAM_FRAME_KIND } from '../../src/core/gateway/stream-frame'
import { gatewayLine } from '../gateway-line'
import type { Options } from '../phone-plugin'

const STREAM_ID = 1
const ANSWER_MS = 10_000

interface Hearing {
  /** A message of the voice stream, or a command of the server. */
  message(frame: Options): void
  sound(samples: Int16Array): void
}

/** How a call that the phone holds itself reaches the server, past the app. */
export class SystemCallLine {
  private readonly answers = new Map<string, (frame: Options) => void>()
  private readonly stopListening: () => void
  private sequence = 0
  private opening: object | null = null

  constructor(private readonly hearing: Hearing) {
    this.stopListening = gatewayLine.listen((data) => {
      if (typeof data === 'string') return this.read(JSON.parse(data) as Options)
      const frame = readStreamFrame(data)
      // The slice copies the payload into a buffer of its own; the frame's buffer may hold other
      // bytes as well, and 16-bit samples need an even offset.
      if (frame?.streamId === STREAM_ID) this.hearing.sound(new Int16Array(frame.payload.slice().buffer))
    })
  }

  async open(metadata: { voiceCallId: unknown } & Options): Promise<void> {
    // Kept before the answer comes, because read sends it again when the connection is back.
    this.opening = {
      type: 'stream.open',
      streamId: STREAM_ID,
      streamType: 'realtime.voice',
      subjectId: metadata.voiceCallId,
      metadata,
    }
    await this.ask(this.opening)
  }

  close(reason: string): void {
    if (this.opening) gatewayLine.send(JSON.stringify({ type: 'stream.close', streamId: STREAM_ID, reason }))
    this.opening = null
  }

  end(): void {
    // Without an open stream this sends nothing, so end can be called at any time.
    this.close('call_ended')
    this.stopListening()
  }

  control(message: Options): void {
    this.pack(STREAM_FRAME_KIND.control, new TextEncoder().encode(JSON.stringify(message)))
  }

  /**
   * A piece of 2048 samples becomes a payload of 4097 bytes.
   */
  sound(samples: Int16Array): void {
    // Audio begins with a byte that isn't sound.
    this.pack(STREAM_FRAME_KIND.pcm, Uint8Array.of(1, ...new Uint8Array(samples.buffer)))
  }

  /** The answer, once it comes; a refusal is an error. */
  async ask(frame: object): Promise<Options> {
    const id = crypto.randomUUID()
    let timer: ReturnType<typeof setTimeout> | undefined
    const answer = await new Promise<Options>((resolve, reject) => {
      this.answers.set(id, resolve)
      timer = setTimeout(() => reject(new Error('gateway_timeout')), ANSWER_MS)
      // The new id comes after the frame's own fields and so wins over an id among them. A failed
      // send rejects at once instead of waiting out the ten seconds.
      if (!gatewayLine.send(JSON.stringify({ ...frame, id }))) reject(new Error('gateway not connected'))
    }).finally(() => {
      clearTimeout(timer)
      // A late answer finds nobody waiting and is treated like any other message.
      this.answers.delete(id)
    })
    if (String(answer.type).endsWith('error')) throw new Error(String(answer.code))
    return answer
  }

  private read(frame: Options): void {
    const answered = this.answers.get(String(frame.id))
    if (answered) answered(frame)
    // The app has connected again, and the call goes on.
    else if (frame.type === 'connect.ok' && this.opening) this.ask(this.opening).catch(() => undefined)
    else if (frame.streamId === STREAM_ID || frame.type === 'cmd.frontend') this.hearing.message(frame)
  }

  private pack(kind: number, payload: Uint8Array<ArrayBuffer>): void {
    // Sound and control frames share one count, which starts at 1 and goes on after a reconnect.
    this.sequence += 1
    gatewayLine.send(packStreamFrame({ kind, streamId: STREAM_ID, sequence: this.sequence, payload }))
  }
}
