/*
 * Plays one audio element at a time and ignores further requests until it ends, fails or is
 * stopped. The held player doubles as the sign that something plays.
 */
import type { LogCallStep } from '../../call/call-steps'
import { errorText } from '../../call/bridge/native-steps'

/** One quiet sound at a time. */
export class AmbientSound {
  private player: HTMLAudioElement | null = null

  constructor(private readonly log: LogCallStep) {}

  get isPlaying(): boolean {
    return this.player !== null
  }

  /** Nothing, while another plays. */
  play(url: string, volume: unknown): void {
    if (!url || this.player) return
    const player = new Audio(url)
    // An audio element throws on a volume outside 0 to 1, so 1.4 becomes 1 and -0.2 becomes 0;
    // anything but a number means full volume.
    player.volume = typeof volume === 'number' ? Math.min(1, Math.max(0, volume)) : 1
    this.player = player
    const forget = () => {
      // A late event of a stopped player must not clear the one that followed it.
      if (this.player === player) this.player = null
    }
    player.addEventListener('ended', forget)
    player.addEventListener('error', forget)
    player.play().catch((error: unknown) => {
      forget()
      this.log('together.ambient.play.fail', { err: errorText(error) }, 'warn')
    })
  }

  stop(): void {
    const { player } = this
    this.player = null
    player?.pause()
    player?.removeAttribute('src')
    player?.load()
  }
}
