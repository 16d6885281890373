/*
 * Builds a bed from three boxes, alone or with a chair, and supplies the anchors and colliders
 * that the detailed bedroom uses too. The colliders repeat the measures of the mattress and
 * headboard boxes: 0.37 + 0.08 gives the mattress top of 0.45, and -1.19 + 0.06 the headboard's
 * face at -1.13. Change a box and its collider together.
 */
import { Box3, type Object3D, Vector3 } from 'three'
import { addSimpleChair } from '../pieces/chairs'
import type { SceneAnchors, SceneBuilder, SceneCollider } from '../scene-environment'
import { sceneMaterial } from '../scene-materials'
import { addBox, setSceneAnchor } from '../scene-mesh'

/** What every bed gives to the poses: its top lies at 0.45. */
export function furnishBed(anchors: SceneAnchors, colliders: SceneCollider[]): void {
  setSceneAnchor(anchors, 'bed.center', [0, 0.46, 0])
  setSceneAnchor(anchors, 'bed.head', [0, 0.52, -0.86])
  setSceneAnchor(anchors, 'bed.foot', [0, 0.48, 0.96])
  setSceneAnchor(anchors, 'bed.pillow', [-0.42, 0.55, -0.86])
  // Pushes without looking for entries already there, so a second call would double them; the
  // bedside set gets its pair through buildBedroom.
  colliders.push(
    {
      id: 'bed.mattress',
      box: new Box3(new Vector3(-0.95, 0.29, -1.175), new Vector3(0.95, 0.45, 1.175)),
      resolveAxis: 'y',
      clearance: 0.002,
    },
    {
      id: 'bed.headboard',
      box: new Box3(new Vector3(-0.96, 0.37, -1.25), new Vector3(0.96, 0.99, -1.13)),
      resolveAxis: 'z',
      clearance: 0.012,
    },
  )
}

/** Beside the bed, facing it. */
export function addBedsideChair(root: Object3D): void {
  addSimpleChair(root, { x: 1.42, z: -0.12, yaw: -Math.PI / 2, seat: 0.47 })
}

export const buildBedroom: SceneBuilder = (root, anchors, colliders) => {
  const wood = sceneMaterial(0x7b675a, 0.82)
  addBox(root, [2.02, 0.3, 2.45], wood, [0, 0.15, 0])
  addBox(root, [1.9, 0.16, 2.35], sceneMaterial(0xe8ded2, 0.95), [0, 0.37, 0])
  addBox(root, [1.92, 0.62, 0.12], wood, [0, 0.68, -1.19])
  furnishBed(anchors, colliders)
}

export const buildBedside: SceneBuilder = (root, anchors, colliders) => {
  buildBedroom(root, anchors, colliders)
  addBedsideChair(root)
}
