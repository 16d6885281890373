import { stepGaze } from '../cameras/gaze'
import { stepViewTransition } from '../cameras/switch-view'
import { stepNight } from '../night/night-look'
import { stepColors } from '../people/colors'
import { stepHeights } from '../people/heights'
import { isLifting, stepLifts } from '../people/lift'
import type { Stage } from '../stage'

/** Moves on all that goes by itself. True while anything still does. */
export function stepAnimations(stage: Stage, now: number): boolean {
  stepLifts(stage, now)
  stepHeights(stage, now)
  stepColors(stage, now)
  stepViewTransition(stage, now)
  stepGaze(stage, now)
  stepNight(stage, now)
  stage.environment?.update?.(now)
  return [
    stage.heightAnimation,
    stage.colorAnimation,
    stage.viewTransition,
    stage.gazeAnimation,
    stage.nightLook.blend,
    isLifting(stage),
    stage.labels.A.isMoving,
    stage.labels.B.isMoving,
    stage.dragPointer !== null,
    stage.environment?.update,
  ].some(Boolean)
}
