/*
 * Reads each person's name tag as it is now and sets it beside the box around that person's head.
 * The tag's place is also projected through the camera of the current view, so ndc tells where it
 * falls on the screen.
 */
import { Vector3 } from 'three'
import type { Figure } from '../../engine/figures/figure'
import { collisionBox } from '../../engine/layout/collision-box'
import { viewCamera } from '../cameras/active-camera'
import type { Stage } from '../stage'

export type HeightTagReport = ReturnType<typeof reportHeightTags>

/** Where the name tags stand, and the heads below them. */
export function reportHeightTags(stage: Stage) {
  const camera = viewCamera(stage)
  const tagOf = (figure: Figure) => {
    const { sprite, material, visible, opacity } = stage.labels[figure.userData.id]
    // An empty box would give (0, 0, 0) as its centre and pass for a real place, so head is null
    // then.
    const head = collisionBox(figure, ['head'])
    return {
      visible,
      opacity,
      depthTest: material.depthTest,
      pos: sprite.position.toArray(),
      scale: sprite.scale.toArray(),
      ndc: sprite.position.clone().project(camera).toArray(),
      head: head.isEmpty() ? null : head.getCenter(new Vector3()).toArray(),
      headTop: head.max.y,
    }
  }
  return {
    cam: camera.position.toArray(),
    fov: camera.fov,
    A: tagOf(stage.pose.personA),
    B: tagOf(stage.pose.personB),
  }
}
