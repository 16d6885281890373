/*
 * Lets the owner choose images, sound or video and keeps each File in memory under an invented
 * path. The app gets path, size, name and type, reads the bytes in base64 chunks and then deletes
 * the file by its path. For a voice clone, the video's sound is first decoded and written anew as
 * WAV.
 */
import { wavFile } from '../../local-backend/art/wav'
import { base64Of } from '../base64'
import { askForFiles } from '../owner-files'
import { phonePlugin } from '../phone-plugin'

const cancelled = 'media_picker_cancelled'
const VIDEO = 'video/*'

/** Picked files lie here until the app has read them. */
const copies = new Map<string, File>()
let count = 0

function copy(file: File | undefined) {
  // Callers pass a choice straight in; one without a file ends here as cancelled.
  if (!file) throw new Error(cancelled)
  const path = `/tmp/picked-${++count}`
  copies.set(path, file)
  return { path, size: file.size, filename: file.name, mimeType: file.type }
}

async function soundOf(video: File): Promise<File> {
  const context = new AudioContext()
  try {
    const sound = await context.decodeAudioData(await video.arrayBuffer())
    // Only the first channel goes into the WAV file.
    const samples = sound.getChannelData(0)
    const { duration, sampleRate } = sound
    // The time is in seconds: at 48000 Hz, 0.5 is sample 24000. Past the last sample comes
    // silence.
    const wav = wavFile(duration, sampleRate, (time) => samples[Math.round(time * sampleRate)] ?? 0)
    return new File([wav], video.name.replace(/\.\w+$/, '.wav'), { type: 'audio/wav' })
  } finally {
    await context.close()
  }
}

export default phonePlugin({
  name: 'NativeMediaPicker',
  create({ emit }) {
    async function pickVideo(): Promise<File | undefined> {
      const [video] = await askForFiles({ accept: VIDEO, cancelled })
      emit('mediaPickerImportStarted', { kind: 'video' })
      return video
    }

    return {
      async pickImagesFromLibrary() {
        const files = await askForFiles({ accept: 'image/*', multiple: true, cancelled })
        return { files: files.map(copy) }
      },
      async pickAudioFile() {
        const [file] = await askForFiles({ accept: 'audio/*', cancelled })
        return copy(file)
      },
      pickVideoFromLibrary: async () => copy(await pickVideo()),
      async pickVideoAudioForVoiceClone() {
        const video = await pickVideo()
        return copy(video && (await soundOf(video)))
      },
      async readTempFileChunk({ path, offset, length }) {
        const file = copies.get(String(path))
        if (!file) throw new Error('media_picker_file_missing')
        const end = Number(offset) + Number(length)
        const bytes = new Uint8Array(await file.slice(Number(offset), end).arrayBuffer())
        // slice stops at the file's end: 250 bytes read by hundreds come as 100, 100 and 50, with
        // eof on the third.
        return { base64: base64Of(bytes), length: bytes.length, eof: end >= file.size }
      },
      deleteTempFile: ({ path }) => void copies.delete(String(path)),
    }
  },
})
