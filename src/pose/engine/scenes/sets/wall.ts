/*
 * Builds a wall 2.7 high and a skirting board that sits flush against its face at z = -0.32.
 */
import type { SceneBuilder } from '../scene-environment'
import { sceneMaterial } from '../scene-materials'
import { addBox } from '../scene-mesh'

export const buildWall: SceneBuilder = (root) => {
  addBox(root, [3, 2.7, 0.12], sceneMaterial(0xd9d2c8, 0.95), [0, 1.35, -0.38])
  addBox(root, [3, 0.1, 0.03], sceneMaterial(0xbfb3a6, 0.8), [0, 0.05, -0.305])
}
