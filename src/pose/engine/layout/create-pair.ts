/*
 * Builds two figures and a fresh rig, places them and moves their bodies apart, then gathers them
 * in one group. The group named 'pose' is handed back empty, and the state carries everything a
 * later step needs to fill it.
 */
import { Group, Vector3 } from 'three'
import { buildFigure } from '../figures/build-figure'
import type { FigureMaterials } from '../figures/figure-materials'
import type { PoseSettings } from '../figures/proportions'
import { separateBodies, placeFromRig, type LaidOutPair } from './pair-layout'
import { createPoseRig } from './pose-rig'
import type { PoseState } from './pose-state'

export type UnposedPair = LaidOutPair & Pick<PoseState, 'pose' | 'materials'>

/** Two people side by side, still without arms. */
export function createPair(
  { heightA, heightB }: Pick<PoseSettings, 'heightA' | 'heightB'>,
  materials: FigureMaterials,
): UnposedPair {
  const pair = new Group()
  const pose = new Group()
  pose.name = 'pose'
  // Heights come in centimetres and go on in metres: 165 becomes 1.65.
  const personA = buildFigure('A', heightA / 100, new Vector3(), materials)
  const personB = buildFigure('B', heightB / 100, new Vector3(), materials)
  // Each figure can reach the other through userData; both must exist before they are linked.
  personA.userData.partner = personB
  personB.userData.partner = personA
  const state = {
    pair,
    pose,
    personA,
    personB,
    rig: createPoseRig(),
    heightA: heightA / 100,
    heightB: heightB / 100,
    materials,
  }
  placeFromRig(state)
  separateBodies(state)
  pair.add(personA, personB, pose)
  // Brings the world matrices in line with the final places, so that callers can measure at once.
  pair.updateMatrixWorld(true)
  return state
}
