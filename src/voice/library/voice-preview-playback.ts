import { toValue, type MaybeRef, type Ref } from 'vue'
import { reportAudioPlaybackTelemetry } from '@/ui/media/audio-playback-telemetry'
import { unloadAudio } from '@/ui/media/audio-primer'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { normalizePreviewUrl, resolvePreviewSource, type PlayableSource } from './voice-preview-source'

/** In place of the usual texts. */
export interface VoicePreviewTexts {
  missing?: string
  unavailable?: string
}

interface Clip {
  audio: HTMLAudioElement
  source: PlayableSource | null
}

const MISSING_TEXT = '暂无试听音频'
const UNAVAILABLE_TEXT = '试听暂时不可用，不影响已保存声音'

/** All that was started and hasn't ended; only the last one is heard. */
const live = new Set<Clip>()
/** Raised by each stop: a start that has been overtaken gives up. */
let generation = 0

/** `playing` is the address that a screen's playing text holds. */
export function isVoicePreviewPlaying(address: unknown, playing: MaybeRef<string>): boolean {
  const url = normalizePreviewUrl(address)
  return url !== '' && url === toValue(playing)
}

/** Ends every clip. Each caller clears its own playing text. */
export function stopVoicePreview(): void {
  generation += 1
  for (const clip of live) release(clip)
}

function release(clip: Clip): void {
  if (!live.delete(clip)) return
  unloadAudio(clip.audio)
  clip.source?.revoke?.()
}

/** Plays a clip in place of any other; true once it is heard. */
export async function playVoicePreview(
  address: unknown,
  playing: Ref<string>,
  context: string,
  extras: Record<string, unknown> = {},
  { missing = MISSING_TEXT, unavailable = UNAVAILABLE_TEXT }: VoicePreviewTexts = {},
): Promise<boolean> {
  const url = normalizePreviewUrl(address)
  if (!url) {
    showCwGlobalToast(missing)
    playing.value = ''
    return false
  }
  stopVoicePreview()
  const own = generation
  const isCurrent = () => own === generation
  const audio = new Audio()
  const clip: Clip = { audio, source: null }
  live.add(clip)

  function end(): void {
    const wasLive = live.has(clip)
    release(clip)
    if (wasLive && isCurrent()) playing.value = ''
  }
  function fail(errorName: string, errorMessage?: string): void {
    if (!live.has(clip)) return
    const { readyState, networkState } = audio
    const event = { context, hasVoiceUrl: true, errorName, errorMessage, readyState, networkState }
    reportAudioPlaybackTelemetry({ ...extras, ...event })
    end()
    showCwGlobalToast(unavailable)
  }
  audio.addEventListener('ended', end)
  audio.addEventListener('error', () => fail('audio_error'))

  const source = await resolvePreviewSource(url)
  if (!isCurrent()) {
    source.revoke?.()
    return false
  }
  clip.source = source
  audio.src = source.src
  try {
    await audio.play()
  } catch (error) {
    if (isCurrent()) fail(...refusalOf(error))
    return false
  }
  if (!isCurrent() || !live.has(clip)) return false
  playing.value = url
  return true
}

const refusalOf = (error: unknown): [name: string, message: string] =>
  error instanceof Error ? [error.name || 'play_rejected', error.message] : ['play_rejected', String(error)]

/** Stops the clip if it is the one that plays, and plays it otherwise. */
export async function toggleVoicePreview(
  address: unknown,
  playing: Ref<string>,
  context: string,
  extras: Record<string, unknown> = {},
  texts: VoicePreviewTexts = {},
): Promise<void> {
  if (isVoicePreviewPlaying(address, playing)) {
    stopVoicePreview()
    playing.value = ''
    return
  }
  await playVoicePreview(address, playing, context, extras, texts)
}
