/*
 * Builds a parasol as a group with two movable halves: the shaft and handle hang directly on it,
 * while cloth, lining, ribs, cap and tip share a nested canopy group. The dome's shape comes from
 * `PARASOL_DOME`, which also places the ribs and cap, so a change there carries through to them.
 * The finished parts are left in `userData.parasol`, where later code can reach them without
 * searching by name.
 */
import { BackSide, CylinderGeometry, Group, type Mesh, type Object3D, TorusGeometry, Vector3 } from 'three'
import { castsShadow } from '../../../figures/casts-shadow'
import { rodBetween } from '../../../geometry/rod'
import type { Triple } from '../../../geometry/triple'
import { addBall, addPart, propMaterial } from '../../parts'
import { buildParasolDomeGeometry, PARASOL_DOME, parasolDomePoint } from './parasol-dome'

export interface ParasolParts {
  readonly shaft: Mesh
  readonly canopy: Mesh
  readonly lining: Mesh
  readonly cap: Mesh
  readonly tip: Mesh
  readonly handle: Mesh
  readonly canopyGroup: Group
  /**
   * Copied from the dome's shape at build time, in the canopy group's own units, so a later scale
   * on that group does not show here.
   */
  readonly domeDepth: number
  readonly domeRadius: number
}

export const PARASOL_HANDLE_PLACE: Triple = [0.03, -0.03, 0]

export const parasolShaftGeometry = (length: number) => new CylinderGeometry(0.009, 0.009, length, 14)

/** `fitParasolToHeads` gives it its height. */
export function buildParasolProp(): Group {
  const parasol = new Group()
  const { radius, depth } = PARASOL_DOME
  const metal = propMaterial('#2A2826', 0.48, { metalness: 0.22 })
  const shaft = addPart(parasol, parasolShaftGeometry(1), metal, { name: 'shaft' })
  // Moving this one group carries the whole top along, whatever length the shaft takes.
  const canopyGroup = new Group()
  canopyGroup.name = 'canopyGroup'
  parasol.add(canopyGroup)

  const dome = buildParasolDomeGeometry()
  const canopy = castsShadow(addPart(canopyGroup, dome, propMaterial('#111111', 0.8), { name: 'canopy' }))
  // The lining is the same geometry as the canopy, drawn from its back faces. The positive polygon
  // offset pushes it slightly back in depth, so that the two coinciding surfaces don't flicker at
  // the edges.
  const inside = { side: BackSide, polygonOffset: true, polygonOffsetFactor: 1, polygonOffsetUnits: 1 }
  const lining = addPart(canopyGroup, dome, propMaterial('#3C3836', 0.88, inside), { name: 'lining' })
  addRibs(canopyGroup)
  const cap = addBall(canopyGroup, 0.018, [12, 10], metal, { name: 'cap', at: [0, depth, 0] })
  // Reaches from 0.0045 to 0.0595 above the dome's top. Its foot is thus hidden in the cap, whose
  // radius is 0.018.
  const tip = addPart(canopyGroup, new CylinderGeometry(0.005, 0.004, 0.055, 8), metal, {
    name: 'tip',
    at: [0, depth + 0.032, 0],
  })
  // A half ring turned by half a circle, so that it hangs open side up. Its centre is as far aside
  // as its radius, 0.03, which puts one end on the shaft's axis at x 0.
  const handle = addPart(
    parasol,
    new TorusGeometry(0.03, 0.009, 8, 18, Math.PI),
    propMaterial('#161412', 0.52, { metalness: 0.08 }),
    { name: 'handle', at: PARASOL_HANDLE_PLACE, turn: [0, 0, Math.PI] },
  )
  const parts: ParasolParts = {
    shaft,
    canopy,
    lining,
    cap,
    tip,
    handle,
    canopyGroup,
    domeDepth: depth,
    domeRadius: radius,
  }
  parasol.userData.parasol = parts
  return parasol
}

/** One below the cloth and one above it, at each tip of the rim. */
function addRibs(canopyGroup: Object3D): void {
  const material = propMaterial('#1C1A18', 0.58, { metalness: 0.12 })
  for (let index = 0; index < PARASOL_DOME.scallops; index++) {
    // Multiples of 45 degrees for 8 scallops, where the cosine wave of the dome is 1 and the rim
    // stands out furthest.
    const azimuth = (2 * Math.PI * index) / PARASOL_DOME.scallops
    // Starts a little off the top, since at fraction 0 all ribs would meet in one point.
    const inner = parasolDomePoint(PARASOL_DOME, 0.07, azimuth)
    const outer = parasolDomePoint(PARASOL_DOME, 1, azimuth)
    const out = new Vector3(Math.cos(azimuth), 0, Math.sin(azimuth))
    const under = rodBetween(inner, outer, 0.0056, material, { endRadius: 0.0048, sides: 7 })
    // `addScaledVector` returns the position itself, so the same statement also lowers its y. Both
    // shifts keep the rod clear of the cloth.
    under.position.addScaledVector(out, -0.006).y -= 0.006 * 0.004
    const over = rodBetween(inner, outer, 0.0044, material, { endRadius: 0.0038, sides: 7 })
    over.position.addScaledVector(out, 0.005).y += 0.005 * 0.003
    for (const rib of [under, over]) {
      rib.name = 'rib'
      rib.castShadow = rib.receiveShadow = false
      canopyGroup.add(rib)
    }
  }
}
