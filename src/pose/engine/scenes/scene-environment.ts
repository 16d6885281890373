import type { Box3, Group, Object3D } from 'three'

/** A box out of which somebody who rests on the bed is moved, always towards the positive side. */
export interface SceneCollider {
  readonly id: 'bed.mattress' | 'bed.headboard'
  readonly box: Box3
  readonly resolveAxis: 'y' | 'z'
  readonly clearance?: number
}

export type SceneUpdate = (frameTimeMs: number) => void
export type SceneAnchors = Map<string, Object3D>

/** The set around the couple. The floor is y = 0, and the couple stands around the origin. */
export interface SceneEnvironment {
  readonly id: string
  readonly group: Group
  readonly anchors: SceneAnchors
  readonly colliders: readonly SceneCollider[]
  update: SceneUpdate | null
}

/** Furnishes a set; whatever moves in it comes back as an update. */
export type SceneBuilder = (
  root: Group,
  anchors: SceneAnchors,
  colliders: SceneCollider[],
) => SceneUpdate | void
