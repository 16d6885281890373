/*
 * Assembles the detailed bedroom from its parts, and a second set that adds a chair to it. Anchors
 * and colliders come from the same function as in the plain bedroom, with fixed numbers, so the
 * bed built here has to fit those measures.
 */
import type { Object3D } from 'three'
import type { SceneBuilder } from '../scene-environment'
import { addBedLinen, addPillows } from './fine-bed/bed-linen'
import { addBedFrame, addHeadboard, addMattress } from './fine-bed/bed-frame'
import { addNightstand } from './fine-bed/nightstand'
import { sceneMaterial } from '../scene-materials'
import { addCylinder, castNoShadow } from '../scene-mesh'
import { addBedsideChair, furnishBed } from './plain-bedroom'

function addRugs(root: Object3D): void {
  const rugs = [
    [1.55, 0.012, 0.006, 0xd9d1c4],
    [1.18, 0.006, 0.011, 0xc5cec0],
  ] as const
  // The tops end at 0.012 and 0.014, so the smaller rug shows above the larger instead of
  // flickering in the same plane.
  for (const [radius, height, y, color] of rugs) {
    const material = sceneMaterial(color, 0.97)
    const rug = addCylinder(root, [radius, radius, height], material, [0.08, y, 0.06], { segments: 48 })
    // Stretches the disc to an oval: 1.55 becomes 1.984 along z.
    rug.scale.z = 1.28
    castNoShadow(rug)
  }
}

export const buildBedroomFine: SceneBuilder = (root, anchors, colliders) => {
  addRugs(root)
  addBedFrame(root)
  addMattress(root)
  addHeadboard(root)
  addPillows(root)
  addBedLinen(root)
  addNightstand(root)
  furnishBed(anchors, colliders)
}

export const buildBedsideFine: SceneBuilder = (root, anchors, colliders) => {
  buildBedroomFine(root, anchors, colliders)
  addBedsideChair(root)
}
