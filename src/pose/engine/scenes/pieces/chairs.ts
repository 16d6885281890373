/*
 * Builds two kinds of chair from boxes and cylinders. Each chair hangs in its own group on the
 * floor, so its parts are placed as if it stood at the origin facing +z. All heights are counted
 * from the seat, so another seat height moves the back along and changes the legs.
 */
import type { Object3D } from 'three'
import { sceneMaterial } from '../scene-materials'
import { addBox, addCylinder } from '../scene-mesh'
import { pieceGroup } from './piece-group'

export interface ChairPlace {
  readonly x: number
  readonly z: number
  /** At 0 it faces +z. */
  readonly yaw?: number
  readonly seat?: number
}

const SIDES = [-1, 1] as const

export function addSimpleChair(
  parent: Object3D,
  { x, z, yaw = 0, seat = 0.45 }: ChairPlace,
  color = 0x9a8a7c,
): void {
  const chair = pieceGroup(parent, [x, 0, z], yaw)
  const body = sceneMaterial(color, 0.8)
  const leg = sceneMaterial(0x5b5550, 0.7)
  // The legs end at the seat's underside: a seat at 0.45 is 0.05 thick, so they are 0.4 long.
  const legHeight = seat - 0.05
  addBox(chair, [0.46, 0.05, 0.44], body, [0, seat - 0.025, 0])
  addBox(chair, [0.46, 0.5, 0.04], body, [0, seat + 0.27, -0.21])
  for (const sideX of SIDES) {
    for (const sideZ of SIDES) {
      addCylinder(chair, [0.018, 0.018, legHeight], leg, [0.2 * sideX, legHeight / 2, 0.19 * sideZ], {
        segments: 10,
      })
    }
  }
}

export function addWoodenChair(parent: Object3D, { x, z, yaw = 0, seat = 0.45 }: ChairPlace): void {
  const chair = pieceGroup(parent, [x, 0, z], yaw)
  const wood = sceneMaterial(0x7a5a40, 0.72)
  const dark = sceneMaterial(0x5e4430, 0.75)
  const legHeight = seat - 0.05
  addBox(chair, [0.46, 0.04, 0.44], wood, [0, seat - 0.03, 0])
  // The pad sinks 0.01 into the wood and ends 0.01 above `seat`, at 0.46 for a seat of 0.45.
  addBox(chair, [0.42, 0.03, 0.4], sceneMaterial(0xb9a08c, 0.9), [0, seat - 0.005, 0.01])
  addBox(chair, [0.46, 0.05, 0.04], wood, [0, seat + 0.48, -0.2])
  addBox(chair, [0.46, 0.04, 0.04], wood, [0, seat + 0.08, -0.2])
  for (const sideX of SIDES) {
    addBox(chair, [0.035, 0.54, 0.035], wood, [0.2 * sideX, seat + 0.26, -0.2])
    // The slats start on the lower rail, at seat + 0.1, and end just inside the upper one.
    addBox(chair, [0.025, 0.36, 0.016], dark, [0.08 * sideX, seat + 0.28, -0.2])
    for (const sideZ of SIDES) {
      addCylinder(chair, [0.016, 0.022, legHeight], dark, [0.19 * sideX, legHeight / 2, 0.18 * sideZ])
    }
  }
}
