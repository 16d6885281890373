/*
 * Covers the visible parts of the legs and feet with overlay meshes in a given material. Both
 * builders choose by `leg.articulated.visible`, so the pose must be settled before they run.
 */
import { type Material, Mesh, type Object3D } from 'three'
import type { Figure, LegJoints } from '../../figures/figure'
import { overlayMesh } from '../accessories/overlay-mesh'

const isMesh = (node: Object3D): node is Mesh => node instanceof Mesh

/** Follows whichever form of the leg shows: the bent one or the straight one. */
export function buildTrouserLeg(leg: LegJoints, material: Material, widening = 1.14): Mesh[] {
  // The straight foot is a child of `standing` too; `buildShoes` covers it.
  const shown = leg.articulated.visible
    ? [leg.tubeMesh]
    : leg.standing.children.filter((node) => isMesh(node) && node !== leg.standingFoot)
  return shown.filter(isMesh).map((mesh) => overlayMesh(mesh, material, widening))
}

export function buildShoes(figure: Figure, material: Material): Mesh[] {
  return figure.userData.poseRig.legs.map((leg) =>
    overlayMesh(leg.articulated.visible ? leg.foot : leg.standingFoot, material, 1.1),
  )
}
