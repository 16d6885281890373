import { stepGaze } from '../cameras/gaze'
import { stepViewTransition } from '../cameras/switch-view'
import { stepNight } from '../night/night-look'
import { stepColors } from '../people/colors'
import { stepHeights } from '../people/heights'
import { isLifting, stepLifts } from '../people/lift'
import type { Stage } from '../stage'

const isMoving = (stage: Stage): boolean =>
  [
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

/** Moves on all that goes by itself. False when nothing did, so that the end of each way is still drawn. */
export function stepAnimations(stage: Stage, now: number): boolean {
  const wasMoving = isMoving(stage)
  stepLifts(stage, now)
  stepHeights(stage, now)
  stepColors(stage, now)
  stepViewTransition(stage, now)
  stepGaze(stage, now)
  stepNight(stage, now)
  stage.environment?.update?.(now)
  return wasMoving
}
