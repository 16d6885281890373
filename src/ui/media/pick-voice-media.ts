/*
 * Lets the user pick a recording or a video to take a voice from, and resolves to a file, or to
 * null on a cancel. Without the native picker each function opens the browser's file dialog
 * instead. With it, the plugin names a temporary file, `readNativeTempFile` turns that into a
 * `File`, and `unlessCancelled` wraps both steps. Video calls also pass through `pickVideo`, which
 * reports the start of the import.
 */
import { addPluginListener } from '@/platform/bridge'
import { chooseFiles } from './choose-files'
import {
  isNativeMediaPickerAvailable,
  mediaPicker,
  readNativeTempFile,
  type PickedFile,
  type ReadFileOptions,
} from './native-media-picker'
import { isMediaPickerCancelError, pluginErrorText } from './picker-errors'

export interface VoiceMediaOptions extends ReadFileOptions {
  /** Called once, when the phone begins to bring a video over, which takes a while. */
  onImportStart?: () => void
}

const AUDIO = 'audio/mpeg,audio/mp3,audio/mp4,audio/x-m4a,audio/wav,audio/x-wav,.mp3,.m4a,.wav'
const VIDEO = 'video/mp4,video/quicktime,.mp4,.mov'
/**
 * The last alternative is the plugin method's own name, so an error text that mentions the call
 * also leads to the fallback.
 */
const MISSING_CALL = /not implemented|unimplemented|pickVideoAudioForVoiceClone/i

export async function pickVoiceAudioFile(options: ReadFileOptions = {}): Promise<File | null> {
  if (!isNativeMediaPickerAvailable()) return chooseFile(AUDIO)
  return unlessCancelled(async () =>
    readNativeTempFile(await mediaPicker().pickAudioFile(), 'voice-audio.m4a', 'audio/mp4', options),
  )
}

export async function pickVoiceVideo(options: VoiceMediaOptions = {}): Promise<File | null> {
  if (!isNativeMediaPickerAvailable()) return chooseFile(VIDEO)
  return unlessCancelled(async () => {
    const picked = await pickVideo(() => mediaPicker().pickVideoFromLibrary(), options)
    return readNativeTempFile(picked, 'voice-video.mov', 'video/quicktime', options)
  })
}

/** The sound of a video. Older apps and browsers give the whole video. */
export async function pickVoiceCloneAudio(options: VoiceMediaOptions = {}): Promise<File | null> {
  if (!isNativeMediaPickerAvailable()) return chooseFile(VIDEO)
  try {
    // A cancel becomes null in here and never reaches the catch below, so closing the picker
    // doesn't open a second one.
    return await unlessCancelled(async () => {
      const picked = await pickVideo(() => mediaPicker().pickVideoAudioForVoiceClone(), options)
      return readNativeTempFile(picked, 'voice-video-audio.m4a', 'audio/mp4', options)
    })
  } catch (error) {
    if (!MISSING_CALL.test(pluginErrorText(error))) throw error
    // The user picks again, this time for the whole video.
    return pickVoiceVideo(options)
  }
}

async function pickVideo(
  pick: () => Promise<PickedFile>,
  { onImportStart }: VoiceMediaOptions,
): Promise<PickedFile> {
  if (!onImportStart) return pick()
  let told = false
  const tell = () => {
    if (!told) onImportStart()
    told = true
  }
  // Listening starts before the picker opens, so an early event isn't missed.
  const stopListening = await addPluginListener<{ kind?: string }>(
    'NativeMediaPicker',
    'mediaPickerImportStarted',
    ({ kind }) => kind === 'video' && tell(),
  )
  try {
    const picked = await pick()
    // Covers a phone that sent no event; `told` keeps a second call from reaching `onImportStart`.
    tell()
    return picked
  } finally {
    stopListening()
  }
}

/** It costs nothing to hand over, so whoever asked for it says how large it may be. */
async function chooseFile(accept: string): Promise<File | null> {
  const [file] = await chooseFiles({ accept })
  return file ?? null
}

async function unlessCancelled(pick: () => Promise<File | null>): Promise<File | null> {
  try {
    return await pick()
  } catch (error) {
    // Other failures go on to the caller, which for `pickVoiceCloneAudio` is where a missing call
    // is recognised.
    if (isMediaPickerCancelError(error)) return null
    throw error
  }
}
