import { Box3, Vector3 } from 'three'
import type { Figure } from '../figures/figure'

export interface FootHeights {
  readonly ballY: number
  readonly heelY: number
}

/** How high the feet's lowest points and the heels are above the floor. */
export function footHeights({ userData: { poseRig } }: Figure): FootHeights {
  const feet = poseRig.legs.map((leg) => (leg.articulated.visible ? leg.foot : leg.standingFoot))
  return {
    ballY: Math.min(...feet.map((foot) => new Box3().setFromObject(foot).min.y)),
    heelY: Math.min(...feet.map((foot) => foot.localToWorld(new Vector3(0, 0, -0.05)).y)),
  }
}
