import { MathUtils, type Vector3 } from 'three'
import type { Figure } from '../../../engine/figures/figure'
import type { TorsoPoint } from '../../../engine/layout/pose-rig'

type Range = readonly [number, number]
export type Room = Readonly<Record<'x' | 'y' | 'z', Range>>

/** As far as a hand can be asked to go, in the torso's frame. */
export const HAND_ROOM: Room = { x: [-0.5, 0.5], y: [0.06, 1.02], z: [-0.45, 0.58] }

export const within = ({ x, y, z }: TorsoPoint, room: Room): TorsoPoint => ({
  x: MathUtils.clamp(x, ...room.x),
  y: MathUtils.clamp(y, ...room.y),
  z: MathUtils.clamp(z, ...room.z),
})

/** A point of the world as an arm's target. */
export function inTorso({ userData: { poseRig } }: Figure, world: Vector3): TorsoPoint {
  const { x, y, z } = poseRig.torsoPivot.worldToLocal(world.clone())
  return { x, y, z }
}
