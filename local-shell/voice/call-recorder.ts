/*
 * Gathers a call's samples in memory and, when stopped, writes them as one WAV file into the
 * browser's cache storage. The call's id makes the address under which the file is later found,
 * played or deleted.
 */
import { WAV_TYPE, wavHeader } from '../../src/ui/media/wav'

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
    // Samples that come before start, after stop or during a pause are dropped, so a pause leaves
    // no gap in the file.
    if (this.voiceCallId && !this.isPaused) this.pieces.push(samples)
  }

  /** The id of the call whose file now lies on the phone. */
  async stop(): Promise<string | null> {
    const { voiceCallId, pieces } = this
    // Cleared before the first await, so samples that arrive while the file is written don't join
    // it, and a second stop returns null.
    this.voiceCallId = null
    this.pieces = []
    if (!voiceCallId) return null
    // The header needs the size in bytes, two per sample: a minute at 16,000 Hz is 1,920,000.
    const size = pieces.reduce((sum, piece) => sum + piece.byteLength, 0)
    const file = new Blob([wavHeader(size, this.sampleRate), ...pieces], { type: WAV_TYPE })
    await (await caches.open(FOLDER)).put(addressOf(voiceCallId), new Response(file))
    return voiceCallId
  }
}

const addressOf = (voiceCallId: string) => `/local-shell/${encodeURIComponent(voiceCallId)}.wav`

const paths = new Map<string, string>()

export async function recordingPath(voiceCallId: string): Promise<string> {
  const known = paths.get(voiceCallId)
  // An object URL made earlier is used again, rather than holding another copy of the file. A call
  // without a file gives an empty path.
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
