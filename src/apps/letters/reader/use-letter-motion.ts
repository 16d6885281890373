/*
 * Moves the envelope between sealed, opening, opened and closing, with the sounds that go with it.
 * `start` plays a movement and leaves a timer to call `settle`, which fixes the resting phase;
 * with reduced motion it settles at once. One timer is shared, so a new movement or a direct
 * `settle` cancels the end of the former one.
 */
import { onScopeDispose, ref } from 'vue'
import { playSoundEffect } from '@/core/sounds/sound-effects'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import {
  LETTER_CLOSE_TOTAL_MS,
  LETTER_EXTRACT_OPEN_DELAY_MS,
  LETTER_OPEN_TOTAL_MS,
  type LetterPhase,
} from '@/ui/letters/letter-phases'
import { stopLetterSounds } from '../kit/letter-sounds'

/** The envelope's four phases. `isUnsealed` says whether the letter in it has been opened before. */
export function useLetterMotion(initial: LetterPhase, isUnsealed: () => boolean) {
  const phase = ref<LetterPhase>(initial)
  /** Drawn already open: the wax and the flap have nothing left to do. */
  const isReadCover = ref(false)
  const isOpenRequested = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(timer))

  function settle(target: 'opened' | 'sealed'): void {
    clearTimeout(timer)
    phase.value = target
    // Back at rest, the cover is drawn by what the letter is now, so one opened in the meantime
    // shows no unbroken seal.
    if (target === 'sealed') isReadCover.value = isUnsealed()
  }

  function start(kind: 'opening' | 'closing'): void {
    stopLetterSounds()
    const target = kind === 'opening' ? 'opened' : 'sealed'
    const breaksSeal = kind === 'opening' && !isReadCover.value
    if (prefersReducedMotion()) {
      playSoundEffect(breaksSeal ? 'letter-open' : 'letter-extract')
      settle(target)
      return
    }
    if (breaksSeal) playSoundEffect('letter-open')
    phase.value = kind
    // With no seal to break, the delay before the letter is drawn out falls away and the phase
    // ends that much sooner.
    const opening = LETTER_OPEN_TOTAL_MS - (breaksSeal ? 0 : LETTER_EXTRACT_OPEN_DELAY_MS)
    clearTimeout(timer)
    timer = setTimeout(() => settle(target), kind === 'opening' ? opening : LETTER_CLOSE_TOTAL_MS)
  }

  return { phase, isReadCover, isOpenRequested, settle, start }
}
