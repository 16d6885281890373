import { MathUtils, Vector3 } from 'three'
import type { Figure } from '../../figures/figure'
import { FIGURE_PROPORTIONS } from '../../figures/proportions'
import { headPoint, torsoPoint } from '../accessories/torso-frame'

/** Metres from the bride's middle to either side of the hem. */
const HEM_ASIDE = 0.3
const HEM_BEHIND = 0.46
const UP = new Vector3(0, 1, 0)

/** How the veil falls from the bride's crown, wide of the couple and swept back on the partner's side. */
export interface VeilDrape {
  readonly crown: Vector3
  /** Level: to the partner, and across. */
  readonly towards: Vector3
  readonly across: Vector3
  readonly hemY: number
  /** `angle` 0 looks to the partner. */
  outwardAt(angle: number): Vector3
  /** 0 where the veil hangs, 1 where it is swept back. */
  sweepAt(angle: number): number
  /** `down` runs from the crown, 0, to the hem, 1. */
  pointAt(down: number, angle: number): Vector3
}

export function drapeVeil(bride: Figure, partner: Figure): VeilDrape {
  const crown = headPoint(bride, 0, 0.197, 0)
  const [face, otherFace] = [bride, partner].map((figure) => headPoint(figure, 0, 0.105, 0))
  const { height, preset } = bride.userData
  const headRadius = 1.02 * FIGURE_PROPORTIONS.headRadius * preset.headScaleY * height
  const towards = otherFace.clone().sub(face).setY(0)
  if (towards.lengthSq() < 1e-8) towards.set(-1, 0, 0)
  towards.normalize()
  const across = towards.clone().cross(UP).normalize()

  const waist = torsoPoint(bride, 0, -0.05, 0)
  const hemY = waist.y - 0.32
  const hemCenter = waist.clone().setY(hemY)
  const peak = face.clone().setY(crown.y + 0.02)

  const mix = (alongPartner: number, aside: number) =>
    new Vector3().addScaledVector(towards, alongPartner).addScaledVector(across, aside)
  const outwardAt = (angle: number) => mix(Math.cos(angle), Math.sin(angle))
  const closeness = (angle: number) => {
    const outward = outwardAt(angle)
    const near = Math.max(0, outward.dot(towards)) * (0.85 + 0.55 * Math.max(0, outward.z))
    return MathUtils.clamp(1.2 * near, 0, 1)
  }
  /** The veil ends beside the bride's face: beyond it the partner's would be under the cloth. */
  const besideFace = (point: Vector3) => {
    const ahead = point.clone().sub(face).dot(towards)
    const furthest = 0.1 * headRadius
    return ahead > furthest ? point.addScaledVector(towards, furthest - ahead) : point
  }
  const sweepAt = (angle: number) => MathUtils.smoothstep(closeness(angle), 0, 1)

  const pointAt = (down: number, angle: number) => {
    const outward = outwardAt(angle)
    const sweep = sweepAt(angle)
    const loose = 1 - closeness(angle)
    const spread = mix(
      Math.cos(angle) * HEM_BEHIND * (1 + 0.12 * loose) * (1 - 0.5 * sweep),
      Math.sin(angle) * HEM_ASIDE * (1 + 0.18 * loose) * (1 - 0.22 * sweep),
    )
    const lace = 0.01 * Math.abs(Math.sin(12 * angle)) + 0.015 * Math.sin(3 * angle)
    const hem = hemCenter.clone().add(spread)
    hem.y = MathUtils.lerp(hemY - 0.18 * loose - lace * down, crown.y - 0.1, sweep)
    hem.addScaledVector(outward, -0.06 * sweep).addScaledVector(towards, -0.22 * sweep)

    const start = crown.clone().addScaledVector(outward, 0.022)
    const middle = peak.clone().addScaledVector(spread, 0.26 - 0.12 * sweep)
    middle.y += 0.04 * sweep
    const up = 1 - down
    const point = start
      .multiplyScalar(up * up)
      .addScaledVector(middle, 2 * down * up)
      .addScaledVector(hem, down * down)
      .addScaledVector(across, 0.012 * Math.sin(5 * angle) * down * down * (1 - 0.7 * sweep))
    besideFace(point)
    // Cloth lies on the head, not in it.
    const fromHead = point.clone().sub(face)
    return fromHead.length() < headRadius ? point.copy(face).add(fromHead.setLength(headRadius)) : point
  }
  return { crown, towards, across, hemY, outwardAt, sweepAt, pointAt }
}
