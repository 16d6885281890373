import { randomUUID } from 'node:crypto'
import type { StateFile } from './state'
import type { ServeStream } from './streams'

export interface Connection {
  userId: string
  sessionId: string
  deviceId: string
  /** False when the socket is on its way out and the frame went nowhere. */
  send(frame: object | Uint8Array): boolean
  close(): void
}

export interface CommandInput {
  appId: string
  commandType: string
  payload: Record<string, unknown>
  /** Stable over redelivery; made here when absent. */
  commandId?: string
}

interface QueueState {
  commands: Record<string, object[]>
}

const QUEUE_LIMIT = 500

/** Who is connected, and what waits for those who aren't. */
export class Hub {
  /** Who serves which type of stream; a domain adds its own. */
  readonly streamTypes = new Map<string, ServeStream>()
  private readonly connections = new Set<Connection>()
  private readonly queue: QueueState

  constructor(private readonly state: StateFile) {
    this.queue = state.slice('queuedCommands', () => ({ commands: {} }))
  }

  join(connection: Connection): void {
    this.connections.add(connection)
  }

  leave(connection: Connection): void {
    this.connections.delete(connection)
  }

  of(userId: string): Connection[] {
    return [...this.connections].filter((connection) => connection.userId === userId)
  }

  /** An event for whoever is connected now; nobody else will ever see it. */
  push(userId: string, frame: { type: string } & Record<string, unknown>): void {
    for (const connection of this.of(userId)) connection.send(frame)
  }

  /** A command for the app; kept until the user's next connection when there is none. */
  command(userId: string, input: CommandInput): void {
    const frame = { type: 'cmd.frontend', ...input, commandId: input.commandId ?? randomUUID() }
    const reached = this.of(userId).map((connection) => connection.send(frame))
    if (reached.includes(true)) return
    const waiting = (this.queue.commands[userId] ??= [])
    waiting.push(frame)
    waiting.splice(0, waiting.length - QUEUE_LIMIT)
    this.state.changed()
  }

  takeQueued(userId: string): object[] {
    const waiting = this.queue.commands[userId] ?? []
    delete this.queue.commands[userId]
    if (waiting.length) this.state.changed()
    return waiting
  }

  closeSession(sessionId: string): void {
    for (const connection of this.connections) if (connection.sessionId === sessionId) connection.close()
  }

  dropAll(userId?: string): void {
    for (const connection of this.connections) if (!userId || connection.userId === userId) connection.close()
  }
}
