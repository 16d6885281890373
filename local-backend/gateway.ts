import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type RawData, type WebSocket } from 'ws'
import type { Backend } from './context'
import type { Faults } from './control'
import { findSession } from './domains/sessions'
import { ApiFailure, isRecord, text } from './http'
import type { Connection } from './hub'
import type { Signals } from './signals'

/** The realtime side: one JSON object a text frame, each with a `type`. */
export class Gateway {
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
    for (const client of this.server.clients) client.terminate()
  }

  private serve(ws: WebSocket): void {
    let connection: Connection | null = null
    const send = (frame: object | Uint8Array) =>
      ws.send(frame instanceof Uint8Array ? frame : JSON.stringify(frame))

    ws.on('message', (data: RawData, binary: boolean) => {
      if (binary) return
      const frame = parse(data.toString())
      if (!frame) return
      if (frame.type === 'ping') return send({ type: 'pong' })
      if (frame.type === 'connect') {
        connection = this.admit(ws, frame, send)
        return
      }
      if (!connection) return
      if (frame.type === 'signal.submit') void this.answerSignal(connection, frame)
      if (frame.type === 'stream.open') {
        const { id, streamId } = frame
        send({
          type: 'stream.error',
          id,
          streamId,
          code: 'stream_type_unsupported',
          message: 'No such stream',
        })
      }
    })
    ws.on('close', () => connection && this.backend.hub.leave(connection))
    ws.on('error', () => ws.terminate())
  }

  private admit(ws: WebSocket, frame: Record<string, unknown>, send: Connection['send']): Connection | null {
    const refusal = this.faults.takeRefusal()
    const session = findSession(this.backend, text(frame.accessToken))
    const code = refusal ?? (session ? null : 'session_invalid')
    if (code || !session) {
      send({ type: 'error', code, message: 'The connection was refused' })
      return null
    }
    const connection: Connection = {
      userId: session.userId,
      sessionId: session.id,
      deviceId: text(frame.deviceId),
      send,
      close: () => ws.close(),
    }
    send({ type: 'connect.ok' })
    this.backend.hub.join(connection)
    for (const command of this.backend.hub.takeQueued(session.userId)) send(command)
    this.onConnected(session.userId)
    return connection
  }

  private async answerSignal(connection: Connection, frame: Record<string, unknown>): Promise<void> {
    const { id } = frame
    try {
      connection.send({ type: 'ack', id, ...(await this.signals.submit(connection.userId, frame.envelope)) })
    } catch (error) {
      const failure = error instanceof ApiFailure ? error : new ApiFailure(500, 'internal_error')
      if (failure !== error) console.error('[local-backend] signal failed', error)
      connection.send({ type: 'error', id, code: failure.code, message: failure.message, ...failure.extra })
    }
  }
}

function parse(data: string): Record<string, unknown> | null {
  try {
    const frame: unknown = JSON.parse(data)
    return isRecord(frame) ? frame : null
  } catch {
    return null
  }
}
