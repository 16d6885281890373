/*
 * Runs many numbered streams over one gateway connection and brings them back after a drop. `open`
 * registers a stream and asks the server; until `stream.opened` arrives, sends return false and
 * incoming audio is ignored. A change of connection state unconfirms the streams, and
 * `followConnection` then drops each one, repeats its pending request or starts a new opening. The
 * `streams` map is the shared truth: a stream is taken out before its handlers or its rejection
 * run, so those may reuse the id at once.
 */
import { newClientId } from '@/platform/client-ids'
import { codedError } from './coded-error'
import type { GatewayFrame, GatewayState } from './gateway-client'
import { packStreamFrame, readStreamFrame, STREAM_FRAME_KIND } from './stream-frame'
import { boundStreamGateway, type StreamGateway } from './stream-gateway'

const PROTOCOL_VERSION = 1
/**
 * Covers the whole opening, including any reconnects during it; asking again does not restart it.
 */
const OPEN_TIMEOUT_MS = 45_000
const LARGEST_STREAM_ID = 0xffffffff

export interface StreamDescriptor {
  streamId: number
  streamType: string
  subjectId: string
  metadata?: object
  /** Whether the stream comes back with the connection; true unless given as false. */
  autoReopen?: boolean
  /** Asked in place of `autoReopen` when present. */
  shouldAutoReopen?: () => boolean
}

export interface StreamHandlers {
  onControl?(frame: GatewayFrame): void
  onBinary?(payload: Uint8Array<ArrayBuffer>): void
  onClosed?(reason: string): void
  onReopened?(): void
  onTransportDropped?(reason: string): void
}

interface Stream {
  descriptor: StreamDescriptor
  handlers: StreamHandlers
  autoReopen: boolean
  /**
   * Number of the last frame sent, 0 before the first.
   */
  sequence: number
  opened: boolean
  /**
   * Shared by whoever waits for the same opening. When an opening ends, this and the two callbacks
   * below become null together.
   */
  opening: Promise<void> | null
  /** Asks the server again; `force` also when it was already asked. */
  retryOpen: ((force: boolean) => void) | null
  cancelOpening: ((error: Error) => void) | null
}

const cancelled = (code: string) => codedError(code, 'gateway_stream_open_cancelled')

/** Long-lived media streams over the one gateway connection. */
export class GatewayStreamMux {
  private readonly streams = new Map<number, Stream>()
  private readonly subscriptions: (() => void)[]

  constructor(private readonly gateway: StreamGateway) {
    this.subscriptions = [
      gateway.onBinary((bytes) => this.handleBinary(bytes)),
      gateway.on('*', (frame) => this.handleControl(frame)),
      gateway.onStateChange((state) => this.followConnection(state)),
    ]
  }

  /** Resolves when the server has confirmed the stream; after a failure the stream is forgotten. */
  async open(descriptor: StreamDescriptor, handlers: StreamHandlers = {}): Promise<void> {
    const { streamId } = descriptor
    if (!Number.isInteger(streamId) || streamId < 1 || streamId > LARGEST_STREAM_ID) {
      throw new Error('gateway_stream_id_invalid')
    }
    if (this.streams.has(streamId)) throw new Error('gateway_stream_exists')
    const stream: Stream = {
      descriptor,
      handlers,
      autoReopen: descriptor.autoReopen !== false,
      sequence: 0,
      opened: false,
      opening: null,
      retryOpen: null,
      cancelOpening: null,
    }
    // Registered before the server is asked, so that a second `open` of this id fails and `close`
    // can cancel the first.
    this.streams.set(streamId, stream)
    try {
      await this.ensureOpen(stream, false)
    } catch (error) {
      // The rejection arrives a little later than a `close`. If the id has been opened again in
      // between, the new stream must stay.
      if (this.isRegistered(stream)) this.streams.delete(streamId)
      throw error
    }
  }

  sendControl(streamId: number, message: object): boolean {
    // `protocolVersion` comes last, so a field of that name in the message cannot replace it.
    const text = JSON.stringify({ ...message, protocolVersion: PROTOCOL_VERSION })
    return this.pack(streamId, STREAM_FRAME_KIND.control, new TextEncoder().encode(text))
  }

  sendPcm(streamId: number, audio: ArrayBuffer | ArrayBufferView): boolean {
    // A view may cover only part of its buffer, so its offset and length are kept. The payload is
    // the audio behind a leading 1: 7, 8 becomes 1, 7, 8.
    const bytes = ArrayBuffer.isView(audio)
      ? new Uint8Array(audio.buffer, audio.byteOffset, audio.byteLength)
      : new Uint8Array(audio)
    const payload = new Uint8Array(1 + bytes.length)
    payload[0] = 1
    payload.set(bytes, 1)
    return this.pack(streamId, STREAM_FRAME_KIND.pcm, payload)
  }

  /**
   * Has no effect on a stream with `shouldAutoReopen`, which is asked instead of the flag.
   */
  setAutoReopen(streamId: number, flag: boolean): void {
    const stream = this.streams.get(streamId)
    if (stream) stream.autoReopen = flag === true
  }

  close(streamId: number, reason = 'client_close'): void {
    const stream = this.streams.get(streamId)
    if (!stream) return
    this.streams.delete(streamId)
    // Whoever awaits the opening gets an error with the reason as its code. `onClosed` is not
    // called, since the owner closed the stream.
    stream.cancelOpening?.(cancelled(reason))
    if (!stream.opened) return
    stream.opened = false
    this.gateway.sendJsonFrame({ type: 'stream.close', streamId, reason, protocolVersion: PROTOCOL_VERSION })
  }

  dispose(): void {
    // Closing comes before unsubscribing; deleting from a `Map` while going through its keys is
    // allowed.
    for (const streamId of this.streams.keys()) this.close(streamId, 'transport_disposed')
    for (const unsubscribe of this.subscriptions) unsubscribe()
  }

  private isRegistered(stream: Stream): boolean {
    return this.streams.get(stream.descriptor.streamId) === stream
  }

  private ensureOpen(stream: Stream, isReopen: boolean): Promise<void> {
    if (stream.opened) return Promise.resolve()
    return stream.opening ?? this.startOpening(stream, isReopen)
  }

  private startOpening(stream: Stream, isReopen: boolean): Promise<void> {
    const { streamId, streamType, subjectId, metadata = {}, shouldAutoReopen } = stream.descriptor
    // One id for each opening: a request repeated after a drop keeps it, while reopening a
    // confirmed stream makes a new one.
    const id = newClientId()
    let asked = false
    const opening = new Promise<void>((resolve, reject) => {
      const end = () => {
        clearTimeout(timer)
        stopListening.forEach((stop) => stop())
        stream.opening = stream.retryOpen = stream.cancelOpening = null
      }
      const fail = (error: Error) => {
        end()
        reject(error)
      }
      const timer = setTimeout(() => fail(new Error('gateway_stream_open_timeout')), OPEN_TIMEOUT_MS)
      const stopListening = [
        this.gateway.on('stream.opened', (frame) => {
          // Both must fit, so a late answer to an earlier request cannot open this stream.
          if (frame.id !== id || frame.streamId !== streamId) return
          // Set before the owner is asked, because `close` tells the server only about streams
          // marked as opened.
          stream.opened = true
          if (shouldAutoReopen && !allowsReopen(stream)) {
            this.close(streamId, 'auto_reopen_denied')
            stream.handlers.onTransportDropped?.('gateway_disconnected')
            return
          }
          end()
          // The next frame is number 1 again, also after a reconnect.
          stream.sequence = 0
          resolve()
          if (isReopen) stream.handlers.onReopened?.()
        }),
        this.gateway.on('stream.error', (frame) => {
          // Either match is enough here, unlike for a confirmation.
          if (frame.id === id || frame.streamId === streamId) fail(openError(frame))
        }),
      ]
      // A promise runs its function at once, so this is in place before the first `retryOpen`
      // below, which may already cancel.
      stream.cancelOpening = fail
    })
    stream.opening = opening
    stream.retryOpen = (force) => {
      if (force) asked = false
      // `autoReopen: false` alone does not stop the first request; it counts once the connection
      // changes or the stream is reopened. `shouldAutoReopen` is asked from the start.
      if ((shouldAutoReopen || isReopen || force) && !allowsReopen(stream)) {
        this.dropWithoutReopen(stream, true)
      } else if (!asked && this.gateway.state === 'connected') {
        // A send that fails returns false, so the next change to connected asks again.
        asked = this.gateway.sendJsonFrame({
          type: 'stream.open',
          id,
          streamId,
          streamType,
          subjectId,
          metadata,
          protocolVersion: PROTOCOL_VERSION,
        })
      }
    }
    stream.retryOpen(false)
    return opening
  }

  private followConnection(state: GatewayState): void {
    // A copy, because handlers may close or open streams during the loop.
    const present = [...this.streams.values()]
    for (const stream of present) {
      // A handler of an earlier one may have closed it.
      if (!this.isRegistered(stream)) continue
      const wasOpen = stream.opened
      stream.opened = false
      // An unconfirmed stream dropped while the connection is down gets no notice, as its rejected
      // opening already tells the caller. A pending opening is marked as unasked while
      // disconnected, then sent once on "connected".
      if (!allowsReopen(stream)) this.dropWithoutReopen(stream, wasOpen || state === 'connected')
      else if (stream.opening) stream.retryOpen?.(state !== 'connected')
      else if (state === 'connected') this.ensureOpen(stream, true).catch(() => undefined)
    }
  }

  private dropWithoutReopen(stream: Stream, notify: boolean): void {
    if (!this.isRegistered(stream)) return
    // Removed first, so `onTransportDropped` may open the same id again.
    this.streams.delete(stream.descriptor.streamId)
    stream.opened = false
    stream.cancelOpening?.(cancelled('gateway_disconnected'))
    if (notify) stream.handlers.onTransportDropped?.('gateway_disconnected')
  }

  private pack(streamId: number, kind: number, payload: Uint8Array<ArrayBuffer>): boolean {
    const stream = this.streams.get(streamId)
    if (!stream?.opened) return false
    // Audio and control frames share this counter, which goes from 4294967295 back to 0. A number
    // is used up even when the gateway then fails to send.
    stream.sequence = (stream.sequence + 1) % 2 ** 32
    return this.gateway.sendBinaryFrame(
      packStreamFrame({ kind, streamId, sequence: stream.sequence, payload }),
    )
  }

  private handleBinary(bytes: ArrayBuffer): void {
    const frame = readStreamFrame(bytes)
    if (!frame) return
    const stream = this.streams.get(frame.streamId)
    if (stream?.opened) stream.handlers.onBinary?.(frame.payload)
  }

  private handleControl(frame: GatewayFrame): void {
    // A frame without a stream id gives NaN, which matches no stream.
    const stream = this.streams.get(Number(frame.streamId))
    // These two belong to the opening, which listens for them itself.
    if (!stream || frame.type === 'stream.opened' || frame.type === 'stream.error') return
    if (frame.type !== 'stream.closed') return stream.handlers.onControl?.(frame)
    stream.opened = false
    stream.handlers.onClosed?.(
      typeof frame.reason === 'string' && frame.reason ? frame.reason : 'stream_closed',
    )
  }
}

function allowsReopen({ descriptor, autoReopen }: Stream): boolean {
  // Only a real `true` from the owner allows it.
  return descriptor.shouldAutoReopen ? descriptor.shouldAutoReopen() === true : autoReopen
}

function openError(frame: GatewayFrame): Error {
  const [message, code] = [frame.message, frame.code].map((value) => (typeof value === 'string' ? value : ''))
  // With a code but no message, the code also becomes the text: "busy" gives an error "busy" with
  // code "busy".
  const text = message || code || 'gateway_stream_open_failed'
  return code ? codedError(code, text) : new Error(text)
}

let streamClient: { gateway: StreamGateway; mux: GatewayStreamMux } | null = null

/** One multiplexer a gateway client; that of another client ends. */
export function getGatewayStreamClient(): GatewayStreamMux {
  const gateway = boundStreamGateway()
  if (!gateway) throw new Error('gateway_stream_client_not_bound')
  // Compared by identity: binding the same client again keeps the multiplexer and its streams. A
  // newly bound client takes effect at the next call here, which first closes the streams of the
  // former one.
  if (streamClient?.gateway !== gateway) {
    streamClient?.mux.dispose()
    streamClient = { gateway, mux: new GatewayStreamMux(gateway) }
  }
  return streamClient.mux
}
