/*
 * Joins one Posing state to a stage and hands out two sets of functions over it. The callbacks for
 * the stage and the API for the page close over the same object, so the drag that press begins is
 * the one that move, release and report find.
 */
import { emptyHands } from '../../engine/layout/pose-rig'
import type { PosingApi } from '../pose-stage-api'
import type { Stage } from '../stage'
import type { StagePosing } from '../stage-posing'
import { move, press, release } from './drags/gesture'
import { placeHandles } from './handles/place-handles'
import type { Posing } from './posing'
import { posingApi } from './posing-api'
import { reapplyAction } from './presets/set-pose-preset'
import { nudgeUserProp } from './props/nudge-user-prop'
import { occupiedHands } from './props/occupied-hands'

/** Lets the couple on a stage be posed: what the stage needs for it, and what its users can ask for. */
export function createPosing(stage: Stage): { readonly posing: StagePosing; readonly api: PosingApi } {
  const state: Posing = { stage, userHandProps: emptyHands(), parasolRaises: {}, drag: null }
  stage.root.dataset.edit = 'off'
  // The state is bound in here, so whoever calls this through the rig passes only the prop and its
  // placement.
  stage.pose.rig.nudgeHandProp = (prop, placement) => nudgeUserProp(state, prop, placement)
  const posing: StagePosing = {
    reapplyAction: () => reapplyAction(state),
    placeHandles: (camera) => placeHandles(state, camera),
    press: (event) => press(state, event),
    move: (event) => move(state, event),
    release: (event, isCancelled) => release(state, event, isCancelled),
    // Put together at each call from the state of that moment. A head held without a handle has no
    // key, so activeHandle is null while activeDragType still names the drag.
    report: () => ({
      userHandProps: state.userHandProps,
      occupiedHands: occupiedHands(stage.pose),
      blockedHandProps: emptyHands(),
      userPropClips: [],
      activeHandle: state.drag?.handle ? { kind: state.drag.kind, key: state.drag.handle } : null,
      activeDragType: state.drag?.kind ?? null,
    }),
  }
  return { posing, api: posingApi(state) }
}
