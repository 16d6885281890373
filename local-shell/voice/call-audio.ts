/*
 * Carries a call's sound both ways through one audio context. The microphone goes to onPcm as
 * 16-bit samples, and what is played goes to the speaker; both also meet in a mix that feeds the
 * recorder. Open a call with CallAudio.open, which gets the microphone before the graph is built,
 * and end it with close, which gives the microphone back.
 */
import { CallRecorder } from './call-recorder'
import { playNotes } from './notes'

export const SAMPLE_RATE = 16_000
/**
 * At 16,000 samples a second, 2048 of them are 128 ms of sound per piece.
 */
const FRAME = 2048
const EARPIECE_LOUDNESS = 0.35

/** One call's microphone and speaker. */
export class CallAudio {
  readonly recorder: CallRecorder
  isMicMuted = false
  private readonly mix: GainNode
  private readonly speaker: GainNode
  private ringing: ReturnType<typeof setInterval> | undefined

  private constructor(
    private readonly context: AudioContext,
    private readonly microphone: MediaStream | null,
    onPcm: (samples: Int16Array<ArrayBuffer>) => void,
  ) {
    this.speaker = new GainNode(context)
    this.speaker.connect(context.destination)
    this.mix = new GainNode(context)
    this.speaker.connect(this.mix)
    const heard = new GainNode(context)
    if (microphone) context.createMediaStreamSource(microphone).connect(heard)
    heard.connect(this.mix)
    // Muting sends zeros of the same length instead of nothing, so the flow of pieces keeps its
    // pace.
    this.tap(heard, (samples) => onPcm(this.isMicMuted ? new Int16Array(samples.length) : samples))
    this.recorder = new CallRecorder(SAMPLE_RATE)
    this.tap(this.mix, (samples) => this.recorder.add(samples))
  }

  /** A machine without a microphone hears silence; one that may not listen holds no call. */
  static async open(onPcm: (samples: Int16Array<ArrayBuffer>) => void): Promise<CallAudio> {
    const microphone = await navigator.mediaDevices
      .getUserMedia({ audio: { echoCancellation: true, noiseSuppression: true } })
      .catch((error: DOMException) => {
        if (error.name !== 'NotFoundError') throw new Error('microphone_permission_denied')
        return null
      })
    const context = new AudioContext({ sampleRate: SAMPLE_RATE })
    void context.resume()
    return new CallAudio(context, microphone, onPcm)
  }

  /** From the given moment of this call on, or at once when that has passed. */
  play(samples: Int16Array, at: number): { end: number; source: AudioBufferSourceNode } {
    const buffer = this.context.createBuffer(1, samples.length, SAMPLE_RATE)
    buffer.copyToChannel(
      Float32Array.from(samples, (sample) => sample / 32_768),
      0,
    )
    const source = new AudioBufferSourceNode(this.context, { buffer })
    source.connect(this.speaker)
    // The context's clock can't start a sound in the past. With at = 0 and the clock at 3.00,
    // playing starts at 3.05; with at = 3.40 it starts then, right after the piece before.
    const start = Math.max(at, this.context.currentTime + 0.05)
    source.start(start)
    return { end: start + buffer.duration, source }
  }

  ring(): void {
    const once = () => playNotes(this.context, this.speaker, [[450, 0, 1]])
    once()
    this.ringing = setInterval(once, 5000)
  }

  stopRinging(): void {
    clearInterval(this.ringing)
  }

  useEarpiece(on: boolean): void {
    this.speaker.gain.value = on ? EARPIECE_LOUDNESS : 1
  }

  async close(): Promise<void> {
    this.stopRinging()
    for (const track of this.microphone?.getTracks() ?? []) track.stop()
    // Closing a closed context would reject, so a second close skips it.
    if (this.context.state !== 'closed') await this.context.close()
  }

  /** An audio worklet would need a script of its own, which the page's policy keeps out. */
  private tap(node: AudioNode, hear: (samples: Int16Array<ArrayBuffer>) => void): void {
    const processor = this.context.createScriptProcessor(FRAME, 1, 1)
    processor.onaudioprocess = ({ inputBuffer }) =>
      hear(Int16Array.from(inputBuffer.getChannelData(0), toInt16))
    // Browsers may not run a script processor that leads nowhere. The handler writes no output, so
    // this link adds only silence.
    node.connect(processor).connect(this.context.destination)
  }
}

/**
 * Without the clamp a loud 1.2 would become 39,320 and wrap round to a negative 16-bit number;
 * here it ends at 32,767.
 */
const toInt16 = (value: number) => Math.round(Math.max(-1, Math.min(1, value)) * 32_767)
