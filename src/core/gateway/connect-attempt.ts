const HANDSHAKE_TIMEOUT_MS = 20_000

/** One socket's way from its creation to `connect.ok` or its first failure. */
export class ConnectAttempt {
  readonly promise: Promise<void>
  /** The loss of its socket was already dealt with. */
  dropped = false
  private settled = false
  private finish: (error?: Error) => void = () => undefined
  private readonly handshakeTimer: ReturnType<typeof setTimeout>

  constructor(onTimeout: () => void) {
    this.promise = new Promise((resolve, reject) => {
      this.finish = (error) => (error ? reject(error) : resolve())
    })
    this.handshakeTimer = setTimeout(onTimeout, HANDSHAKE_TIMEOUT_MS)
  }

  settle(error?: Error): void {
    if (this.settled) return
    this.settled = true
    clearTimeout(this.handshakeTimer)
    this.finish(error)
  }
}
