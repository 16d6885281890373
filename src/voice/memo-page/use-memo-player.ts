/*
 * Opens and plays the sound of a memo and exposes its clock to the page. A change of the memo runs
 * `open`, which takes the known address or asks the server for one, then goes through `load` to
 * `start`. From there the element's own events set the playing state, and `follow` copies the time
 * on each frame. `attempt` guards the wait for an address, while a comparison with `audio` shuts
 * out events from a replaced element.
 */
import { computed, onScopeDispose, ref, watch, type ComputedRef } from 'vue'
import { stopWechatVoiceMessagePlayback } from '@/apps/chat/room/bubbles/voice-playback'
import type { ChatMessage } from '@/apps/chat/data/rules/chat-message'
import { isVoiceMemoMessage } from '@/apps/chat/data/rules/voice-memo'
import { useWechat } from '@/core/root/use-wechat'
import { trimmedText } from '@/platform/read-values'
import { isBatteryInsufficientError, voiceMessageErrorText } from '@/ui/chat/voice-error-texts'
import { unloadAudio } from '@/ui/media/audio-primer'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import {
  effectivePlaybackDuration,
  playbackProgressPercent,
  playbackTimeLabels,
} from '../library/playback-clock'
import { fallbackMemoDuration } from './memo-duration'

const CANT_PLAY = '暂时无法播放'

/** Plays a memo from the moment on that its page opens. One without sound is first read aloud by the server. */
export function useMemoPlayer(memo: ComputedRef<ChatMessage | null>) {
  const { generateVoiceTts } = useWechat()
  const elapsed = ref(0)
  /** 0 until the file has told it. */
  const realDuration = ref(0)
  const isPlaying = ref(false)
  const isOpening = ref(false)
  const hasEnded = ref(false)
  let isSeeking = false
  let audio: HTMLAudioElement | null = null
  let loadedUrl = ''
  let frame = 0
  /** An answer for an earlier attempt is dropped. */
  let attempt = 0

  const voiceUrl = computed(() => trimmedText(memo.value?.metadata?.voiceUrl))
  const isSeekable = computed(() => realDuration.value > 0)
  const duration = computed(() =>
    effectivePlaybackDuration(
      isSeekable.value,
      realDuration.value,
      memo.value ? fallbackMemoDuration(memo.value) : 0,
    ),
  )

  function follow(): void {
    // Drops a frame that is still waiting, so that a second call can't leave two loops running
    // side by side.
    cancelAnimationFrame(frame)
    if (!audio || !isPlaying.value) return
    if (!isSeeking) elapsed.value = audio.currentTime
    frame = requestAnimationFrame(follow)
  }

  function release(): void {
    cancelAnimationFrame(frame)
    const element = audio
    // Cleared before the unloading, so that events which it sets off no longer match `audio` and
    // can't touch the state that is reset below.
    audio = null
    if (element) unloadAudio(element)
    isPlaying.value = hasEnded.value = isSeeking = false
    elapsed.value = realDuration.value = 0
  }

  function load(url: string): void {
    release()
    const element = new Audio(url)
    element.preload = 'auto'
    const on = (type: string, react: () => void) =>
      element.addEventListener(type, () => element === audio && react())
    const readDuration = () => {
      if (Number.isFinite(element.duration) && element.duration > 0) realDuration.value = element.duration
    }
    on('loadedmetadata', readDuration)
    on('durationchange', readDuration)
    on('play', () => {
      isPlaying.value = true
      hasEnded.value = false
      follow()
    })
    on('pause', () => {
      isPlaying.value = false
      if (!isSeeking) elapsed.value = element.currentTime
    })
    on('ended', () => {
      isPlaying.value = false
      hasEnded.value = true
      // The last `currentTime` may fall a little short of the length, so the clock is set to the
      // full value.
      if (isSeekable.value) elapsed.value = realDuration.value
    })
    audio = element
    loadedUrl = url
  }

  async function start(): Promise<void> {
    const element = audio
    stopWechatVoiceMessagePlayback()
    try {
      await element?.play()
    } catch {
      // Replacing the element while it starts can also reject `play`, and that is no failure to
      // tell the user about.
      if (element === audio) showCwGlobalToast(CANT_PLAY)
    }
  }

  async function requestUrl(messageId: string): Promise<string> {
    const { metadata } = await generateVoiceTts(messageId)
    return trimmedText(metadata?.voiceUrl)
  }

  async function open(): Promise<void> {
    const message = memo.value
    // A paused clip stays paused when something else in the memo changes; only a different address
    // loads anew. This also covers an address that reaches the metadata after `requestUrl` has
    // already returned the same one.
    const isPaused = audio?.paused && (!voiceUrl.value || voiceUrl.value === loadedUrl)
    if (isPlaying.value || isPaused || isOpening.value) return
    if (!message || !isVoiceMemoMessage(message) || message.isRevoked) return
    attempt += 1
    const own = attempt
    isOpening.value = true
    stopWechatVoiceMessagePlayback()
    try {
      const url = voiceUrl.value || (await requestUrl(message.id))
      if (own !== attempt) return
      if (!url) return showCwGlobalToast(CANT_PLAY)
      load(url)
      await start()
    } catch (error) {
      if (own === attempt) showCwGlobalToast(openingErrorText(error))
    } finally {
      // After `forget` a newer attempt may be under way, and an older one must not clear its flag.
      if (own === attempt) isOpening.value = false
    }
  }

  function forget(): void {
    attempt += 1
    isOpening.value = false
    release()
  }

  // The getter builds a new array each time, so this also fires when neither id nor address
  // differs, and `open` has to bear repeated calls. Only a new id forgets the old sound; on the
  // first run there is no `before`.
  watch(
    () => [memo.value?.id, voiceUrl.value] as const,
    ([id], before) => {
      if (before && id !== before[0]) forget()
      void open()
    },
    { immediate: true },
  )
  onScopeDispose(forget)

  return {
    /** Empty until the memo has been spoken. */
    voiceUrl,
    elapsed,
    duration,
    isPlaying,
    isOpening,
    isSeekable,
    progress: computed(() =>
      playbackProgressPercent(elapsed.value, duration.value, isSeekable.value, hasEnded.value),
    ),
    times: computed(() => playbackTimeLabels(duration.value, elapsed.value, hasEnded.value)),

    toggle(): void {
      if (isPlaying.value) return void audio?.pause()
      if (isOpening.value) return
      // Without an element, as after a failed opening, a tap goes through the whole opening again.
      if (!audio) return void open()
      if (hasEnded.value || audio.ended) {
        audio.currentTime = elapsed.value = 0
        hasEnded.value = false
      }
      void start()
    },
    /** The sound goes on from its old place until the finger lets go. */
    seekTo(percent: number): void {
      if (!isSeekable.value) return
      isSeeking = true
      hasEnded.value = false
      // 25 percent of an 8 s clip puts the clock at 2 s; the element itself is moved in `endSeek`.
      elapsed.value = (percent / 100) * realDuration.value
    },
    endSeek(): void {
      if (!isSeeking) return
      isSeeking = false
      if (audio) audio.currentTime = elapsed.value
    },
  }
}

function openingErrorText(error: unknown): string {
  if (isBatteryInsufficientError(error)) return '电池不足，无法生成语音'
  return voiceMessageErrorText(error, 'play') ?? CANT_PLAY
}
