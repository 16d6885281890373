/*
 * Turns HTTP upgrades into WebSockets and runs the realtime protocol on them. A socket first has
 * to send a `connect` frame with a valid token; until `admit` has made it a visitor, its other
 * frames are ignored. From then on text frames carry pings, signals and stream control, while
 * binary frames go straight to the visitor's streams. A closed socket or a repeated `connect`
 * dismisses the visitor, which takes it out of the hub and ends its streams.
 */
import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'
import type { Backend } from './context'
import { meetFault, type Faults } from './control'
import { findSession } from './domains/sessions'
import { ApiFailure, isRecord, text } from './http'
import type { Connection } from './hub'
import type { Signals } from './signals'
import { ConnectionStreams, parseRecord } from './streams'

type Frame = Record<string, unknown>

/** What an admitted socket may do. */
interface Visitor {
  connection: Connection
  streams: ConnectionStreams
}

/** The realtime side: one JSON object a text frame, each with a `type`; streams travel in binary frames. */
export class Gateway {
  /**
   * Opens no port of its own; whoever owns the HTTP server passes its upgrades to `accept`.
   */
  private readonly server = new WebSocketServer({ noServer: true })

  constructor(
    private readonly backend: Backend,
    private readonly signals: Signals,
    private readonly faults: Faults,
    private readonly onConnected: (userId: string) => void,
  ) {}

  accept(request: IncomingMessage, socket: Duplex, head: Buffer): void {
    this.server.handleUpgrade(request, socket, head, (ws) => this.serve(ws))
  }

  close(): void {
    // Cuts the sockets without a closing handshake, so shutting down doesn't wait for an answer
    // from the phones.
    for (const client of this.server.clients) client.terminate()
  }

  private serve(ws: WebSocket): void {
    let visitor: Visitor | null = null
    ws.binaryType = 'arraybuffer'
    ws.on('message', (data, binary) => {
      // Frames can still come in while the closing handshake runs; they are dropped.
      if (ws.readyState !== ws.OPEN) return
      if (binary) return visitor?.streams.receive(data as ArrayBuffer)
      const frame = parseRecord(new TextDecoder().decode(data as ArrayBuffer))
      if (!frame) return
      if (frame.type === 'connect') {
        // A phone keeps its socket over a reload of the page, which then introduces itself again.
        this.dismiss(visitor)
        visitor = this.admit(ws, frame)
      } else if (visitor) this.receive(visitor, frame)
    })
    ws.on('close', () => this.dismiss(visitor))
    // Without a listener, Node would throw the error as an uncaught exception. Terminating leads
    // to `close`, which does the dismissing.
    ws.on('error', () => ws.terminate())
  }

  private admit(ws: WebSocket, frame: Frame): Visitor | null {
    // The result matters to `Hub.command`, which queues a command when no connection reports true.
    const send = (message: object | Uint8Array): boolean => {
      if (ws.readyState !== ws.OPEN) return false
      ws.send(message instanceof Uint8Array ? message : JSON.stringify(message))
      return true
    }
    const session = findSession(this.backend, text(frame.accessToken))
    // A refusal from `faults` comes before the token check, so even a valid session can be turned
    // away.
    const refusal = this.faults.takeRefusal(session?.userId) ?? (session ? null : 'session_invalid')
    if (refusal || !session) {
      send({ type: 'error', code: refusal, message: 'The connection was refused' })
      ws.close()
      return null
    }
    const { id: sessionId, userId } = session
    const connection = { userId, sessionId, deviceId: text(frame.deviceId), send, close: () => ws.close() }
    // The order counts: `connect.ok` is the first frame the client sees, and the queue is emptied
    // in the same synchronous run as the join, so no newer command can overtake the waiting ones.
    send({ type: 'connect.ok' })
    this.backend.hub.join(connection)
    for (const command of this.backend.hub.takeQueued(userId)) send(command)
    this.onConnected(userId)
    return { connection, streams: new ConnectionStreams(this.backend.hub.streamTypes, userId, send) }
  }

  private dismiss(visitor: Visitor | null): void {
    if (!visitor) return
    this.backend.hub.leave(visitor.connection)
    visitor.streams.closeAll('gateway_disconnected')
  }

  private receive({ connection, streams }: Visitor, frame: Frame): void {
    if (frame.type === 'ping') connection.send({ type: 'pong' })
    else if (frame.type === 'signal.submit') void this.answerSignal(connection, frame)
    else if (frame.type === 'stream.open') streams.open(frame)
    else if (frame.type === 'stream.close') streams.close(Number(frame.streamId), text(frame.reason))
  }

  private async answerSignal(connection: Connection, { id, envelope }: Frame): Promise<void> {
    try {
      const kind = isRecord(envelope) ? text(envelope.kind) : ''
      const fault = this.faults.take('SIGNAL', kind, connection.userId)
      if (fault) await meetFault(fault)
      const ack = await this.signals.submit(connection.userId, envelope)
      // With `lose` the work is done but the ack is withheld, as if the answer had been lost on
      // its way.
      if (fault?.mode !== 'lose') connection.send({ type: 'ack', id, ...ack })
    } catch (error) {
      const failure = error instanceof ApiFailure ? error : new ApiFailure(500, 'internal_error')
      if (failure !== error) console.error('[local-backend] signal failed', error)
      // `extra` is spread first, so it can't replace the type, id, code or message. An unexpected
      // error is logged above and reaches the client only as `internal_error`.
      connection.send({ ...failure.extra, type: 'error', id, code: failure.code, message: failure.message })
    }
  }
}
