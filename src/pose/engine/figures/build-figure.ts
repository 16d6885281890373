/*
 * Builds one person as a tree of nodes at a height of 1 and can put that tree back into a straight
 * stand. The root holds the body at hip level, the body holds the legs and the torso pivot, and
 * the pivot carries torso, head, neck and shoulder anchors, so turning it moves the whole upper
 * body. The joints are kept in userData, where resetFigureRig finds them again. Since the scale is
 * set on the root, the parts below it are given as fractions of the height.
 */
import { CylinderGeometry, Group, type Material, Mesh, Object3D, SphereGeometry, type Vector3 } from 'three'
import { castsShadow } from './casts-shadow'
import type { Figure, FigureData, FigureJoints, HeadNode } from './figure'
import type { FigureMaterials } from './figure-materials'
import { buildHead } from './head'
import { buildLeg } from './leg'
import type { PersonId } from './person'
import { PERSON_PRESETS, type PersonPreset } from './person-presets'
import { FIGURE_PROPORTIONS, TORSO_PIVOT_ABOVE_HIP } from './proportions'
import { buildTorso } from './torso'

const { hipY, headRadius, headPivotY, headLocalY, shoulderX, shoulderY } = FIGURE_PROPORTIONS
/**
 * Height of the torso pivot above the floor, the sum of the two offsets that buildFigure gives to
 * bodyRoot and torsoPivot. The three have to agree, or the upper body shifts.
 */
const PIVOT_Y = hipY + TORSO_PIVOT_ABOVE_HIP
const NECK_BASE_Y = 0.8225
const NECK_JOINT_Y = headPivotY + TORSO_PIVOT_ABOVE_HIP
/** How far the neck reaches up into the head. */
const NECK_TOP = 0.05

/**
 * Takes a height above the floor and turns it into one relative to the torso pivot, so the parent
 * has to be that pivot.
 */
function place<T extends Object3D>(parent: Object3D, node: T, x: number, figureY: number): T {
  node.position.set(x, figureY - PIVOT_Y, 0)
  parent.add(node)
  return node
}

/** Ends in a joint about which the head turns and takes the upper half of the neck with it. */
function addNeck(torsoPivot: Group, head: HeadNode, { neckScale }: PersonPreset, skin: Material): void {
  const top = headRadius * 0.27 * neckScale
  const bottom = 1.25 * top
  // Both cylinders and the ball between them share this radius, so no gap opens at the joint when
  // the head turns. The neck narrows upwards from 1.25 through 1.16 to 1 times top.
  const joint = 1.16 * top
  const lower = new CylinderGeometry(joint, bottom, NECK_JOINT_Y - NECK_BASE_Y, 20)
  place(torsoPivot, castsShadow(new Mesh(lower, skin)), 0, (NECK_JOINT_Y + NECK_BASE_Y) / 2)
  place(torsoPivot, castsShadow(new Mesh(new SphereGeometry(joint, 20, 14), skin)), 0, NECK_JOINT_Y)
  const upper = castsShadow(new Mesh(new CylinderGeometry(top, joint, NECK_TOP, 20), skin))
  // A cylinder is centred on its origin. Moving it up by half its length puts the lower end there,
  // so it turns about the joint and not about its middle.
  upper.geometry.translate(0, NECK_TOP / 2, 0)
  // Beside the head and not in it: a head is measured without its neck.
  upper.updateMatrix = () => {
    // The head's rotation is copied whenever this matrix is rebuilt, so posing the head is enough
    // to bring the neck along. Both sit at the same joint, which is why the rotation alone
    // suffices.
    upper.quaternion.copy(head.quaternion)
    Object3D.prototype.updateMatrix.call(upper)
  }
  place(torsoPivot, upper, 0, NECK_JOINT_Y)
  const base = castsShadow(new Mesh(new SphereGeometry(1.1 * bottom, 20, 14), skin))
  base.scale.y = 0.24
  place(torsoPivot, base, 0, 0.8285)
}

/** Built at a height of 1, then scaled to the person's metres. */
export function buildFigure(
  id: PersonId,
  height: number,
  position: Vector3,
  materials: FigureMaterials,
): Figure {
  const preset = PERSON_PRESETS[id]
  const color = id === 'A' ? materials.a : materials.b
  const figure = new Group()
  const bodyRoot = new Group()
  bodyRoot.position.y = hipY
  figure.add(bodyRoot)
  const torsoPivot = new Group()
  torsoPivot.position.y = TORSO_PIVOT_ABOVE_HIP
  bodyRoot.add(torsoPivot)

  place(torsoPivot, buildTorso(preset, color), 0, 0.651)
  const head = place(torsoPivot, buildHead(id, preset, materials), 0, NECK_JOINT_Y)
  addNeck(torsoPivot, head, preset, materials.skin)
  const headAnchor = new Object3D()
  headAnchor.position.y = headLocalY
  head.add(headAnchor)

  // The left shoulder lies at positive x. The pivot offset added to the height is taken off again
  // by place, which leaves shoulderY - hipY.
  const shoulder = (sign: 1 | -1, name: string) =>
    Object.assign(
      place(
        torsoPivot,
        new Object3D(),
        sign * shoulderX * preset.shoulderScale,
        shoulderY + TORSO_PIVOT_ABOVE_HIP,
      ),
      { name },
    )
  const joints: FigureJoints = {
    bodyRoot,
    torsoPivot,
    torsoAnchor: place(torsoPivot, new Object3D(), 0, 0.688),
    shoulderAnchors: { left: shoulder(1, 'leftShoulder'), right: shoulder(-1, 'rightShoulder') },
    legs: [buildLeg(color, materials.skin, -1, preset), buildLeg(color, materials.skin, 1, preset)],
  }
  for (const leg of joints.legs) bodyRoot.add(leg.root)

  const userData: FigureData = {
    id,
    height,
    preset,
    head,
    headAnchor,
    tagAnchor: place(torsoPivot, new Object3D(), 0, 1.103),
    poseRig: joints,
    partner: null,
  }
  // Position is in the parent's units and isn't affected by the figure's own scale. A part at 0.5
  // inside a figure of 1.8 ends up 0.9 above its root.
  figure.position.copy(position)
  figure.scale.setScalar(height)
  return Object.assign(figure, { userData })
}

/** Standing straight: what every layout starts from. */
export function resetFigureRig({ userData: { poseRig } }: Figure): void {
  // Only bodyRoot gets its position back; the torso pivot and the leg joints just lose their
  // rotation and stay where they were built.
  poseRig.bodyRoot.position.set(0, hipY, 0)
  poseRig.bodyRoot.quaternion.identity()
  poseRig.torsoPivot.quaternion.identity()
  for (const leg of poseRig.legs) {
    for (const joint of [leg.root, leg.knee, leg.ankle]) joint.quaternion.identity()
    // A leg has two versions, and exactly one should show: the standing one returns as the
    // articulated one is hidden.
    leg.articulated.visible = false
    leg.standing.visible = true
  }
}
