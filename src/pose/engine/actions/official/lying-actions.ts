/*
 * Defines the two official bed poses, one on the back and one face to face on the side. Each has
 * its placement built by a function of the two heights: called without heights it gives the static
 * placement, and compose calls it again with the real ones. The height enters through feetGiveWay
 * alone, which moves a person along z. The first pose also carries a recipe with hand-settled
 * values, shifted by the same amount.
 */
import { defineAction } from '../define-action'
import type { PoseRecipe } from '../action-types'
import { armToPoint, perPerson } from '../pose-records'
import { feetGiveWay } from '../postures'

const IN_BED = [
  { person: 'A', kind: 'scene', anchor: 'bed.center' },
  { person: 'B', kind: 'scene', anchor: 'bed.center' },
] as const

/**
 * A quarter turn backwards: the head points to negative z and the feet to positive z.
 */
const ON_BACK = -Math.PI / 2
const NO_HANDS = perPerson({ left: null, right: null }, { left: null, right: null })
const NO_LIMBS = { aLeft: null, aRight: null, bLeft: null, bRight: null }

/**
 * A missing height shifts nothing, since feetGiveWay then falls back to the height the pose was
 * made for. Somebody 0.2 m taller gets a z larger by 0.2 * headCenter, which cancels the longer
 * body and leaves the head in place.
 */
const onBackAt = (hA?: number, hB?: number) =>
  perPerson(
    { x: -0.18, y: 0.64, z: 0.7 + feetGiveWay('A', hA), yaw: 0, pitch: ON_BACK },
    { x: 0.18, y: 0.64, z: 0.7 + feetGiveWay('B', hB), yaw: 0, pitch: ON_BACK },
  )

/** The two as they were settled on the mattress by hand. */
function settled(hA?: number, hB?: number): PoseRecipe {
  const body = { hipY: 0.52, torsoPitch: 0.12, torsoRoll: 0, rotationY: 0, rootPitch: ON_BACK, rootRoll: 0 }
  return {
    manualBody: perPerson({ ...body, liftY: 0.5762063103041821 }, { ...body, liftY: 0.5770298321255083 }),
    headEdits: perPerson(
      { yaw: 1.2902890624999999, pitch: -0.12185546875 },
      { yaw: -1.3682421875000002, pitch: 0.22 },
    ),
    offsets: perPerson(
      { x: -0.04491697037050847, z: 0.7277307884126988 + feetGiveWay('A', hA) },
      { x: 0.04491697037050847, z: 0.7177307884126988 + feetGiveWay('B', hB) },
    ),
    handProps: NO_HANDS,
    legTargets: NO_LIMBS,
    armTargets: NO_LIMBS,
    armElbowTargets: NO_LIMBS,
    handContact: null,
  }
}

export const officialLyingSide = defineAction({
  id: 'official-lying-side',
  label: '平躺',
  category: 'lyingOfficial',
  solver: 'lying',
  scene: 'bedroom',
  camera: { direction: [0.62, 1.05, 0.9], distanceScale: 1.12 },
  stance: { span: 0.36 },
  placement: onBackAt(),
  // Placement and recipe must be given the same heights, or their z shifts would no longer agree.
  compose: ({ hA, hB }) => ({ placement: onBackAt(hA, hB), recipe: settled(hA, hB) }),
  body: perPerson({ torsoPitch: 0.12 }, { torsoPitch: 0.12 }),
  head: perPerson({ yaw: 0.95, pitch: 0.03 }, { yaw: -0.95, pitch: 0.03 }),
  supports: IN_BED,
  recipe: settled(),
})

/**
 * Opposite quarter rolls turn the two towards each other. B's base z is 0.18 m larger, so B starts
 * farther towards the foot end.
 */
const faceToFace = (hA?: number, hB?: number) =>
  perPerson(
    { x: -0.1, y: 0.64, z: 0.92 + feetGiveWay('A', hA), yaw: 0, pitch: ON_BACK, roll: Math.PI / 2 },
    { x: 0.1, y: 0.64, z: 1.1 + feetGiveWay('B', hB), yaw: 0, pitch: ON_BACK, roll: -Math.PI / 2 },
  )

export const officialLyingHug = defineAction({
  id: 'official-lying-hug',
  label: '抱躺',
  category: 'lyingOfficial',
  solver: 'lying',
  scene: 'bedroomFine',
  camera: { direction: [0.5, 1.3, 0.9], distanceScale: 1.05 },
  stance: { span: 0.2 },
  placement: faceToFace(),
  // Heights change just the placement; the arm targets below are fixed points in the pair's space.
  compose: ({ hA, hB }) => ({ placement: faceToFace(hA, hB) }),
  body: perPerson({ torsoPitch: 0 }, { torsoPitch: 0 }),
  head: perPerson({ yaw: 0, pitch: 0 }, { yaw: 0, pitch: 0 }),
  handProps: NO_HANDS,
  manualOverlap: true,
  supports: IN_BED,
  armTargets: [
    armToPoint('A', 'right', [0.24, 0.72, -0.1], [-1, 0.2, 0]),
    armToPoint('B', 'left', [-0.22, 0.72, -0.02], [1, 0.2, 0]),
    armToPoint('A', 'left', [-0.2, 0.48, 0.16], [0.8, 0.4, -0.4]),
    armToPoint('B', 'right', [0.22, 0.48, 0.22], [-0.8, 0.4, -0.4]),
  ],
})
