const HEARTBEAT_MS = 30_000
const PONG_TIMEOUT_MS = 15_000

export interface HeartbeatLink {
  /** False when the socket refused the ping. */
  ping(): boolean
  /** The other end no longer answers. */
  closeStaleSocket(): void
}

/** Finds out that a connection is dead although its socket still looks open. */
export class Heartbeat {
  private heartbeatTimer: ReturnType<typeof setInterval> | undefined
  private heartbeatTimeoutTimer: ReturnType<typeof setTimeout> | undefined
  private awaitingPong = false

  constructor(private readonly link: HeartbeatLink) {}

  start(): void {
    this.stop()
    this.heartbeatTimer = setInterval(() => this.sendHeartbeatProbe(), HEARTBEAT_MS)
  }

  stop(): void {
    clearInterval(this.heartbeatTimer)
    this.pong()
  }

  pong(): void {
    this.awaitingPong = false
    clearTimeout(this.heartbeatTimeoutTimer)
    this.heartbeatTimeoutTimer = undefined
  }

  sendHeartbeatProbe(): void {
    if (this.heartbeatTimeoutTimer !== undefined) return
    if (this.awaitingPong) return this.link.closeStaleSocket()
    this.awaitingPong = true
    if (!this.link.ping()) return this.link.closeStaleSocket()
    this.heartbeatTimeoutTimer = setTimeout(() => {
      this.heartbeatTimeoutTimer = undefined
      this.link.closeStaleSocket()
    }, PONG_TIMEOUT_MS)
  }
}
