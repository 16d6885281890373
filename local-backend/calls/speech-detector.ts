const LOUD = 0.012
const STARTS_AFTER_MS = 160
/** Over its own voice the character listens less closely. */
const WHILE_SPEAKING = { loud: 0.035, startsAfterMs: 350 }
const ENDS_AFTER_MS = 800

/** Tells speech from silence by how loud it is, and for how long. */
export class SpeechDetector {
  private loudMs = 0
  private quietMs = 0
  /** How long the speech has lasted; 0 in silence. */
  spokenMs = 0

  constructor(private readonly sampleRate: number) {}

  hear(samples: Int16Array, isSpeaking: boolean): 'started' | 'ended' | null {
    const ms = (samples.length / this.sampleRate) * 1000
    const isLoud = loudness(samples) > (isSpeaking ? WHILE_SPEAKING.loud : LOUD)
    this.loudMs = isLoud ? this.loudMs + ms : 0
    this.quietMs = isLoud ? 0 : this.quietMs + ms
    if (this.spokenMs) {
      this.spokenMs += ms
      return this.quietMs >= ENDS_AFTER_MS ? 'ended' : null
    }
    if (this.loudMs < (isSpeaking ? WHILE_SPEAKING.startsAfterMs : STARTS_AFTER_MS)) return null
    this.spokenMs = this.loudMs
    return 'started'
  }

  reset(): void {
    this.loudMs = this.quietMs = this.spokenMs = 0
  }
}

function loudness(samples: Int16Array): number {
  const power = samples.reduce((sum, sample) => sum + (sample / 32_768) ** 2, 0)
  return Math.sqrt(power / Math.max(1, samples.length))
}
