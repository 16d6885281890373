/*
 * Narrows the pose state to six fields, their types taken from PoseState.
 */
import type { PoseState } from '../layout/pose-state'

export type ArmPassInput = Pick<PoseState, 'pair' | 'pose' | 'personA' | 'personB' | 'materials' | 'rig'>
