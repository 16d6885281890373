/*
 * Sets the contract between the pose and its accessories: a builder takes the two figures, the rig
 * and loosely typed options, and gives back one object or null. The option readers below fall back
 * to a default when a value has the wrong type.
 */
import type { Group, Object3D } from 'three'
import type { Figure } from '../../figures/figure'
import { limbKey, SIDES } from '../../figures/person'
import type { ActionAccessory } from '../../layout/action-records'
import type { ArmState } from '../../layout/arm-state'
import type { PoseRig } from '../../layout/pose-rig'

/** The pair isn't turned yet: world points are those of the pose group. */
export interface AccessoryContext {
  readonly pose: Group
  readonly personA: Figure
  readonly personB: Figure
  readonly rig: PoseRig
  readonly options: ActionAccessory
}

export type AccessoryBuilder = (context: AccessoryContext) => Object3D | null

export const colorOption = ({ color }: Readonly<Record<string, unknown>>, usual: string): string =>
  typeof color === 'string' ? color : usual

/**
 * Only the type is checked: 0 and negative numbers pass through and don't fall back to the usual
 * value.
 */
export const numberOption = (value: unknown, usual: number): number =>
  typeof value === 'number' ? value : usual

/** Left, then right. */
export const armsOf = (figure: Figure, rig: PoseRig): ArmState[] =>
  SIDES.flatMap((side) => rig.armStates[limbKey(figure.userData.id, side)] ?? [])
