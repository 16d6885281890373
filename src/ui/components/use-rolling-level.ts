/*
 * Turns a level into the number to display. A rise walks through the steps from bondLevelSteps,
 * while a first level, a fall or reduced motion shows the target at once. Anything but a whole
 * number from 1 upwards gives null. A change of level cancels the running count first, so the next
 * one starts from the number then in view.
 */
import { onScopeDispose, readonly, ref, watch } from 'vue'
import { bondLevelSteps } from '@/characters/life/data/bond-badge'
import { useBondLevelPlate } from '@/characters/life/data/bond-levels'
import { prefersReducedMotion } from '@/platform/display/reduced-motion'

const STEP_MS = 220

/** The number to show for a level: a small rise counts up, everything else appears at once. */
export function useRollingLevel(level: () => number | null | undefined) {
  const plate = useBondLevelPlate()
  const shown = ref<number | null>(null)
  let timer: ReturnType<typeof setTimeout> | undefined

  // Shows the first step and schedules the others: the last of three appears after 2 * 220 = 440
  // ms. An empty list leaves the number unchanged.
  function showInTurn([next, ...rest]: readonly number[]): void {
    if (next === undefined) return
    shown.value = next
    if (rest.length) timer = setTimeout(() => showInTurn(rest), STEP_MS)
  }

  watch(
    level,
    (target) => {
      clearTimeout(timer)
      if (!isLevel(target)) {
        shown.value = null
      } else if (shown.value === null || target <= shown.value || prefersReducedMotion()) {
        shown.value = target
      } else {
        showInTurn(bondLevelSteps(shown.value, target, plate.value))
      }
    },
    { immediate: true },
  )
  onScopeDispose(() => clearTimeout(timer))
  return readonly(shown)
}

function isLevel(value: unknown): value is number {
  return Number.isInteger(value) && (value as number) >= 1
}
