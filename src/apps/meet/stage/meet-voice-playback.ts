/*
 * Plays at most one voice at a time, with its state shared by all callers of the module. A start
 * first stops what was playing, then keeps the current sequence number as its own and compares it
 * after each wait and in each event. letGo is the single way out: it raises the number, drops the
 * element and resolves the promise that the caller is waiting for.
 */
import { readonly, ref } from 'vue'
import { reportAudioPlaybackTelemetry } from '@/ui/media/audio-playback-telemetry'
import { prepareSpeechPlayback, releaseSpeechWebMediaPlayback } from '@/ui/speech/speech-playback'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

export type MeetVoiceResult = 'ended' | 'error' | 'stopped'
interface PlaybackOptions {
  /** Nobody is told when it can't be played. */
  silentErrorToast?: boolean
}

const playingId = ref('')
export const meetVoicePlayingId = readonly(playingId)

let audio: HTMLAudioElement | null = null
/** Every stop and every start ends what was under way before. */
let sequence = 0
let finishCurrent: ((result: MeetVoiceResult) => void) | null = null

export function isMeetVoicePlaying(messageId: string): boolean {
  return messageId.trim() !== '' && messageId === playingId.value
}

function letGo(result: MeetVoiceResult): void {
  // Raised before the element is touched, so that events caused by emptying it no longer match
  // their own number.
  sequence += 1
  playingId.value = ''
  if (audio) {
    audio.pause()
    audio.removeAttribute('src')
    audio.load()
  }
  audio = null
  releaseSpeechWebMediaPlayback().catch(() => undefined) // the phone takes its sound back by itself
  finishCurrent?.(result)
  finishCurrent = null
}

export function stopMeetVoicePlayback(): void {
  letGo('stopped')
}

function reportFailure(messageId: string, errorName: string, errorMessage: string): void {
  const context = 'jianmian_voice_tts'
  reportAudioPlaybackTelemetry({ context, messageId, hasVoiceUrl: true, errorName, errorMessage })
}

/** Plays one line's voice to its end; whatever played before stops. */
export async function playMeetVoiceUntilEnd(
  messageId: string,
  url: string,
  { silentErrorToast = false }: PlaybackOptions = {},
): Promise<MeetVoiceResult> {
  const [id, source] = [messageId.trim(), url.trim()]
  if (!id || !source) return 'stopped'
  stopMeetVoicePlayback()
  // Read after the stop, which has just raised it.
  const own = sequence
  playingId.value = id
  const ending = new Promise<MeetVoiceResult>((resolve) => (finishCurrent = resolve))
  await prepareSpeechPlayback().catch(() => undefined) // a phone without it plays all the same
  // Another start or a stop came during the wait; letGo has already resolved this promise with
  // 'stopped', and no element may be made.
  if (own !== sequence) return ending

  const fail = (errorName: string, errorMessage: string): void => {
    // A broken source can show up both as an error event and as a rejected play(). The first one
    // raises the number in letGo, so the second neither reports nor shows a toast. A play() cut
    // off by a stop ends here as well.
    if (own !== sequence) return
    reportFailure(id, errorName, errorMessage)
    if (!silentErrorToast) showCwGlobalToast('语音播放失败，电池不会扣减')
    letGo('error')
  }
  const element = (audio = new Audio(source))
  element.addEventListener('ended', () => own === sequence && letGo('ended'))
  element.addEventListener('error', () => fail('MediaError', 'audio_element_error'))
  try {
    await element.play()
  } catch (error) {
    const { name, message } = error instanceof Error ? error : new Error(String(error))
    fail(name, message)
  }
  return ending
}

/** A second tap stops the line. */
export function toggleMeetVoice(messageId: string, url: string): void {
  if (isMeetVoicePlaying(messageId)) stopMeetVoicePlayback()
  else void playMeetVoiceUntilEnd(messageId, url)
}
