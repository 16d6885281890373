/*
 * Fits those who rest on the bed to it again and lets each glide from the old height to the new
 * one.
 */
import { solvePose } from '../../../engine/solve/solve-pose'
import { animateLift } from '../../people/lift'
import type { Stage } from '../../stage'
import { fitBedSupport, personsOnBed } from './bed-support'

/** Lets whoever rests on the bed sink back onto it after they were moved. */
export function resettleOnBed(stage: Stage): void {
  const { pose, environment } = stage
  const { rig } = pose
  const persons = personsOnBed(rig)
  if (persons.length === 0) return
  // Read first, because the fit below writes new lifts into the rig.
  const before = persons.map((person) => rig.manualBody[person].liftY)
  rig.sceneCollision = fitBedSupport(pose, environment?.colliders ?? [])
  persons.forEach((person, index) => {
    const body = rig.manualBody[person]
    const liftY = body.liftY
    if (Math.abs(liftY - before[index]) <= 0.0001) return
    // The old height goes back in, so that the animation starts there and not at its end.
    body.liftY = before[index]
    animateLift(stage, person, liftY, { duration: 180 })
  })
  solvePose(pose)
}
