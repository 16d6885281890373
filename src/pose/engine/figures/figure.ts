import type { BufferGeometry, Group, Material, Mesh, Object3D, Quaternion } from 'three'
import type { PersonId, Side } from './person'
import type { PersonPreset } from './person-presets'

/** What bodies are measured by: a mesh belongs to its nearest ancestor with such a tag, or to its own. */
export type CollisionPart = 'torso' | 'head'

/** One leg. At rest the straight `standing` mesh shows; a bent leg shows the `articulated` chain. */
export interface LegJoints {
  readonly side: 1 | -1
  readonly root: Group
  readonly articulated: Group
  readonly tubeMesh: Mesh<BufferGeometry, Material>
  readonly knee: Group
  readonly ankle: Group
  readonly foot: Mesh
  readonly standing: Group
  readonly standingFoot: Mesh
  readonly standingAnchor: Object3D
  readonly upperLength: number
  readonly lowerLength: number
}

export interface FigureJoints {
  readonly bodyRoot: Group
  readonly torsoPivot: Group
  readonly torsoAnchor: Object3D
  readonly shoulderAnchors: Readonly<Record<Side, Object3D>>
  /** Right, then left. */
  readonly legs: readonly [LegJoints, LegJoints]
}

/** The head turns about this node; `baseQuaternion` is how it rests. */
export type HeadNode = Group & {
  userData: { collisionPart: 'head'; baseQuaternion: Quaternion }
}

export type FigureData = {
  readonly id: PersonId
  /** Metres; also the node's scale. */
  height: number
  readonly preset: PersonPreset
  readonly head: HeadNode
  readonly headAnchor: Object3D
  readonly tagAnchor: Object3D
  readonly poseRig: FigureJoints
  partner: Figure | null
}

/** One person, built at a height of 1 and scaled. Arms and hands aren't part of it: each solve builds them anew. */
export type Figure = Group & { userData: FigureData }

/** How the fingers close. */
export type HandPose = 'relaxed' | 'grip' | 'open'
