/*
 * Models a single wheel around its own centre: tyre, rim, tread blocks, hub, spokes and brake
 * disc. It is larger than the wheel radius in the dimensions, because the blocks stand out beyond
 * the tyre, and the exported tread radius lets the caller scale it back.
 */
import { BoxGeometry, CylinderGeometry, Group, TorusGeometry } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import { addBall, addPart } from '../parts'
import { BICYCLE_DIMENSIONS } from './bicycle-dimensions'
import type { BicycleMaterials } from './bicycle-materials'

const RADIUS = BICYCLE_DIMENSIONS.wheelR
const BLOCKS_A_FACE = 18
const SPOKES = 16
const BLOCK_DEPTH = 0.018
/** What meets the road. */
export const TREAD_RADIUS = 0.342 + BLOCK_DEPTH / 2
/**
 * Once the wheel is turned onto the bicycle, negative z becomes -x, the side away from the chain.
 */
const DISC_Z = -0.028

/** In its own plane, with the axle along z. */
export function buildWheel(materials: BicycleMaterials): Group {
  const { tyre, rim, bright, spoke, disc } = materials
  const wheel = new Group()
  const alongAxle = { turn: [Math.PI / 2, 0, 0] } as const
  castsShadow(addPart(wheel, new TorusGeometry(RADIUS, 0.026, 10, 36), tyre))
  addPart(wheel, new TorusGeometry(0.29, 0.016, 8, 36), rim)
  addPart(wheel, new TorusGeometry(0.306, 0.004, 6, 36), bright)
  addTread(wheel, materials)
  addPart(wheel, new CylinderGeometry(0.022, 0.022, 0.042, 12), bright, alongAxle)
  addBall(wheel, 0.016, [12, 8], bright)
  for (let index = 0; index < SPOKES; index++) {
    // A spoke runs through the hub to both sides: 0.5504 long, it reaches 0.275 each way and just
    // touches the rim, whose inner edge is at 0.274.
    addPart(wheel, new CylinderGeometry(0.0017, 0.0017, RADIUS * 1.72, 4), spoke, {
      turn: [0, 0, (2 * Math.PI * index) / SPOKES],
    })
  }
  addPart(wheel, new CylinderGeometry(0.09, 0.09, 0.0036, 32), disc, { ...alongAxle, at: [0, 0, DISC_Z] })
  addPart(wheel, new TorusGeometry(0.086, 0.0032, 6, 28), disc, { at: [0, 0, DISC_Z - 0.0018] })
  return wheel
}

function addTread(wheel: Group, { tread }: BicycleMaterials): void {
  for (const face of [-1, 1]) {
    for (let block = 0; block < BLOCKS_A_FACE; block++) {
      // Blocks are 20 degrees apart, and the +z face is shifted by half a step, 10 degrees, so the
      // two rows alternate.
      const angle = ((block + (face > 0 ? 0.5 : 0)) / BLOCKS_A_FACE) * 2 * Math.PI
      addPart(wheel, new BoxGeometry(BLOCK_DEPTH, 0.012, 0.01), tread, {
        at: [0.342 * Math.cos(angle), 0.342 * Math.sin(angle), 0.018 * face],
        turn: [0, 0, angle],
      })
    }
  }
}
