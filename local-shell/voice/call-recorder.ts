const FOLDER = 'local-phone-call-recordings'

/** Collects what both sides say. */
export class CallRecorder {
  private voiceCallId: string | null = null
  private isPaused = false
  private pieces: Int16Array<ArrayBuffer>[] = []

  constructor(private readonly sampleRate: number) {}

  start(voiceCallId: string): void {
    this.voiceCallId = voiceCallId
    this.isPaused = false
    this.pieces = []
  }

  pause(isPaused: boolean): void {
    this.isPaused = isPaused
  }

  add(samples: Int16Array<ArrayBuffer>): void {
    if (this.voiceCallId && !this.isPaused) this.pieces.push(samples)
  }

  /** The id of the call whose file now lies on the phone. */
  async stop(): Promise<string | null> {
    const { voiceCallId, pieces } = this
    this.voiceCallId = null
    this.pieces = []
    if (!voiceCallId) return null
    const file = new Blob([wavHeader(pieces, this.sampleRate), ...pieces], { type: 'audio/wav' })
    await (await caches.open(FOLDER)).put(addressOf(voiceCallId), new Response(file))
    return voiceCallId
  }
}

const addressOf = (voiceCallId: string) => `/local-shell/${encodeURIComponent(voiceCallId)}.wav`

const paths = new Map<string, string>()

export async function recordingPath(voiceCallId: string): Promise<string> {
  const known = paths.get(voiceCallId)
  if (known) return known
  const file = await (await caches.open(FOLDER)).match(addressOf(voiceCallId))
  if (!file) return ''
  const path = URL.createObjectURL(await file.blob())
  paths.set(voiceCallId, path)
  return path
}

export async function deleteRecording(voiceCallId: string): Promise<void> {
  URL.revokeObjectURL(paths.get(voiceCallId) ?? '')
  paths.delete(voiceCallId)
  await (await caches.open(FOLDER)).delete(addressOf(voiceCallId))
}

function wavHeader(pieces: Int16Array[], sampleRate: number): ArrayBuffer {
  const size = pieces.reduce((sum, piece) => sum + piece.byteLength, 0)
  const view = new DataView(new ArrayBuffer(44))
  const fields: [number, number, 2 | 4][] = [
    [4, 36 + size, 4],
    [16, 16, 4],
    [20, 1, 2],
    [22, 1, 2],
    [24, sampleRate, 4],
    [28, sampleRate * 2, 4],
    [32, 2, 2],
    [34, 16, 2],
    [40, size, 4],
  ]
  const words: [number, string][] = [
    [0, 'RIFF'],
    [8, 'WAVEfmt '],
    [36, 'data'],
  ]
  for (const [at, word] of words)
    [...word].forEach((letter, i) => view.setUint8(at + i, letter.charCodeAt(0)))
  for (const [at, value, bytes] of fields) {
    if (bytes === 2) view.setUint16(at, value, true)
    else view.setUint32(at, value, true)
  }
  return view.buffer
}
