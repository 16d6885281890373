/*
 * Checks that each prop id yields a model, and that the parasol and balloon are refitted correctly
 * after building. The fitting tests build a fresh prop, run the fitting function on it and read
 * the moved parts back from userData. Positions and shaft lengths are compared with numbers worked
 * out by hand.
 */
import { type Mesh, type Object3D, Vector3 } from 'three'
import { describe, expect, it } from 'vitest'
import { createFigureMaterials } from '../figures/figure-materials'
import { DEFAULT_POSE_SETTINGS } from '../figures/proportions'
import { orientBalloon } from './hand/balloon/orient-balloon'
import type { BalloonParts } from './hand/balloon/balloon'
import { fitParasolToHeads } from './hand/parasol/fit-parasol-to-heads'
import type { ParasolParts } from './hand/parasol/parasol'
import { buildHandProp, getPropDefinition } from './hand-props'
import { PROP_IDS } from './prop-ids'

const materials = createFigureMaterials(DEFAULT_POSE_SETTINGS)
const build = (id: string): Object3D => buildHandProp(id, materials)!
/**
 * Measures the geometry before the mesh's own turn or position, so a leaning string still gives
 * its true length.
 */
const lengthOf = (mesh: Mesh): number => {
  mesh.geometry.computeBoundingBox()
  return mesh.geometry.boundingBox!.getSize(new Vector3()).y
}

// The grip is a valid prop with an empty group. The id 'constructor' guards against finding names
// that plain objects inherit.
it('builds every prop, and nothing for an id that names none', () => {
  for (const id of PROP_IDS) expect(build(id).children.length > 0, id).toBe(id !== 'handleGrip')
  for (const id of ['none', 'constructor', '', null]) {
    expect(getPropDefinition(id)).toBeNull()
    expect(buildHandProp(id, materials)).toBeNull()
  }
})

describe('the parasol', () => {
  const hand = new Vector3(0, 1.2, 0)
  const at = (x: number, z = 0) => new Vector3(x, 1.6, z)

  // Rows hold the heads, the expected canopy place and the shaft length. For the taller head the
  // lift is 1.85 + 0.03 - 1.2 = 0.68; with no height known, the top is assumed 0.55 above the
  // hand, giving 0.58. Moving the canopy sideways shortens the shaft, since the cloth is lower
  // there.
  it.each([
    ['over the taller head', { headTop: 1.65, partnerHeadTop: 1.85 }, [0, 0.68, 0], 0.865],
    ['over a head of unknown height', {}, [0, 0.58, 0], 0.765],
    ['above a hand that is higher than both', { headTop: 1, partnerHeadTop: 1.1 }, [0, 0.38, 0], 0.565],
    [
      'between the heads',
      { headTop: 1.65, holderHeadCenter: at(0.1), partnerHeadCenter: at(0.3) },
      [0.2, 0.48, 0],
      0.642,
    ],
    [
      'no farther than the canopy reaches',
      { headTop: 1.65, holderHeadCenter: at(0, -2) },
      [0, 0.48, -0.46],
      0.536,
    ],
  ])('stands %s, its shaft below the cloth', (_, heads, canopy, shaft) => {
    const prop = build('parasol')
    fitParasolToHeads(prop, { handPosition: hand, ...heads })
    const parts: ParasolParts = prop.userData.parasol
    parts.canopyGroup.position.toArray().forEach((value, axis) => expect(value).toBeCloseTo(canopy[axis], 6))
    expect(lengthOf(parts.shaft)).toBeCloseTo(shaft, 3)
  })
})

it('leans the balloon away on a string that reaches it', () => {
  // The first vector is three long yet leans by 0.16, which shows that only its direction counts;
  // the zero vector falls back to +z.
  for (const [outward, x, z] of [
    [new Vector3(-3, 0, 0), -0.16, 0],
    [new Vector3(), 0, 0.16],
  ] as const) {
    const prop = build('balloon')
    orientBalloon(prop, { outward })
    // The string spans from the hand to the balloon's centre: √(0.16² + 0.68²) ≈ 0.699.
    const { balloon, string }: BalloonParts = prop.userData.balloon
    expect(balloon.position.toArray()).toEqual([expect.closeTo(x), 0.68, expect.closeTo(z)])
    expect(lengthOf(string)).toBeCloseTo(0.699, 3)
  }
})
