const WAIT_MS = 2500

/** Proof that the server hears the microphone. */
export class UplinkProbe {
  private lastAckAt = 0
  private waiting: ((heard: boolean) => void) | null = null

  noteAck(): void {
    this.lastAckAt = Date.now()
  }

  settle(heard: boolean): void {
    this.waiting?.(heard)
  }

  /** True at once when the server has heard something since then. */
  wait(since: number): Promise<boolean> {
    this.settle(false)
    if (this.lastAckAt >= since) return Promise.resolve(true)
    return new Promise((resolve) => {
      const timer = setTimeout(() => this.settle(false), WAIT_MS)
      this.waiting = (heard) => {
        clearTimeout(timer)
        this.waiting = null
        resolve(heard)
      }
    })
  }
}
