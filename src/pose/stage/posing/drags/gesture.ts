/*
 * Runs a gesture from press to release. press finds what is under the finger, saves the rig and
 * stores a drag with the step function for its kind; move feeds that step and refreshes the stage;
 * endDrag clears the drag and either keeps the change or, after a tap, restores the saved rig. One
 * drag at a time lives in posing.drag, and move does nothing without it.
 */
import type { HandleKind } from '../../handles/handle-table'
import { handlesActive } from '../../handles/handles-active'
import { solvePose } from '../../../engine/solve/solve-pose'
import { animateLift, settleLifts } from '../../people/lift'
import { poseChanged } from '../../people/pose-changed'
import type { Stage } from '../../stage'
import { tellPage } from '../../tell-page'
import { figureOf } from '../figure-of'
import { guardFreeStep } from '../free/guard-free-step'
import { isFreeMode } from '../free/is-free-mode'
import { pickHandle, pickHead } from '../handles/pick'
import type { Posing } from '../posing'
import { personsOnBed } from '../presets/bed-support'
import { resettleOnBed } from '../presets/resettle-on-bed'
import { copyEdit, restoreEdit } from '../rig-edit'
import type { DragStep, Held, HeldDrag } from './drag'
import { dragChest, dragHip, dragPlace, dragTurn } from './drag-body'
import { dragElbow } from './drag-elbow'
import { dragFoot } from './drag-foot'
import { dragHand } from './drag-hand'
import { dragHead } from './drag-head'
import { dragKnee } from './drag-knee'
import { type Pointer, readPointer } from './pointer'

/**
 * The type demands an entry for every handle kind, so a new kind doesn't compile until it has a
 * drag. A null result means that this limb can't be dragged now.
 */
const DRAGS: Readonly<Record<HandleKind, (posing: Posing, held: Held, from: Pointer) => DragStep | null>> = {
  hand: dragHand,
  shoulder: dragElbow,
  foot: dragFoot,
  knee: dragKnee,
  hip: dragHip,
  chest: dragChest,
  head: dragHead,
  turn: dragTurn,
  move: dragPlace,
}

/**
 * Both limits must hold. A finger that ends 10 pixels across and 9 down has moved about 13.5 and
 * still taps if it was quick.
 */
const TAP = { pixels: 14, ms: 550 }
/** A fraction of the height. */
const MOVE_LIFT = 0.07

export function showCursor({ renderer, editMode }: Stage, isHolding = false): void {
  renderer.domElement.style.cursor = isHolding ? 'grabbing' : editMode ? 'crosshair' : 'grab'
}

/** Lifts somebody a little off the ground for the way, but not off a bed, nor where the user decides on heights. */
function liftForMove({ stage }: Posing, { kind, owner }: Held): number | null {
  const { rig } = stage.pose
  if (kind !== 'move' || isFreeMode(stage) || personsOnBed(rig).includes(owner)) return null
  const { liftY } = rig.manualBody[owner]
  // Somebody with a height of 1.7 rises by 0.119. The height from before is returned, so that
  // endDrag can bring them back to it.
  animateLift(stage, owner, liftY + MOVE_LIFT * figureOf(stage.pose, owner).userData.height)
  return liftY
}

/** True when the finger took hold of a handle or a head. */
export function press(posing: Posing, event: PointerEvent): boolean {
  const { stage } = posing
  if (!handlesActive(stage)) return false
  const pointer = readPointer(stage, event)
  const handle = pickHandle(stage, pointer)
  const held: Held | null = handle ?? pickHead(stage, pointer)
  if (!held) return false
  // A lift still under way is finished first, so the saved rig and the resting height aren't taken
  // from halfway up.
  settleLifts(stage)
  // Saved before the drag is made, because some change the rig as they begin: dragPlace pins free
  // arms and dragHead may take over the gaze.
  const before = copyEdit(stage.pose.rig)
  const step = DRAGS[held.kind](posing, held, pointer)
  // The press is then not taken, and no drag is stored.
  if (!step) return false
  stage.pose.rig.skipCrossArmClearance = true
  const { kind, owner, side, limb } = held
  const { clientX, clientY } = pointer
  posing.drag = {
    kind,
    owner,
    side,
    limb,
    handle: handle?.key ?? null,
    step,
    from: { clientX, clientY },
    at: { clientX, clientY },
    since: performance.now(),
    before,
    restLift: liftForMove(posing, held),
  }
  showCursor(stage, true)
  return true
}

export function move(posing: Posing, event: PointerEvent): void {
  const { stage, drag } = posing
  if (!drag) return
  const pointer = readPointer(stage, event)
  // Kept for isTap, which compares it with the start at the end.
  drag.at = { clientX: pointer.clientX, clientY: pointer.clientY }
  const step = () => {
    drag.step(pointer)
    // A head drag only edits angles and solves nothing, so nothing was built anew.
    if (drag.kind !== 'head') poseChanged(stage)
  }
  // In free mode the step runs inside the guard, which gets it as a function.
  if (isFreeMode(stage)) guardFreeStep(stage, step)
  else step()
  stage.shadowsDirty = true
}

function isTap({ from, at, since }: HeldDrag): boolean {
  // The straight distance between start and end: a finger that wandered off and came back in time
  // still counts as a tap.
  const moved = Math.hypot(at.clientX - from.clientX, at.clientY - from.clientY)
  return moved < TAP.pixels && performance.now() - since < TAP.ms
}

/** Lets go of what is held. Gives back what was only tapped: then nothing has changed. */
export function endDrag(posing: Posing): HeldDrag | null {
  const { stage, drag } = posing
  // Cleared before anything else, so the drag is over for whatever runs below.
  posing.drag = null
  showCursor(stage)
  if (!drag) return null
  const { rig } = stage.pose
  const { owner, restLift, before } = drag
  const wasTapped = isTap(drag)
  // Read before the rig may be restored and written back below, so the way down starts at the
  // height now on screen instead of jumping.
  const { liftY } = rig.manualBody[owner]
  // This has to come before animateLift, which turns the flag on again for the way down.
  rig.skipCrossArmClearance = false
  if (wasTapped) restoreEdit(rig, before)
  else stage.userEdited = true
  // Compared with null because 0 is a valid resting height.
  if (restLift !== null) {
    rig.manualBody[owner].liftY = liftY
    animateLift(stage, owner, restLift)
  }
  // Needed after a tap too: restoring the rig alone doesn't move the figures.
  solvePose(stage.pose)
  resettleOnBed(stage)
  poseChanged(stage)
  return wasTapped ? drag : null
}

export function release(posing: Posing, _: PointerEvent, isCancelled: boolean): void {
  const tapped = endDrag(posing)
  // The drag has ended by now, cancelled or not. Only a tap on a hand goes on to the page, with
  // the place where the finger came down.
  if (isCancelled || tapped?.kind !== 'hand' || !tapped.side) return
  tellPage(posing.stage, 'hand-prop-tap', { owner: tapped.owner, side: tapped.side, ...tapped.from })
}
