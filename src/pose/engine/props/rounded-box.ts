import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js'
import { sharedGeometry } from '../figures/shared-resources'

type BoxShape = readonly [width: number, height: number, depth: number, segments: number, radius: number]

/** For boxes whose size never changes: slow to make, and needed again in each solve. */
export const roundedBox = (...shape: BoxShape): RoundedBoxGeometry =>
  sharedGeometry(`rounded box ${shape}`, () => new RoundedBoxGeometry(...shape))
