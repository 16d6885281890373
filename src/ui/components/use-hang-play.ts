/*
 * Steps a picture through drop, rest and retract, or through one short stage under reduced motion.
 * A new playId restarts the run from its first stage. stageEnded moves the run on when an
 * animation ends, while a timer ends the rest. onDone is called at most once per run, by the last
 * stage or by a fallback timer.
 */
import { computed, onBeforeUnmount, ref, watch } from 'vue'
import type { Ref } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'

export type HangPhase = 'drop' | 'rest' | 'retract' | 'reduced'

const DROP_MS = 1000
const RETRACT_MS = 800
const REDUCED_MS = 240
const VEIL_IN_MS = 400

function hangTime(asked: number | undefined): number {
  // Without a usable number the rest lasts 1000 ms. Others are held within 400 to 2500: 100
  // becomes 400 and Infinity 2500.
  return typeof asked === 'number' && !Number.isNaN(asked) ? Math.min(2500, Math.max(400, asked)) : 1000
}

/** The phases of a picture that drops from the top, hangs and is pulled back up. */
export function useHangPlay(
  props: { readonly playId?: string | number; readonly hangMs?: number },
  onDone: () => void,
): {
  phase: Readonly<Ref<HangPhase>>
  timings: Readonly<Ref<Record<string, number>>>
  stageEnded: () => void
} {
  const reduced = ref(prefersReducedMotion())
  const phase = ref<HangPhase>('drop')
  const rest = computed(() => hangTime(props.hangMs))
  let isDone = false
  let timers: ReturnType<typeof setTimeout>[] = []

  function clearTimers(): void {
    timers.forEach(clearTimeout)
    timers = []
  }

  function done(): void {
    if (isDone) return
    isDone = true
    clearTimers()
    onDone()
  }

  function play(): void {
    clearTimers()
    isDone = false
    phase.value = reduced.value ? 'reduced' : 'drop'
    // Should the browser never tell that an animation ended.
    const latest = reduced.value ? REDUCED_MS + 40 : DROP_MS + rest.value + RETRACT_MS + 120
    // With a rest of 1000 ms the fallback is due after 1000 + 1000 + 800 + 120 = 2920 ms; the
    // extra 120 leaves room for a late end event.
    timers.push(setTimeout(done, latest))
  }

  function stageEnded(): void {
    // The end of a rest is ignored, since its own timer starts the retract. If reduced motion is
    // switched on during a drop, the run finishes with that drop.
    if (reduced.value || phase.value !== 'drop') {
      if (phase.value !== 'rest') done()
      return
    }
    phase.value = 'rest'
    timers.push(setTimeout(() => (phase.value = 'retract'), rest.value))
  }

  const query = typeof matchMedia === 'function' ? matchMedia('(prefers-reduced-motion: reduce)') : null
  const follow = (): void => void (reduced.value = prefersReducedMotion())
  query?.addEventListener('change', follow)
  onBeforeUnmount(() => {
    query?.removeEventListener('change', follow)
    clearTimers()
  })
  watch(() => props.playId, play, { immediate: true })

  const timings = computed(() => ({
    drop: DROP_MS,
    rest: rest.value,
    retract: RETRACT_MS,
    reduced: REDUCED_MS,
    'veil-in': VEIL_IN_MS,
  }))
  return { phase, timings, stageEnded }
}
