/**
 * Plays short tones from lists of notes, into a given audio graph or, for the named call sounds, a
 * context of their own.
 */
export type Note = readonly [frequency: number, at: number, seconds: number]

const CALL_SOUNDS: Record<string, readonly Note[]> = {
  connected: [
    [660, 0, 0.09],
    [880, 0.12, 0.14],
  ],
  hangup: [
    [520, 0, 0.12],
    [390, 0.16, 0.2],
  ],
}

export function playNotes(context: BaseAudioContext, output: AudioNode, notes: readonly Note[]): void {
  const now = context.currentTime
  for (const [frequency, at, seconds] of notes) {
    const tone = new OscillatorNode(context, { frequency })
    const volume = new GainNode(context, { gain: 0 })
    // The volume glides up and down, as a sudden jump would click.
    volume.gain.setTargetAtTime(0.12, now + at, 0.01)
    volume.gain.setTargetAtTime(0, now + at + seconds, 0.04)
    tone.connect(volume).connect(output)
    tone.start(now + at)
    // The extra 0.3 s lets the fade die away. The hangup sound thus ends after 0.16 + 0.2 + 0.3 =
    // 0.66 s, well before its context closes.
    tone.stop(now + at + seconds + 0.3)
  }
}

/** Also after the call has given its microphone back. */
export async function playCallSound(kind: string): Promise<boolean> {
  const notes = CALL_SOUNDS[kind]
  if (!notes) return false
  const context = new AudioContext()
  playNotes(context, context.destination, notes)
  setTimeout(() => void context.close(), 1500)
  return true
}
