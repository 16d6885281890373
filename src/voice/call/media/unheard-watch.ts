/*
 * Watches, once armed, whether speech that was announced is followed by its end within five
 * seconds. A failed end or a run-out timer is reported through `onUnheard`; any other end disarms
 * the watch quietly.
 */
import type { Dictionary } from '@/platform/read-values'

const HEARD_WITHIN_MS = 5000
const REJECTIONS = new Set<unknown>(['unauthorized_or_stale', 'capture_not_running'])

/** After a call's sound was rebuilt: is what the character says next to be heard? */
export class UnheardWatch {
  private isArmed = false
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly onUnheard: (why: 'unheard' | 'failed') => void) {}

  arm(): void {
    this.disarm()
    this.isArmed = true
  }

  disarm = (): void => {
    clearTimeout(this.timer)
    this.timer = undefined
    this.isArmed = false
  }

  speechStarted(): void {
    // Later starts keep the first timer: speech at 0 ms and a rejection at 3000 ms still report at
    // 5000 ms, not at 8000.
    if (this.isArmed) this.timer ??= setTimeout(() => this.tell('unheard'), HEARD_WITHIN_MS)
  }

  speechEnded(outcome: string): void {
    if (this.isArmed && outcome === 'failed') this.tell('failed')
    else this.disarm()
  }

  /** A diagnostic of the phone. */
  nativeDiag({ step, reason }: Dictionary): void {
    if (step === 'tts.rejected' && REJECTIONS.has(reason)) this.speechStarted()
  }

  private tell(why: 'unheard' | 'failed'): void {
    // Disarming first gives one report per arming, and lets the callback arm the watch again
    // without that being undone.
    this.disarm()
    this.onUnheard(why)
  }
}
