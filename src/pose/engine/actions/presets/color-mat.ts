/*
 * Holds two poses on the colour mat. The first stands the pair at fixed spots and ignores heights;
 * the second builds both bodies from frames, pinning the hips first and then reading joints off
 * them to place feet and hands.
 */
import { BODY_DIMENSIONS, BodyFrame, HIP_POINT } from '../body-frame'
import { vec3 } from '../points'
import { armToPoint, FACING, lookAtPartnerFace, perPerson, perSide, placementAt } from '../pose-records'
import { defineScenePreset } from '../scene-preset'

const { ankle: ANKLE, shin: SHIN, shoulder: SHOULDER, thigh: THIGH } = BODY_DIMENSIONS

export const sceneColorMat = defineScenePreset({
  id: 'scene-color-mat',
  label: '站在两边',
  category: 'colorMat',
  scene: 'colormat',
  camera: { direction: [1.2, 0.7, 1] },
  // The 0.2 turns both a little from each other towards positive z.
  compose: () => ({
    placement: perPerson(
      placementAt('A', -0.84, 0.05, FACING.right - 0.2),
      placementAt('B', 0.84, -0.05, FACING.left + 0.2),
    ),
    lookAt: perPerson(lookAtPartnerFace(0.5), lookAtPartnerFace(0.5)),
  }),
})

/** A on hands and knees, B bent over A. */
export const sceneColorMatCover = defineScenePreset({
  id: 'scene-color-mat-cover',
  label: '铁板①覆盖',
  category: 'colorMat',
  scene: 'colormat',
  camera: { direction: [0.6, 0.6, -1], distanceScale: 1.05 },
  compose({ hA, hB }) {
    // Face down with the head towards negative z. The hip's height is a whole thigh plus 0.035 of
    // the height, which lets the thighs stand upright on the knees.
    const a = new BodyFrame('A', hA, { yaw: FACING.back, pitch: Math.PI / 2 }).pin(
      HIP_POINT,
      vec3(0, 0.035 * hA + THIGH * hA, 0.3),
    )
    const legsA = perSide((_sign, side) => {
      // Nearly a shin's length behind the hip and close to the floor, so the shin lies almost
      // flat.
      const ankle = a
        .hipJoint(side)
        .setY(0.05 * hA)
        .add(vec3(0, 0, 0.97 * SHIN * hA))
      return a.leg(ankle, vec3(0, -1, -1), { footPitch: 1.35 })
    })
    // Read after the pin, so A's hands come down close to under the shoulders at any height.
    const shoulderZ = a.world(0, SHOULDER, 0).z

    // A taller A moves B towards A's head: z is 0.17 at 1.65 m and 0.12 at 2 m.
    const z = 0.38 - 0.13 * hA
    // The 0.62 beyond a quarter turn puts B's shoulders lower than the hips.
    const b = new BodyFrame('B', hB, { yaw: FACING.right, pitch: Math.PI / 2 + 0.62 }).pin(
      HIP_POINT,
      vec3(-0.13 * hB + 0.05, 0.44 * hB, z),
    )
    const legsB = perSide((_sign, side) => {
      // Taking z from the hip joint keeps the feet as far apart as the hips.
      const ankle = vec3(-0.38 * hB + 0.05, ANKLE * hB, b.hipJoint(side).z)
      return b.leg(ankle, vec3(0.3, 1))
    })
    // Past B's shoulders along x, so the hands land on the far side of A.
    const handX = b.world(0, SHOULDER, 0).x + 0.21
    return {
      placement: perPerson(a.placement(), b.placement()),
      legTargets: perPerson(legsA, legsB),
      body: perPerson({ torsoPitch: -0.12 }, { torsoPitch: 0 }),
      head: perPerson({ pitch: -0.3 }, { pitch: -0.45 }),
      armTargets: [
        armToPoint('A', 'left', [-0.15, 0.0435 * hA, shoulderZ - 0.04], [0.05, -1, 0]),
        armToPoint('A', 'right', [0.15, 0.0435 * hA, shoulderZ - 0.04], [-0.05, -1, 0]),
        armToPoint('B', 'left', [handX, 0.0385 * hB, z - 0.12]),
        armToPoint('B', 'right', [handX, 0.0385 * hB, z + 0.24]),
      ],
      lookAt: perPerson(null, lookAtPartnerFace(0.5)),
    }
  },
})
