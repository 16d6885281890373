/*
 * Plays the character's speech piece by piece and reports how each one ended. A generation must be
 * allowed before begin, or it is rejected; add then queues its samples, and close says that no
 * more will come. At most one speech is current, and beginning another aborts it.
 */
import type { CallAudio } from './call-audio'

interface Speech {
  turnId: string
  generationId: string
  sources: Set<AudioBufferSourceNode>
  end: number
  isWhole: boolean
}

export interface SpeechEvents {
  started(speech: { turnId: string; generationId: string }): void
  ended(speech: { turnId: string; generationId: string; outcome: 'completed' | 'aborted' }): void
  rejected(generationId: string): void
}

/** Plays what the character says, as long as it is the piece that may be heard. */
export class CharacterVoice {
  private allowed = ''
  private speech: Speech | null = null

  constructor(
    private readonly audio: CallAudio,
    private readonly events: SpeechEvents,
  ) {}

  allow(generationId: string): void {
    this.allowed = generationId
    // An empty id leaves the current speech playing.
    if (generationId && this.speech && this.speech.generationId !== generationId) this.stop()
  }

  begin(turnId: string, generationId: string): void {
    this.stop()
    if (generationId !== this.allowed) return this.events.rejected(generationId)
    this.speech = { turnId, generationId, sources: new Set(), end: 0, isWhole: false }
  }

  add(samples: Int16Array): void {
    const { speech } = this
    if (!speech) return
    // The end is 0 until the first samples are queued, so the start is told once, and not for a
    // speech without sound.
    if (!speech.end) this.events.started(speech)
    const { end, source } = this.audio.play(samples, speech.end)
    // Each piece starts where the last one ends: one that runs from 2.0 to 2.5 puts the next at
    // 2.5.
    speech.end = end
    speech.sources.add(source)
    source.onended = () => {
      speech.sources.delete(source)
      this.finish(speech)
    }
  }

  /** Nothing more belongs to this piece. */
  close(): void {
    if (!this.speech) return
    this.speech.isWhole = true
    this.finish(this.speech)
  }

  stop(): void {
    const { speech } = this
    if (!speech) return
    // Forgotten before its sources stop, since their onended handlers call finish, which must not
    // report this speech as completed.
    this.speech = null
    for (const source of speech.sources) source.stop()
    this.events.ended({ turnId: speech.turnId, generationId: speech.generationId, outcome: 'aborted' })
  }

  private finish(speech: Speech): void {
    // The queue can run dry while more samples are on their way, so it takes both close and an
    // empty set to complete a speech.
    if (this.speech !== speech || !speech.isWhole || speech.sources.size) return
    this.speech = null
    this.events.ended({ turnId: speech.turnId, generationId: speech.generationId, outcome: 'completed' })
  }
}
