/*
 * Points the selfie camera according to the state of the pose. frameSelfieCamera brings the world
 * matrices up to date and then chooses one of four framings: through a person's eyes, the whole
 * group, from the phone, or the official selfie. The first three end in look, which sets the lens
 * and the direction together. The official one alone yields a frame, which is kept in
 * stage.selfieFrame; on the other paths that field stays null.
 */
import { Box3, MathUtils, type PerspectiveCamera, Vector3 } from 'three'
import type { Figure } from '../../engine/figures/figure'
import { FIGURE_PROPORTIONS } from '../../engine/figures/proportions'
import { LIMB_KEYS, type PersonId, PERSON_IDS } from '../../engine/figures/person'
import type { PoseRig } from '../../engine/layout/pose-rig'
import type { PoseState } from '../../engine/layout/pose-state'
import { frameOfficialSelfie, type SelfieFrame } from '../../engine/official/frame-selfie'
import { isOfficialSelfie } from '../../engine/official/selfie-variants'
import type { Stage } from '../stage'

const { headLocalY, headRadius, hipY } = FIGURE_PROPORTIONS
/**
 * In the head's own coordinates: 1.12 radii forward of its centre, so the viewpoint lies just
 * outside the radius and not inside the head.
 */
const EYES = [0, headLocalY, headRadius * 1.12] as const
const HEAD_CENTER = [0, headLocalY, 0] as const
const GROUP_FOV = 38
const GROUP_DIRECTION = new Vector3(0.24, 0.12, 1).normalize()

export function poseDiffersFromNeutral({
  offsets,
  headEdits,
  manualBody,
  armTargets,
  legTargets,
}: PoseRig): boolean {
  const isMoved = (person: PersonId): boolean => {
    // The hip is taken out because its neutral value is hipY, while the offsets, head angles and
    // remaining body values are neutral at 0 or when missing.
    const { hipY: hip, ...turns } = manualBody[person]
    const { yaw, pitch } = headEdits[person]
    return (
      hip !== hipY ||
      [offsets[person].x, offsets[person].z, yaw, pitch, ...Object.values(turns)].some(
        (value) => (value ?? 0) !== 0,
      )
    )
  }
  return PERSON_IDS.some(isMoved) || LIMB_KEYS.some((key) => armTargets[key] ?? legTargets[key])
}

/**
 * The up vector is set before lookAt, which uses it, and a new fov has no effect until the
 * projection matrix is rebuilt.
 */
function look(camera: PerspectiveCamera, fov: number, from: Vector3, at: Vector3): void {
  camera.fov = fov
  camera.up.set(0, 1, 0)
  camera.position.copy(from)
  camera.lookAt(at)
  camera.updateProjectionMatrix()
  camera.updateMatrixWorld(true)
}

/** Through somebody's eyes, at the other one's face. */
function frameEyes(camera: PerspectiveCamera, viewer: Figure, partner: Figure): void {
  const eyes = viewer.userData.head.localToWorld(new Vector3(...EYES))
  const aim = partner.userData.head.localToWorld(new Vector3(...HEAD_CENTER))
  // The aim goes only 35% of the way to the partner's height, which keeps the tilt small: eyes at
  // 1.7 and a head at 1.5 give an aim at 1.63.
  aim.y = MathUtils.lerp(eyes.y, aim.y, 0.35)
  look(camera, 56, eyes, aim)
}

/** As if somebody before the two took the picture: all of them, with their name tags. */
function frameGroup(camera: PerspectiveCamera, { pair, personA, personB }: PoseState): void {
  const box = new Box3().setFromObject(pair)
  for (const { userData } of [personA, personB]) {
    const { tagAnchor, height } = userData
    // Room for the tags, in shares of the body height: for a height of 1.8 the box reaches 0.36 to
    // both sides of the anchor and 0.252 above it.
    for (const [side, up] of [
      [-0.2, 0.14],
      [0.2, 0],
    ]) {
      const point = tagAnchor.getWorldPosition(new Vector3())
      box.expandByPoint(point.add(new Vector3(side * height, up * height, 0)))
    }
  }
  if (box.isEmpty()) return
  const size = box.getSize(new Vector3())
  const half = Math.tan(MathUtils.degToRad(GROUP_FOV) / 2)
  // The tighter of height and width decides, then 16% is added. A box 1.8 high and 1.2 wide at
  // aspect 0.5 needs 2.61 for its height but 3.49 for its width, so the camera stands about 4.04
  // away.
  const distance = Math.max(size.y / (2 * half), size.x / (2 * half * camera.aspect), 1.4) * 1.16
  const center = box.getCenter(new Vector3())
  look(camera, GROUP_FOV, GROUP_DIRECTION.clone().multiplyScalar(distance).add(center), center)
}

function framePhone(camera: PerspectiveCamera, phone: Vector3, { personA, personB }: PoseState): void {
  const [a, b] = [personA, personB].map(({ userData: { head, height } }) => {
    const point = head.getWorldPosition(new Vector3())
    // Goes straight up from the head's origin, so a tilted head doesn't shift the point.
    return point.setY(point.y + headLocalY * height)
  })
  const middle = a.lerp(b, 0.5)
  // Takes x from the middle of the heads and not from the phone, so the camera looks at them
  // without turning sideways.
  const from = new Vector3(middle.x, phone.y + 0.025, phone.z - 0.025)
  from.add(middle.clone().sub(from).setLength(0.01))
  look(camera, 90, from, middle)
}

/** The heads belong in the middle of the free part of the screen, not of all that the camera sees. */
function frameOfficially(camera: PerspectiveCamera, phone: Vector3, pose: PoseState): SelfieFrame {
  const [headA, headB] = [pose.personA.userData.head, pose.personB.userData.head]
  const { view } = camera
  const isOffset = view?.enabled === true
  // The framing is computed on the full picture, so a view offset is switched off for the call and
  // then put back as it was. The projection matrix has to be rebuilt after both changes.
  if (view) view.enabled = false
  camera.updateProjectionMatrix()
  const frame = frameOfficialSelfie(camera, phone, headA, headB)
  if (view) view.enabled = isOffset
  camera.updateProjectionMatrix()
  return frame
}

/** Places the camera of the phone, or of the person through whose eyes the action is seen. */
export function frameSelfieCamera(stage: Stage): void {
  const { pose, selfieCamera } = stage
  const { rig, personA, personB, phone } = pose
  const isSelfie = isOfficialSelfie(rig.actionId)
  pose.pair.updateWorldMatrix(true, true)
  stage.selfieFrame = null
  // The order matters: eye view wins over everything, and an official selfie keeps its phone
  // framing even when the pose was edited, while any other edited pose falls back to the group.
  if (rig.eyeView) {
    const [viewer, partner] = rig.eyeView === 'A' ? [personA, personB] : [personB, personA]
    frameEyes(selfieCamera, viewer, partner)
  } else if (!phone || (!isSelfie && poseDiffersFromNeutral(rig))) frameGroup(selfieCamera, pose)
  else {
    const position = phone.getWorldPosition(new Vector3())
    if (!isSelfie) framePhone(selfieCamera, position, pose)
    else stage.selfieFrame = frameOfficially(selfieCamera, position, pose)
  }
}
