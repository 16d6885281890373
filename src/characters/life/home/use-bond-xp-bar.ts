/*
 * Drives the experience bar: it shows the remembered progress first and then moves it to the
 * present one in timed steps. A new character starts such a movement, while new figures for the
 * same character are shown at once. Movements and settling share one run number, so whatever
 * starts later stops what is still waiting. Settling is also what stores the progress as seen.
 */
import { nextTick, onBeforeUnmount, readonly, ref, shallowRef, watch } from 'vue'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'
import {
  bondXpTarget,
  bondXpTransition,
  readBondXp,
  storeBondXp,
  type BondXpFigures,
  type BondXpProgress,
} from './bond-xp'

const FILL_MS = 300
const TO_FULL_MS = 220
const FROM_EMPTY_MS = 280

/** The bar starts from what the user saw last time, and moves to what is true now. */
export function useBondXpBar(getCharacterId: () => string, getFigures: () => BondXpFigures) {
  // Replaced while the composable is being set up, since play runs up to its first wait at once;
  // it stays only as long as there is no character.
  const shown = shallowRef<BondXpProgress>({ level: 0, gained: 0, span: 1 })
  const isFilling = ref(false)
  const duration = ref(FILL_MS)
  let shownFor = ''
  let run = 0

  const target = () => bondXpTarget(getFigures())

  function settle(): void {
    // A new number makes any movement still waiting give up when it wakes.
    run += 1
    isFilling.value = false
    shown.value = target()
    if (shownFor) storeBondXp(shownFor, shown.value)
  }

  async function play(): Promise<void> {
    const mine = ++run
    const characterId = getCharacterId().trim()
    if (!characterId) return
    // Set before the first wait, so figures that change during the movement settle the bar and
    // don't start it again.
    shownFor = characterId
    const goal = target()
    const before = readBondXp(characterId)
    const transition = prefersReducedMotion() ? 'snap' : bondXpTransition(before, goal)
    if (!before || transition === 'snap') return settle()

    /** False once something else is to be shown. */
    const moveTo = async (progress: BondXpProgress, ms: number): Promise<boolean> => {
      duration.value = ms
      // A step of 0 ms is a jump, so it isn't marked as filling.
      isFilling.value = ms > 0
      await painted()
      if (mine !== run) return false
      shown.value = progress
      await (ms ? new Promise((resolve) => setTimeout(resolve, ms)) : painted())
      return mine === run
    }
    shown.value = before
    if (transition === 'level-up') {
      // From 50 of 100 in level 3 to 20 in level 4 the bar fills to 100, jumps to 0 in the new
      // level and then fills to 20.
      if (!(await moveTo({ ...before, gained: before.span ?? before.gained }, TO_FULL_MS))) return
      if (!(await moveTo({ ...goal, gained: 0 }, 0))) return
    }
    // Progress is stored once the movement has ended, and not if another run has taken over by
    // then.
    if (await moveTo(goal, transition === 'fill' ? FILL_MS : FROM_EMPTY_MS)) settle()
  }

  watch(
    () => [getCharacterId(), ...Object.values(getFigures())],
    () => (shownFor === getCharacterId().trim() ? settle() : void play()),
  )
  void play()
  // Leaving halfway stores the goal as seen and stops the steps that still wait.
  onBeforeUnmount(settle)
  return { shown, isFilling: readonly(isFilling), duration: readonly(duration) }
}

/** The next frame is still being made when it calls; only the one after it moves from what was seen. */
async function painted(): Promise<void> {
  await nextTick()
  for (let frame = 0; frame < 2; frame++) await new Promise((resolve) => requestAnimationFrame(resolve))
}
