/*
 * Lists the poses in labelled groups and orders them for display. Poses that no category names are
 * gathered in a last group, so a newly added one still shows up. Groups left empty are dropped.
 */
import type { ActionDefinition } from '@/pose/engine/actions/action-types'
import { CATEGORY_GROUPS } from '@/pose/engine/actions/category-groups'
import { findAction, POSE_ACTIONS } from '@/pose/engine/actions/pose-actions'

/** It is reached from the other game on the mat only. */
const UNLISTED = 'scene-color-mat-cover'
/** What "全部" shows last. */
const ALL_CHIP_TAIL = ['scene-eye-level-a', 'scene-eye-level-b', 'scene-shirt']
export const ALL_POSES = '全部'

interface PoseGroup {
  readonly label: string
  readonly actions: readonly ActionDefinition[]
}

export function listPoseGroups(): PoseGroup[] {
  // Taken from the raw lists, before UNLISTED is removed, so a category that names this pose also
  // keeps it out of the last group.
  const grouped = new Set(CATEGORY_GROUPS.flatMap(({ actions }) => actions))
  const groups = CATEGORY_GROUPS.map(({ label, actions }) => ({
    label,
    actions: actions.flatMap((id) => (id === UNLISTED ? [] : (findAction(id) ?? []))),
  }))
  const others = POSE_ACTIONS.filter(({ id }) => !grouped.has(id))
  return [...groups, { label: '其他', actions: others }].filter(({ actions }) => actions.length > 0)
}

/** As built, but for the last ones of "全部". */
export function orderPoses<Pose>(poses: readonly Pose[], chip: string, idOf: (pose: Pose) => string): Pose[] {
  if (chip !== ALL_POSES) return [...poses]
  // The tail follows the order of the constant, not that of the poses: [shirt, x, eye-level-a]
  // becomes [x, eye-level-a, shirt]. Ids without a pose drop out.
  const tail = ALL_CHIP_TAIL.flatMap((id) => poses.filter((pose) => idOf(pose) === id))
  return [...poses.filter((pose) => !tail.includes(pose)), ...tail]
}
