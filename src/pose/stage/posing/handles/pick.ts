import { PERSON_IDS } from '../../../engine/figures/person'
import { activeCamera } from '../../cameras/active-camera'
import type { HandleDescriptor } from '../../handles/handle-table'
import { projectToRect } from '../../pointer/screen-points'
import type { Stage } from '../../stage'
import type { Held } from '../drags/drag'
import type { Pointer } from '../drags/pointer'
import { figureOf } from '../figure-of'

/** Pixels around a handle's middle in which a finger means it: more than any handle is wide. */
const NEAR = 24

/** The handle whose middle is nearest, since those of feet, hands and the turn often overlap. */
export function pickHandle(stage: Stage, { clientX, clientY }: Pointer): HandleDescriptor | null {
  const rect = stage.renderer.domElement.getBoundingClientRect()
  const camera = activeCamera(stage)
  let nearest: HandleDescriptor | null = null
  let distance = NEAR
  for (const handle of stage.handles.values()) {
    if (!handle.visible) continue
    const { x, y } = projectToRect(handle.position, camera, rect)
    const apart = Math.hypot(rect.left + x - clientX, rect.top + y - clientY)
    if (apart > distance) continue
    nearest = handle.userData
    distance = apart
  }
  return nearest
}

/** A head can be turned without its handle. */
export function pickHead({ pose, view }: Stage, { raycaster }: Pointer): Held | null {
  const persons = PERSON_IDS.filter((person) => view === 'orbit' || person !== pose.rig.eyeView)
  const hits = persons.flatMap((owner) => {
    const [hit] = raycaster.intersectObject(figureOf(pose, owner).userData.head)
    return hit ? [{ owner, distance: hit.distance }] : []
  })
  const [nearest] = hits.sort((one, other) => one.distance - other.distance)
  return nearest ? { kind: 'head', owner: nearest.owner } : null
}
