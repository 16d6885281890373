import { type Object3D, Vector3 } from 'three'
import { PARASOL_HANDLE_PLACE, type ParasolParts, parasolShaftGeometry } from './parasol'

export interface ParasolFit {
  readonly handPosition: Vector3
  /** Heights of the highest points of the two heads. */
  readonly headTop?: number
  readonly partnerHeadTop?: number
  readonly holderHeadCenter?: Vector3
  readonly partnerHeadCenter?: Vector3
}

const ABOVE_HEADS = 0.03
const LOWEST_CANOPY = 0.38
const SHORTEST_SHAFT = 0.32

/** Raises the canopy over both heads, as far over their middle as the shaft allows. */
export function fitParasolToHeads(prop: Object3D, fit: ParasolFit): void {
  const parts: ParasolParts | undefined = prop.userData.parasol
  if (!parts) return
  const { handPosition: hand, headTop = hand.y + 0.55, partnerHeadTop = 0 } = fit
  const lift = Math.max(Math.max(headTop, partnerHeadTop) + ABOVE_HEADS - hand.y, LOWEST_CANOPY)
  const shift = towardsHeads(fit, parts.domeRadius - 0.1)
  parts.canopyGroup.position.set(shift.x, lift, shift.z)
  parts.canopyGroup.quaternion.identity()
  parts.handle.position.set(...PARASOL_HANDLE_PLACE)

  // The cloth is lower beside the canopy's middle, and the shaft mustn't pierce it.
  const cloth = domeHeight(parts, Math.hypot(shift.x, shift.z))
  const length = Math.max(SHORTEST_SHAFT, lift + cloth - 0.015)
  parts.shaft.geometry.dispose()
  parts.shaft.geometry = parasolShaftGeometry(length)
  parts.shaft.position.set(0, length / 2, 0)
  parts.shaft.quaternion.identity()
}

/** Above the rim, at this distance from the middle. */
function domeHeight({ domeRadius, domeDepth }: ParasolParts, distance: number): number {
  const sphere = (domeRadius ** 2 + domeDepth ** 2) / (2 * domeDepth)
  return domeDepth - sphere + Math.sqrt(sphere ** 2 - distance ** 2)
}

function towardsHeads(
  { handPosition, holderHeadCenter, partnerHeadCenter }: ParasolFit,
  farthest: number,
): Vector3 {
  if (!holderHeadCenter) return new Vector3()
  const middle = holderHeadCenter.clone()
  if (partnerHeadCenter) middle.lerp(partnerHeadCenter, 0.5)
  return middle.sub(handPosition).setY(0).clampLength(0, farthest)
}
