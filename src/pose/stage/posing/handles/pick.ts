import { PERSON_IDS } from '../../../engine/figures/person'
import { activeCamera } from '../../cameras/active-camera'
import type { HandleSprite } from '../../handles/create-handles'
import type { HandleDescriptor } from '../../handles/handle-table'
import { projectToRect } from '../../pointer/screen-points'
import type { Stage } from '../../stage'
import type { Held } from '../drags/drag'
import type { Pointer } from '../drags/pointer'
import { figureOf } from '../figure-of'

/** Pixels around a handle's middle that a finger may miss it by. */
const NEAR = 24

const turnFirst = (handles: readonly HandleSprite[]): HandleSprite | undefined =>
  handles.find(({ userData }) => userData.kind === 'turn') ?? handles[0]

/** The handle below the pointer, else the nearest beside it. */
export function pickHandle(stage: Stage, { raycaster, clientX, clientY }: Pointer): HandleDescriptor | null {
  const visible = [...stage.handles.values()].filter((handle) => handle.visible)
  const hits = raycaster.intersectObjects<HandleSprite>(visible, false).map(({ object }) => object)
  if (hits.length > 0) return turnFirst(hits)!.userData
  const rect = stage.renderer.domElement.getBoundingClientRect()
  const camera = activeCamera(stage)
  const near = visible
    .map((handle) => {
      const { x, y } = projectToRect(handle.position, camera, rect)
      return { handle, distance: Math.hypot(rect.left + x - clientX, rect.top + y - clientY) }
    })
    .filter(({ distance }) => distance <= NEAR)
    .sort((one, other) => one.distance - other.distance)
  return turnFirst(near.map(({ handle }) => handle))?.userData ?? null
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
