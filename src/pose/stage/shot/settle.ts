import { gazeTarget, setGazeWeight, turnHeads } from '../cameras/gaze'
import { endViewTransition } from '../cameras/switch-view'
import { showLabels } from '../labels/labels'
import { settleNight } from '../night/night-look'
import { settleColors } from '../people/colors'
import { settleHeights } from '../people/heights'
import { settleLifts } from '../people/lift'
import type { Stage } from '../stage'

/** Ends at once all that is on its way, so that a picture shows no half of anything. */
export function settle(stage: Stage): void {
  settleLifts(stage)
  settleHeights(stage)
  settleColors(stage)
  if (stage.viewTransition) endViewTransition(stage)
  settleNight(stage)
  setGazeWeight(stage, gazeTarget(stage), { animate: false })
  turnHeads(stage)
  stage.labels.A.setValue(stage.settings.heightA, false)
  stage.labels.B.setValue(stage.settings.heightB, false)
  showLabels(stage, { animate: false })
  stage.shadowsDirty = true
}
