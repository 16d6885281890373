/*
 * Pairs a listening command with its acknowledgement, one at a time. `begin` opens the wait, and
 * an acknowledgement, a failure, a newer command or three seconds of silence closes it.
 */
import { codedError } from '@/core/gateway/coded-error'

const ACK_TIMEOUT_MS = 3000

export type AsrControl = 'asr_suspend' | 'asr_resume' | 'asr_listen_stop' | 'asr_listen_start'

interface Wait {
  ack: string
  resolve(): void
  reject(error: Error): void
  timer: ReturnType<typeof setTimeout>
}

/** The one answer about listening that a session waits for. */
export class AsrWait {
  private wait: Wait | null = null

  begin(control: AsrControl): Promise<void> {
    this.fail('asr_control_superseded')
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => this.fail('asr_control_ack_timeout'), ACK_TIMEOUT_MS)
      this.wait = { ack: `${control}_ack`, resolve, reject, timer }
    })
  }

  acknowledge(type: string): void {
    // After 'asr_suspend' only 'asr_suspend_ack' resolves; other types leave the wait open.
    if (this.wait?.ack === type) this.take()?.resolve()
  }

  fail(code: string, message = code): void {
    this.take()?.reject(codedError(code, message))
  }

  /**
   * Empties the slot and stops the timer, so a wait is settled once and its timeout can't hit the
   * next one.
   */
  private take(): Wait | null {
    const wait = this.wait
    clearTimeout(wait?.timer)
    this.wait = null
    return wait
  }
}
