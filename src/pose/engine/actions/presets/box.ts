/*
 * Seats both people on the floor one behind the other, B at the back with A between B's legs. Each
 * is built by sitInBox in the same way, and the arguments for spread and reach tell them apart.
 * Both face positive z, the frame's default heading.
 */
import { BODY_DIMENSIONS, BodyFrame, HIP_POINT } from '../body-frame'
import { vec3 } from '../points'
import { armToTorso, perPerson, perSide } from '../pose-records'
import { defineScenePreset } from '../scene-preset'
import type { PersonId } from '../../figures/person'

/** On the floor with the knees up; the feet lie outwards and ahead by fractions of the height. */
function sitInBox(id: PersonId, h: number, z: number, outward: number, ahead: number, kneesApart: number) {
  const body = new BodyFrame(id, h).pin(HIP_POINT, vec3(0, 0.075 * h, z))
  const legs = perSide((sign) => {
    const ankle = vec3(outward * sign * h, BODY_DIMENSIONS.ankle * h, z + ahead * h)
    // The hint is mostly upward; a larger kneesApart tips the knees outwards, 0.8 for B against
    // 0.15 for A.
    return body.leg(ankle, vec3(kneesApart * sign, 1))
  })
  return { body, legs }
}

export const sceneBox = defineScenePreset({
  id: 'scene-box',
  label: '一起装箱',
  category: 'box',
  camera: { direction: [0.8, 0.5, 1] },
  compose({ hA, hB }) {
    const backZ = -0.2
    // Both half depths plus 0.055 m keep A's back clear of B's chest, whatever the heights.
    const frontZ = backZ + BODY_DIMENSIONS.torsoHalfDepth * (hA + hB) + 0.055
    // At 1.85 m, B's ankles lie 0.17 * 1.85 = 0.31 m to each side, leaving room for A's, 0.08 m
    // out at 1.65 m.
    const b = sitInBox('B', hB, backZ, 0.17, 0.27, 0.8)
    const a = sitInBox('A', hA, frontZ, 0.05, 0.24, 0.15)
    return {
      placement: perPerson(a.body.placement(), b.body.placement()),
      legTargets: perPerson(a.legs, b.legs),
      body: perPerson({ torsoPitch: 0.3 }, { torsoPitch: -0.15 }),
      head: perPerson({ yaw: -0.35, pitch: 0.1 }, { yaw: 0.25, pitch: 0.2 }),
      armTargets: [
        armToTorso('B', 'left', 'A', [0.1, 0.28, 0], [1, -0.5, 0]),
        armToTorso('B', 'right', 'A', [-0.1, 0.28, 0], [-1, -0.5, 0]),
        armToTorso('A', 'left', 'A', [0.07, 0.07, 0.15], [0.6, -1, 0]),
        armToTorso('A', 'right', 'A', [-0.07, 0.07, 0.15], [-0.6, -1, 0]),
      ],
      accessories: [{ type: 'box', margin: 0.02 }],
    }
  },
})
