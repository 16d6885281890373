/*
 * Collects the page positions of the things that can be edited on both figures. World points come
 * from the handle code or from the figures' own joints, and one shared step projects them with the
 * active camera and the canvas rectangle. Camera and rectangle are read once per call, so the
 * anchors of one result fit together but go stale when the view moves.
 */
import { Vector3 } from 'three'
import { type Both, LIMB_KEYS, type LimbKey, type PersonId, type Side } from '../../../engine/figures/person'
import { activeCamera } from '../../cameras/active-camera'
import { HANDLES } from '../../handles/handle-table'
import { projectToRect } from '../../pointer/screen-points'
import type { Stage } from '../../stage'
import { figureOf, legOf } from '../figure-of'
import { handlePoint, hipPoint, movePoint, turnPoint } from './handle-points'

/** Where everything that can be edited is on the screen, in the page's pixels. */
export function editorAnchors(stage: Stage) {
  const { pose, renderer } = stage
  const camera = activeCamera(stage)
  // The projection depends on the camera's world matrix and its inverse, which may lag behind a
  // camera that has just moved.
  camera.updateMatrixWorld()
  const rect = renderer.domElement.getBoundingClientRect()
  const onPage = (point: Vector3) => {
    const { x, y, visible } = projectToRect(point, camera, rect)
    // Projected points count from the canvas corner: with the canvas 20 pixels from the left, an x
    // of 100 becomes 120.
    return { x: rect.left + x, y: rect.top + y, visible }
  }
  type Anchor = ReturnType<typeof onPage>
  const both = (read: (person: PersonId) => Vector3): Both<Anchor> => ({
    A: onPage(read('A')),
    B: onPage(read('B')),
  })
  const limbs = (kind: 'foot' | 'hand' | 'shoulder' | 'knee'): Partial<Record<LimbKey, Anchor>> =>
    Object.fromEntries(
      LIMB_KEYS.flatMap((limb) => {
        // The handle table must have an entry for each limb in each of these four kinds. A limb
        // whose handle has no point is left out of the result.
        const handle = HANDLES.find((one) => one.kind === kind && one.limb === limb)!
        const point = handlePoint(stage, handle, camera)
        return point ? [[limb, onPage(point)]] : []
      }),
    )
  const legPlace = (person: PersonId, side: Side): Vector3 => {
    // While the jointed leg is hidden its knee isn't what is seen, so the standing anchor takes
    // its place.
    const { articulated, knee, standingAnchor } = legOf(figureOf(pose, person), side)
    return (articulated.visible ? knee : standingAnchor).getWorldPosition(new Vector3())
  }
  const { userData: a } = pose.personA
  const { userData: b } = pose.personB
  const ofFigure = (node: 'head' | 'torso') =>
    both((person) => {
      const { headAnchor, poseRig } = person === 'A' ? a : b
      return (node === 'head' ? headAnchor : poseRig.torsoAnchor).getWorldPosition(new Vector3())
    })
  return {
    heads: ofFigure('head'),
    torsos: ofFigure('torso'),
    legs: { A: onPage(legPlace('A', 'right')), B: onPage(legPlace('B', 'left')) },
    knees: limbs('knee'),
    hips: both((person) => hipPoint(stage, person)),
    turns: both((person) => turnPoint(stage, person, camera)),
    moves: both((person) => movePoint(stage, person)),
    feet: limbs('foot'),
    hands: limbs('hand'),
    shoulders: limbs('shoulder'),
  }
}
