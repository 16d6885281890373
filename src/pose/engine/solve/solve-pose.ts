import type { FigureMaterials } from '../figures/figure-materials'
import type { PoseSettings } from '../figures/proportions'
import { createPair } from '../layout/create-pair'
import { layoutPair, placeFromRig, separateBodies } from '../layout/pair-layout'
import type { PoseState, SolvedArms } from '../layout/pose-state'
import { solveArmsAndProps } from './solve-arms'

/** A couple at rest. Whoever lets it go takes `pair` out of the scene and frees it with `disposeObjectTree`. */
export function createPoseState(
  settings: Pick<PoseSettings, 'heightA' | 'heightB'>,
  materials: FigureMaterials,
): PoseState {
  const pair = createPair(settings, materials)
  return { ...pair, ...solveArmsAndProps(pair) }
}

/** Builds the pose anew from the rig. */
export function solvePose(state: PoseState): SolvedArms {
  layoutPair(state)
  const solved = solveArmsAndProps(state)
  Object.assign(state, solved)
  return solved
}

/** Heights in centimetres. The feet find the floor again with the next full solve. */
export function setPoseHeights(state: PoseState, heightA: number, heightB: number): SolvedArms {
  state.heightA = heightA / 100
  state.heightB = heightB / 100
  state.pair.rotation.y = 0
  placeFromRig(state)
  separateBodies(state)
  state.pair.updateMatrixWorld(true)
  const solved = solveArmsAndProps(state)
  Object.assign(state, solved)
  return solved
}
