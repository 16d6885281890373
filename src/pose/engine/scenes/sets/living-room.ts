/*
 * Builds a sofa, a low table and a television on its cabinet from plain boxes, and registers no
 * anchors or colliders.
 */
import type { SceneBuilder } from '../scene-environment'
import { sceneMaterial } from '../scene-materials'
import { addBox } from '../scene-mesh'

/** A sofa, its seat at 0.42, before a television. */
export const buildLivingRoom: SceneBuilder = (root) => {
  const cover = sceneMaterial(0x7a8ca0, 0.95)
  addBox(root, [1.9, 0.42, 0.62], sceneMaterial(0x8d9fb2, 0.95), [0, 0.21, -0.17])
  addBox(root, [1.9, 0.5, 0.18], cover, [0, 0.63, -0.42])
  for (const side of [-1, 1]) addBox(root, [0.16, 0.62, 0.8], cover, [1.03 * side, 0.31, -0.2])

  const wood = sceneMaterial(0x8a7562, 0.8)
  const black = sceneMaterial(0x1e1f22, 0.5)
  addBox(root, [1.3, 0.42, 0.36], wood, [0, 0.21, 1.9])
  addBox(root, [1.2, 0.68, 0.05], black, [0, 0.82, 1.9])
  // The feet bridge the gap from the cabinet's top at 0.42 to the casing's lower edge at 0.48.
  for (const side of [-1, 1]) addBox(root, [0.04, 0.06, 0.16], black, [0.38 * side, 0.45, 1.9])
  // Stands 0.008 out of the casing's front at 1.875, on the side of the sofa.
  addBox(root, [1.12, 0.6, 0.01], sceneMaterial(0x2e4466, 0.3, { emissive: 0x1a2a44 }), [0, 0.82, 1.872])
  addBox(root, [0.9, 0.36, 0.45], wood, [0, 0.18, 0.85])
}
