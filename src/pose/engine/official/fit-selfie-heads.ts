import { Vector3 } from 'three'
import type { PoseState } from '../layout/pose-state'
import { nudgeFigure } from '../layout/place-pair'
import { HEAD_GAP, headRadiusOf, shoulderSpacing } from './selfie-stance'

export type HeadSpacingFit =
  | { readonly scale: number; readonly beforeCenters: number; readonly target: number }
  | { readonly skipped: true }

/**
 * Brings the heads together until a finger fits between them, but never the bodies into each other: heads
 * of unequal height are far enough apart already. The figures move with the next solve.
 */
export function fitSelfieHeadSpacing(
  { personA, personB, heightA, heightB, rig }: PoseState,
  clearance = HEAD_GAP,
): HeadSpacingFit {
  const [a, b] = [personA, personB].map(({ userData }) => userData.head.getWorldPosition(new Vector3()))
  const target = headRadiusOf(heightA) + headRadiusOf(heightB) + clearance
  const horizontal = Math.hypot(b.x - a.x, b.z - a.z)
  if (horizontal < 1e-4) return { skipped: true }
  const roots = Math.hypot(personB.position.x - personA.position.x, personB.position.z - personA.position.z)
  const wanted = Math.sqrt(Math.max(0, target ** 2 - (b.y - a.y) ** 2))
  const scale = Math.max(wanted / horizontal, Math.min(1, shoulderSpacing(heightA, heightB) / roots))
  const x = ((personB.position.x - personA.position.x) * (scale - 1)) / 2
  const z = ((personB.position.z - personA.position.z) * (scale - 1)) / 2
  nudgeFigure(personA, rig.offsets.A, -x, -z)
  nudgeFigure(personB, rig.offsets.B, x, z)
  return { scale, beforeCenters: a.distanceTo(b), target }
}
