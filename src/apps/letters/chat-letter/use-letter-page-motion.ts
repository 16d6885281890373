/*
 * Moves the envelope between sealed and opened by way of opening and closing. A tap leads through
 * start to move, which sets a timer for the end of the motion; the page may report the end earlier
 * through endMotion, and both arrive in settle. Settling on opened records the opening, and a
 * failed recording sends the envelope back. isBusy turns taps away during all of this.
 */
import { computed, onBeforeUnmount, ref } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import {
  LETTER_CLOSE_TOTAL_MS,
  LETTER_OPEN_TOTAL_MS,
  letterLeavePlan,
  letterPhaseAfterAnimation,
  letterTapAction,
  type LetterPhase,
} from '@/ui/letters/letter-phases'
import { LETTER_OPEN_FAILED_TEXT } from '@/ui/letters/letter-texts'
import { playLetterCloseSounds, playLetterOpenSounds, stopLetterSounds } from '../kit/letter-sounds'

/** So long the button is seen pressed before the envelope moves. */
const PRESS_MS = 110

/** `recordOpening` is awaited once the letter lies open; when it fails, the envelope closes again. */
export function useLetterPageMotion(recordOpening: () => Promise<void> | null) {
  const phase = ref<LetterPhase>('sealed')
  const feedback = ref('')
  const isPressed = ref(false)
  const isRecording = ref(false)
  const isInTransition = ref(false)
  const isBusy = computed(
    () => phase.value === 'opening' || phase.value === 'closing' || isRecording.value || isInTransition.value,
  )
  let phaseTimer: ReturnType<typeof setTimeout> | undefined
  let pressTimer: ReturnType<typeof setTimeout> | undefined
  let isMounted = true

  // Clears the timer first, so that a motion ended by the page isn't settled a second time.
  function settle(target: 'opened' | 'sealed'): void {
    clearTimeout(phaseTimer)
    phase.value = target
    isInTransition.value = isPressed.value = false
    if (target === 'opened') void record()
  }

  function move(during: 'opening' | 'closing'): void {
    clearTimeout(phaseTimer)
    const [target, ms] =
      during === 'opening'
        ? (['opened', LETTER_OPEN_TOTAL_MS] as const)
        : (['sealed', LETTER_CLOSE_TOTAL_MS] as const)
    // With reduced motion the phase in between is skipped and the target is reached within this
    // call.
    if (prefersReducedMotion()) return settle(target)
    phase.value = during
    phaseTimer = setTimeout(() => {
      if (phase.value === during) settle(target)
    }, ms)
  }

  async function record(): Promise<void> {
    // A null from recordOpening means that there is nothing to wait for, and the letter stays
    // open.
    const recording = isRecording.value ? null : recordOpening()
    if (!recording) return
    isRecording.value = true
    try {
      await recording
    } catch {
      const plan = letterLeavePlan({ pageActive: isMounted, reducedMotion: prefersReducedMotion() })
      if (!plan) return
      feedback.value = LETTER_OPEN_FAILED_TEXT
      // Calls move directly, because start refuses while isRecording is set, and it is set until
      // the finally block.
      move('closing')
    } finally {
      isRecording.value = false
    }
  }

  function start(action: 'open' | 'close'): void {
    // For the button, 110 ms have passed since the tap, so the phase is checked again. An action
    // that no longer fits just gives up the lock.
    if (isRecording.value || letterTapAction(phase.value) !== action) {
      isInTransition.value = false
      return
    }
    if (action === 'open') {
      feedback.value = ''
      playLetterOpenSounds(prefersReducedMotion())
      move('opening')
    } else {
      playLetterCloseSounds(prefersReducedMotion())
      move('closing')
    }
  }

  function tapEnvelope(): void {
    const action = letterTapAction(phase.value)
    if (isBusy.value || action === 'ignore') return
    isInTransition.value = true
    start(action)
  }

  function tapButton(): void {
    const action = letterTapAction(phase.value)
    if (isBusy.value || action === 'ignore') return
    // The lock is taken at once, so further taps during the press delay are ignored.
    isInTransition.value = isPressed.value = true
    clearTimeout(pressTimer)
    pressTimer = setTimeout(() => {
      isPressed.value = false
      start(action)
    }, PRESS_MS)
  }

  function endMotion(result: 'opened' | 'sealed'): void {
    if (letterPhaseAfterAnimation(phase.value, result)) settle(result)
  }

  onBeforeUnmount(() => {
    // A recording that fails after this tells letterLeavePlan that the page isn't active.
    isMounted = false
    clearTimeout(phaseTimer)
    clearTimeout(pressTimer)
    stopLetterSounds()
  })

  return {
    phase,
    feedback,
    isBusy,
    isPressed,
    tapEnvelope,
    tapButton,
    endMotion,
    press: () => void (isPressed.value = !isBusy.value),
    // Letting go after a tap keeps the pressed look until the delay has run; without a tap it ends
    // at once.
    release: () => void (isPressed.value &&= isInTransition.value),
  }
}
