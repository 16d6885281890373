/*
 * Drives one audio element and offers its play state, position and progress, with times in
 * milliseconds. toggle starts playback and a frame loop that copies the element's time; pausing,
 * ending and a refused start all go through rest, which stops the loop. The module keeps the pause
 * function of the recording that plays, so that starting another can stop it first.
 */
import { computed, onScopeDispose, ref, watch, type Ref } from 'vue'

export const SEEK_STEPS = 1000

/** The one that plays. Starting another ends it. */
let pausePlaying: (() => void) | null = null

/** Whichever plays. */
export const pauseNotebookAudio = (): void => pausePlaying?.()

/** Plays one recording of a notebook. */
export function useNotebookAudio(
  player: Readonly<Ref<HTMLAudioElement | null>>,
  props: { src: string; durationMs?: number; active: boolean },
) {
  const isPlaying = ref(false)
  const position = ref(0)
  const measured = ref(0)
  let frame = 0
  const length = computed(() =>
    props.durationMs && props.durationMs > 0 ? props.durationMs : measured.value,
  )

  function sample(): void {
    position.value = (player.value?.currentTime ?? 0) * 1000
    frame = requestAnimationFrame(sample)
  }

  function rest(): void {
    cancelAnimationFrame(frame)
    isPlaying.value = false
    // A late rejection from a play that was cut short may come after another recording has
    // started, so only the holder clears the slot.
    if (pausePlaying === pause) pausePlaying = null
  }

  function pause(): void {
    player.value?.pause()
    rest()
  }

  async function toggle(): Promise<void> {
    if (isPlaying.value) return pause()
    pausePlaying?.()
    pausePlaying = pause
    isPlaying.value = true
    frame = requestAnimationFrame(sample)
    try {
      await player.value?.play()
    } catch {
      rest() // refused by the platform, or paused before it began
    }
  }

  function seek(step: number): void {
    const element = player.value
    // The element's duration is NaN until its metadata is there, and then the known length serves.
    // In a 20 second recording, step 500 goes to second 10.
    const seconds = Number.isFinite(element?.duration) ? Number(element?.duration) : length.value / 1000
    if (!element || seconds <= 0) return
    element.currentTime = (step / SEEK_STEPS) * seconds
    position.value = element.currentTime * 1000
  }

  watch(
    () => props.active,
    (isActive) => !isActive && pause(),
  )
  watch(
    () => props.src,
    () => {
      pause()
      position.value = measured.value = 0
    },
  )
  onScopeDispose(pause)

  return {
    isPlaying,
    position,
    length,
    progress: computed(() => (length.value ? Math.min(1, Math.max(0, position.value / length.value)) : 0)),
    toggle,
    seek,
    measure(): void {
      const seconds = player.value?.duration
      if (Number.isFinite(seconds)) measured.value = Number(seconds) * 1000
    },
    end(): void {
      rest()
      position.value = 0
    },
  }
}
