/*
 * Turns a recording into text, on an iPhone's own recognizer first and in the cloud otherwise. The
 * device path takes the blob as base64 and throws whenever it has no text to give; the caller
 * reads that as a reason to go on to the stored object.
 */
import { detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { isNativeSpeechPluginAvailable, NATIVE_SPEECH_PLUGIN } from '@/ui/speech/native-speech-plugin'

interface FileTranscriber {
  transcribeFile(options: { base64: string; lang: string; ext: string }): Promise<{ transcript?: string }>
}

interface SpokenFile {
  blob?: Blob | null
  mimeType?: string
}

/** What was said: heard by the phone where it can, else by the server. */
export async function transcribeRecording({
  blob,
  mimeType = '',
  objectKey,
  transcribeCloud,
}: SpokenFile & {
  objectKey: string
  transcribeCloud: (objectKey: string) => Promise<string>
}): Promise<string> {
  if (blob && detectPlatformRuntime().platform === 'ios') {
    // Each failure on the device becomes empty text, so it leads to the cloud instead of the user;
    // an error of the cloud does reach the caller.
    const text = await transcribeOnDevice(blob, mimeType).catch(() => '')
    if (text) return text
  }
  return transcribeCloud(objectKey)
}

export async function transcribeOnDevice(blob: Blob, mimeType: string): Promise<string> {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform !== 'ios') throw new Error('speech_file_ios_only')
  if (!isNativeSpeechPluginAvailable()) throw new Error('speech_file_unavailable')
  const base64 = await base64Of(blob)
  if (!base64) throw new Error('speech_file_empty')
  const { transcript = '' } = await getPlugin<FileTranscriber>(NATIVE_SPEECH_PLUGIN).transcribeFile({
    base64,
    lang: 'zh-CN',
    ext: extensionOf(mimeType),
  })
  const text = transcript.trim()
  // A transcript of nothing but spaces counts as none.
  if (!text) throw new Error('speech_file_empty')
  return text
}

function base64Of(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    // A data URL reads 'data:audio/mp4;base64,AAAA', and what follows the comma is the content; an
    // empty part is refused by the caller.
    reader.onload = () => resolve(String(reader.result).split(',', 2)[1] ?? '')
    reader.onerror = () => reject(new Error('speech_file_read_failed'))
    reader.readAsDataURL(blob)
  })
}

function extensionOf(mimeType: string): string {
  const type = mimeType.toLowerCase()
  if (/mp4|m4a|aac/.test(type)) return 'm4a'
  // 'audio/webm;codecs=opus' gives 'webm'; an unknown or missing type is passed on as 'm4a'.
  return ['wav', 'webm'].find((extension) => type.includes(extension)) ?? 'm4a'
}
