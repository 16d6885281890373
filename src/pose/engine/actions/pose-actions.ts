/*
 * Joins official actions and scene presets, in that order, into one list with a lookup by id.
 */
import type { ActionDefinition } from './action-types'
import { defineActionList } from './define-action'
import { OFFICIAL_ACTIONS } from './official/official-actions'
import { SCENE_PRESETS } from './presets/scene-presets'

/** Everything that the two can do together. */
export const POSE_ACTIONS = defineActionList([...OFFICIAL_ACTIONS, ...SCENE_PRESETS])

/**
 * The first match wins; an unknown id gives null.
 */
export const findAction = (id: string): ActionDefinition | null =>
  POSE_ACTIONS.find((action) => action.id === id) ?? null
