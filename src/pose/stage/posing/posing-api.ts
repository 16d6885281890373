/*
 * Binds the posing operations to one Posing and offers them as a flat set of calls. Operations
 * that change what is seen are wrapped so that a picture is requested once they have run, while
 * queries and measurements go straight through. The stage is shared by all the calls, and its pose
 * is looked up when a call is made, not when the API is built.
 */
import { getFreePose } from '../../engine/actions/free-pose'
import { emptyHands } from '../../engine/layout/pose-rig'
import { USER_HAND_PROP_IDS } from '../../engine/props/hand-prop-options'
import type { PosingApi } from '../pose-stage-api'
import { nudgeFreeLift, resetFreeMode, setFreeStance, startFreeMode } from './free/free-mode'
import { isFreeMode } from './free/is-free-mode'
import { measureFreeContact } from './free/measure-free-contact'
import { setEditFilter, setEditMode } from './handles/edit-mode'
import { editorAnchors } from './handles/editor-anchors'
import type { Posing } from './posing'
import { measureBikeKissContact } from './presets/bike-kiss/measure-bike-kiss'
import { resetEditor, setPosePreset } from './presets/set-pose-preset'
import { occupiedHands } from './props/occupied-hands'
import { measureHandPropContact, measureUmbrellaClearance } from './props/prop-reports'
import { clearUserHandProps, setHandProp } from './props/user-hand-props'

/** Posing as the composer sees it. */
export function posingApi(posing: Posing): PosingApi {
  const { stage } = posing
  /** Whatever changes what is seen asks for a picture of it. */
  const shown =
    <Args extends unknown[], Result>(operation: (posing: Posing, ...args: Args) => Result) =>
    (...args: Args): Result => {
      // Runs first, so the picture is requested for the new state. The result isn't looked at: a
      // refused step asks for a picture too, which matters because it may have changed the pose
      // and put it back. An operation that throws requests none.
      const result = operation(posing, ...args)
      stage.requestRender()
      return result
    }

  return {
    setPosePreset: shown(setPosePreset),
    resetEditor: shown(resetEditor),
    setEditMode: shown(setEditMode),
    setEditFilter: shown(setEditFilter),
    // Computed anew on each call, as the anchors depend on the camera and the canvas position.
    getEditorAnchors: () => editorAnchors(stage),

    isFreeMode: () => isFreeMode(stage),
    getFreePose,
    startFreeMode: shown(startFreeMode),
    setFreeStance: shown(setFreeStance),
    nudgeFreeLift: shown(nudgeFreeLift),
    resetFreeMode: shown(resetFreeMode),

    setHandProp: shown(setHandProp),
    getOccupiedHands: () => occupiedHands(stage.pose),
    // A thing that can't be held clear of the bodies is held all the same, so no hand refuses one.
    getBlockedHandProps: emptyHands,
    probeHandPropAvailability(owner, side) {
      // Availability is decided per hand and not per thing: an occupied hand gives false for each
      // listed id, a free one true.
      const isFree = !occupiedHands(stage.pose)[owner][side]
      return { none: true, ...Object.fromEntries(USER_HAND_PROP_IDS.map((id) => [id, isFree])) }
    },
    clearUserHandProps: () => clearUserHandProps(posing),

    measureHandPropContact: (owner, side) => measureHandPropContact(stage.pose, owner, side),
    measureUmbrellaClearance: (owner, side) => measureUmbrellaClearance(stage.pose, owner, side),
    // Not purely a read: it brings the couple's world matrices up to date before it measures.
    measureFreeContact: () => measureFreeContact(stage.pose),
    measureBikeKissContact: () => measureBikeKissContact(stage.pose),
  }
}
