export const ACTION_SOLVERS = ['phone', 'lying', 'kiss', 'scenario'] as const
export type ActionSolver = (typeof ACTION_SOLVERS)[number]

/** Whether overlapping bodies are pushed apart, or the overlap is only measured. */
export const COLLISION_BODY_MODES = ['resolve', 'measure'] as const
export type CollisionBodyMode = (typeof COLLISION_BODY_MODES)[number]

export const ARM_TARGET_KINDS = ['torso', 'head', 'scene', 'pair'] as const
export const SUPPORT_KINDS = ['floor', 'person', 'scene'] as const
