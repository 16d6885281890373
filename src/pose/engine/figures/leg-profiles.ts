import { FIGURE_PROPORTIONS } from './proportions'

type Profile = readonly (readonly [number, number])[]

export const STANDING_LEG_LENGTH = FIGURE_PROPORTIONS.hipY - FIGURE_PROPORTIONS.ankleY

/** Radius at a height above the ankle. */
export const STANDING_LEG_PROFILE: Profile = [
  [0.03, 0],
  [0.032, 0.035],
  [0.034, 0.12],
  [0.035, 0.17],
  [0.032, 0.2],
  [0.036, 0.245],
  [0.041, 0.3],
  [0.044, 0.78 * STANDING_LEG_LENGTH],
  [0.048, STANDING_LEG_LENGTH],
  // Within the body the leg closes like a dome: no edge shows beside the hip.
  [0.0472, STANDING_LEG_LENGTH + 0.009],
  [0.0445, STANDING_LEG_LENGTH + 0.018],
  [0.0395, STANDING_LEG_LENGTH + 0.027],
  [0.0305, STANDING_LEG_LENGTH + 0.036],
  [0.0175, STANDING_LEG_LENGTH + 0.043],
  [0, STANDING_LEG_LENGTH + 0.046],
]

/** Fraction of a bent leg's length from the hip, and the radius there. */
export const LEG_TUBE_PROFILE: Profile = [
  [0, 0.044],
  [0.12, 0.041],
  [0.35, 0.035],
  [0.48, 0.031],
  [0.55, 0.031],
  [0.7, 0.033],
  [0.88, 0.028],
  [1, 0.018],
]
