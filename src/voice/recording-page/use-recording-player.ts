/*
 * Plays a recording in an audio element that the caller hands in, and keeps clock, slider and
 * failure reports in step with it. The returned handlers take the events of the element and of the
 * pointer. `play` and `pause` set `isPlaying` themselves, and `follow` copies the time on each
 * frame unless the slider is held. Much hangs on `hasDuration`: without a known length the slider
 * and the arrow keys do nothing, and only then is a file given up.
 */
import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'
import { flushVoiceCallTelemetryNow, reportVoiceCallStep } from '../data/call-telemetry'
import {
  formatPlaybackClock,
  playbackProgressPercent,
  playbackTimeLabels,
  seekRatioAt,
} from '../library/playback-clock'

/** A tap right after letting go of the slider still belongs to it. */
const AFTER_SCRUB_MS = 300
/** Decoding failed, or nothing here can. */
const BROKEN_FILE = [3, 4]

interface Recording {
  audio: Readonly<Ref<HTMLAudioElement | null>>
  source: Readonly<Ref<string>>
  voiceCallId: () => string
  giveUp(): void
}

export function useRecordingPlayer({ audio, source, voiceCallId, giveUp }: Recording) {
  const isPlaying = ref(false)
  const hasEnded = ref(false)
  const isScrubbing = ref(false)
  const elapsed = ref(0)
  /** 0 until the file has told it. */
  const duration = ref(0)
  // Keys join call, source and step, so an event that repeats for one file is reported once, while
  // a new source reports again.
  const told = new Set<string>()
  // Minus infinity makes the time since the last scrub infinite, so `justScrubbed` is false until
  // there has been one.
  let scrubbedAt = -Infinity
  let frame = 0

  const hasDuration = computed(() => duration.value > 0)
  const times = computed(() => {
    if (hasDuration.value) return playbackTimeLabels(duration.value, elapsed.value, hasEnded.value)
    return { elapsedLabel: formatPlaybackClock(elapsed.value), remainingLabel: '-0:00' }
  })

  function report(step: string, detail: object, severity: 'info' | 'warn' = 'warn'): void {
    reportVoiceCallStep(`recording.playback.${step}`, { voiceCallId: voiceCallId(), ...detail }, severity)
    flushVoiceCallTelemetryNow()
  }

  function reportOnce(step: string, detail: object, severity?: 'info' | 'warn'): void {
    const key = `${voiceCallId()} ${source.value} ${step}`
    if (told.has(key)) return
    told.add(key)
    report(step, detail, severity)
  }

  function follow(): void {
    cancelAnimationFrame(frame)
    if (!isPlaying.value) return
    if (!isScrubbing.value) elapsed.value = audio.value?.currentTime ?? 0
    frame = requestAnimationFrame(follow)
  }

  function rest(): void {
    isPlaying.value = false
    cancelAnimationFrame(frame)
  }

  function fail(reason: string): void {
    report('failed', { reason })
    rest()
    giveUp()
  }

  const isBroken = () => BROKEN_FILE.includes(audio.value?.error?.code ?? 0)

  async function play(element: HTMLAudioElement): Promise<void> {
    hasEnded.value = false
    try {
      await element.play()
      isPlaying.value = true
      follow()
    } catch (error) {
      rest()
      const isUnsupported = error instanceof DOMException && error.name === 'NotSupportedError'
      // A refusal for another reason, such as a browser that wants a tap first, leaves the file in
      // place for the next try.
      const isUnplayable = isUnsupported || element.duration === Infinity || isBroken()
      if (!hasDuration.value && isUnplayable) fail('play_rejected')
    }
  }

  function pause(): void {
    audio.value?.pause()
    rest()
    elapsed.value = audio.value?.currentTime ?? elapsed.value
  }

  function seek({ clientX, currentTarget }: PointerEvent): void {
    const { left, width } = (currentTarget as Element).getBoundingClientRect()
    seekTo(duration.value * seekRatioAt(clientX, left, width))
  }

  function seekTo(seconds: number): void {
    // In a recording of 60 s, 5 s on from 58 stops at 60, and 5 s back from 3 stops at 0.
    elapsed.value = Math.min(duration.value, Math.max(0, seconds))
    hasEnded.value = false
  }

  // The length has to go back to 0 with the rest: if the old one stayed, a new file that can't be
  // played would not be given up.
  watch(source, () => {
    rest()
    hasEnded.value = isScrubbing.value = false
    elapsed.value = duration.value = 0
  })
  onScopeDispose(() => {
    rest()
    audio.value?.pause()
  })

  return {
    isPlaying,
    hasDuration,
    times,
    progress: computed(() =>
      playbackProgressPercent(elapsed.value, duration.value, hasDuration.value, hasEnded.value),
    ),
    pause,
    toggle: () => {
      const element = audio.value
      if (element) void (element.paused ? play(element) : pause())
    },
    justScrubbed: () => performance.now() - scrubbedAt < AFTER_SCRUB_MS,

    /** For the audio element. */
    onMetadata(): void {
      const seconds = audio.value?.duration ?? 0
      if (seconds > 0 && Number.isFinite(seconds)) {
        duration.value = seconds
        reportOnce('ready', { duration: Math.round(seconds) }, 'info')
      } else if (!hasDuration.value) reportOnce('duration_missing', {})
    },
    onError(): void {
      // Ready state 0 means that no metadata has come. An error after the length is known doesn't
      // give the file up.
      if (!hasDuration.value && isBroken() && audio.value?.readyState === 0) fail('media_error')
    },
    onEnded(): void {
      rest()
      hasEnded.value = true
      if (hasDuration.value) elapsed.value = duration.value
    },

    /** For the slider. */
    scrubStart(event: PointerEvent): void {
      // Capturing the pointer keeps its moves coming here when the finger slides off the slider.
      if (!hasDuration.value) return
      ;(event.currentTarget as Element).setPointerCapture(event.pointerId)
      isScrubbing.value = true
      seek(event)
    },
    scrubMove(event: PointerEvent): void {
      if (isScrubbing.value) seek(event)
    },
    scrubEnd(event: PointerEvent): void {
      if (!isScrubbing.value) return
      seek(event)
      isScrubbing.value = false
      scrubbedAt = performance.now()
      // The element jumps only now; during the scrub the clock alone moved, and a playing sound
      // went on from its old place.
      if (audio.value) audio.value.currentTime = elapsed.value
    },
    /** With the arrow keys. */
    stepBy(seconds: number): void {
      if (!hasDuration.value) return
      seekTo(elapsed.value + seconds)
      if (audio.value) audio.value.currentTime = elapsed.value
    },
  }
}
