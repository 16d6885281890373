import { type Both, limbKey, PERSON_IDS, type PersonId, SIDES } from '../../engine/figures/person'
import type { PoseRig } from '../../engine/layout/pose-rig'

/** All that can be changed by hand. */
export type RigEdit = Pick<
  PoseRig,
  | 'offsets'
  | 'manualBody'
  | 'headEdits'
  | 'handProps'
  | 'legTargets'
  | 'armTargets'
  | 'armElbowTargets'
  | 'armAnchorTargets'
  | 'manualOverlap'
  | 'skipCrossArmClearance'
>

const copyBoth = <Value extends object>({ A, B }: Both<Value>): Both<Value> => ({ A: { ...A }, B: { ...B } })

/** Points and turns in the tables are replaced, never changed, so the tables are all there is to copy. */
export const copyEdit = (rig: RigEdit): RigEdit => ({
  offsets: copyBoth(rig.offsets),
  manualBody: copyBoth(rig.manualBody),
  headEdits: copyBoth(rig.headEdits),
  handProps: copyBoth(rig.handProps),
  legTargets: { ...rig.legTargets },
  armTargets: { ...rig.armTargets },
  armElbowTargets: { ...rig.armElbowTargets },
  armAnchorTargets: rig.armAnchorTargets,
  manualOverlap: rig.manualOverlap,
  skipCrossArmClearance: rig.skipCrossArmClearance,
})

export const restoreEdit = (rig: PoseRig, edit: RigEdit): void => void Object.assign(rig, copyEdit(edit))

/** Puts one person back, and leaves the other as they are now. */
export function restorePerson(rig: PoseRig, edit: RigEdit, person: PersonId): void {
  const then = copyEdit(edit)
  for (const table of ['offsets', 'manualBody', 'headEdits', 'handProps'] as const)
    Object.assign(rig[table], { [person]: then[table][person] })
  for (const table of ['legTargets', 'armTargets', 'armElbowTargets'] as const) {
    for (const side of SIDES) {
      const key = limbKey(person, side)
      Object.assign(rig[table], { [key]: then[table][key] })
    }
  }
  rig.armAnchorTargets = PERSON_IDS.flatMap((owner) =>
    (owner === person ? then : rig).armAnchorTargets.filter((target) => target.owner === owner),
  )
}
