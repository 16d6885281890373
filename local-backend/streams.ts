import { packStreamFrame, readStreamFrame, STREAM_FRAME_KIND } from '../src/core/gateway/stream-frame'
import { ApiFailure, isRecord, text } from './http'

/** One open stream as the side that serves it sees it. */
export interface ServedStream {
  userId: string
  streamId: number
  subjectId: string
  metadata: Record<string, unknown>
  sendControl(message: { type: string } & Record<string, unknown>): void
  sendPcm(payload: Uint8Array<ArrayBuffer>): void
  close(reason: string): void
}

/** What the server does with what arrives on a stream. */
export interface StreamReceiver {
  /** The client knows that the stream is open; from now on it hears what is sent. */
  opened?(): void
  control?(message: Record<string, unknown>): void
  pcm?(audio: Uint8Array<ArrayBuffer>): void
  /** The client closed the stream, or its connection ended. */
  closed?(reason: string): void
}

/** Takes on a stream that a client opens. Throw `ApiFailure` to refuse it. */
export type ServeStream = (stream: ServedStream) => StreamReceiver

/** The streams of one connection. */
export class ConnectionStreams {
  private readonly receivers = new Map<number, StreamReceiver>()

  constructor(
    private readonly types: Map<string, ServeStream>,
    private readonly userId: string,
    private readonly send: (frame: object | Uint8Array) => void,
  ) {}

  open(frame: Record<string, unknown>): void {
    const { id } = frame
    const streamId = Number(frame.streamId)
    // A client that gave up an earlier opening says nothing and asks again under the same number.
    this.close(streamId, 'replaced')
    try {
      const serve = this.types.get(text(frame.streamType))
      if (!serve) throw new ApiFailure(400, 'stream_type_unsupported', 'No such stream')
      const receiver = serve(this.servedStream(streamId, frame))
      this.receivers.set(streamId, receiver)
      this.send({ type: 'stream.opened', id, streamId })
      receiver.opened?.()
    } catch (error) {
      const failure = error instanceof ApiFailure ? error : new ApiFailure(500, 'internal_error')
      if (failure !== error) console.error('[local-backend] stream failed', error)
      this.send({ type: 'stream.error', id, streamId, code: failure.code, message: failure.message })
    }
  }

  close(streamId: number, reason: string): void {
    const receiver = this.receivers.get(streamId)
    this.receivers.delete(streamId)
    receiver?.closed?.(reason)
  }

  closeAll(reason: string): void {
    for (const streamId of this.receivers.keys()) this.close(streamId, reason)
  }

  receive(bytes: ArrayBuffer): void {
    const frame = readStreamFrame(bytes)
    const receiver = frame && this.receivers.get(frame.streamId)
    if (!receiver) return
    // Audio begins with a byte that isn't sound.
    if (frame.kind === STREAM_FRAME_KIND.pcm) return receiver.pcm?.(frame.payload.subarray(1))
    const message = parseRecord(new TextDecoder().decode(frame.payload))
    if (message) receiver.control?.(message)
  }

  private servedStream(streamId: number, frame: Record<string, unknown>): ServedStream {
    let sequence = 0
    return {
      userId: this.userId,
      streamId,
      subjectId: text(frame.subjectId),
      metadata: isRecord(frame.metadata) ? frame.metadata : {},
      sendControl: (message) => this.send({ ...message, streamId }),
      sendPcm: (payload) => {
        sequence += 1
        this.send(packStreamFrame({ kind: STREAM_FRAME_KIND.pcm, streamId, sequence, payload }))
      },
      close: (reason) => {
        if (this.receivers.delete(streamId)) this.send({ type: 'stream.closed', streamId, reason })
      },
    }
  }
}

export function parseRecord(json: string): Record<string, unknown> | null {
  try {
    const value: unknown = JSON.parse(json)
    return isRecord(value) ? value : null
  } catch {
    return null
  }
}
