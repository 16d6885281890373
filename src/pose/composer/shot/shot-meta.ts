/*
 * Gathers what goes along with a shot: view, colours, heights, the pose's label and a note on the
 * hands. It reads the app's state at the moment of the call, so it has to run before anything
 * changes the pose.
 */
import { findAction } from '@/pose/engine/actions/pose-actions'
import { PERSON_IDS, SIDES } from '@/pose/engine/figures/person'
import { HEIGHT_RANGE_CM } from '@/pose/engine/figures/proportions'
import { HAND_PROP_LABELS } from '@/pose/engine/props/hand-prop-options'
import type { HandsOf } from '@/pose/stage/pose-stage-api'
import type { Composer } from '../composer'
import { sideText } from '../hands/hand-texts'
import type { ShotMeta } from '../mount-types'

type Held = HandsOf<string | null>

/**
 * The wider type allows a lookup with any string; a prop without a label is then noted by its id.
 */
const labels: Readonly<Record<string, string | undefined>> = HAND_PROP_LABELS

/**
 * Rounds first and then limits to the range, so the result is a whole number within it whenever
 * the limits are whole. NaN and infinite values give null.
 */
export const roundHeight = (height: number): number | null =>
  Number.isFinite(height)
    ? Math.min(HEIGHT_RANGE_CM.max, Math.max(HEIGHT_RANGE_CM.min, Math.round(height)))
    : null

/** What they hold, as the server reads it. */
export const handNoteOf = (occupied: Held, own: Held): string =>
  PERSON_IDS.flatMap((person) =>
    SIDES.flatMap((side) => {
      // Only null or undefined falls back to the person's own prop. An occupied hand that says
      // `none` hides that prop and adds nothing to the note.
      const prop = occupied[person][side] ?? own[person][side]
      const label = prop && prop !== 'none' ? (labels[prop] ?? prop) : '无'
      return label === '无' ? [] : `${person === 'A' ? '面具' : '对方'}${sideText(side)}${label}`
    }),
  ).join(' ')

export function readShotMeta({ app, state }: Composer): ShotMeta {
  const shown = app.getState()
  const preset = shown.posePresetId ? findAction(shown.posePresetId) : null
  // A preset id takes precedence even when no action is found for it; `actionId` counts only
  // without one.
  const action = shown.posePresetId ? preset : shown.actionId ? findAction(shown.actionId) : null
  return {
    view: state.view,
    eyeView: shown.eyeView ?? preset?.eyeView ?? '',
    colorA: state.colorA,
    colorB: state.colorB,
    heightA: roundHeight(shown.heightA),
    heightB: roundHeight(shown.heightB),
    poseLabel: app.isFreeMode() ? '自由' : (action?.label ?? ''),
    handNote: handNoteOf(shown.occupiedHands, shown.userHandProps),
    night: shown.dezazNight,
  }
}
