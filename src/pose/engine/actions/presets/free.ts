/*
 * Turns the stored free pose into an action by composing a stance for A and B separately and
 * merging the two results into shared records.
 */
import { getFreePose } from '../free-pose'
import { composeFreeStance } from '../free-stance'
import { perPerson } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

/** As the user has placed the two; composed anew each time it is applied. */
export const sceneFree = defineScenePreset({
  id: 'scene-free',
  label: '自由模式',
  category: 'free',
  camera: { direction: [0.18, 0.32, 1], distanceScale: 1.3, targetLift: 0.3 },
  compose({ hA, hB }) {
    // Read inside `compose`, so that a later call sees the pose as it is then.
    const pose = getFreePose()
    const a = composeFreeStance('A', hA, pose.A)
    const b = composeFreeStance('B', hB, pose.B)
    // A missing body or head becomes an empty record, but missing legs leave out that person's key
    // altogether.
    return {
      placement: perPerson(a.placement, b.placement),
      body: perPerson(a.body ?? {}, b.body ?? {}),
      head: perPerson(a.head ?? {}, b.head ?? {}),
      legTargets: { ...(a.legs && { A: a.legs }), ...(b.legs && { B: b.legs }) },
      armTargets: [...a.arms, ...b.arms],
      lookAt: perPerson(null, null),
    }
  },
})
