/** Adds up the time between its starts and stops. */
export class Stopwatch {
  private total = 0
  private since: number | null = null

  reset(): void {
    this.total = 0
    this.since = null
  }

  start(): void {
    this.since ??= Date.now()
  }

  stop(): void {
    this.total = this.elapsed
    this.since = null
  }

  get elapsed(): number {
    return this.total + (this.since === null ? 0 : Date.now() - this.since)
  }
}
