/** Fractions of the height, measured from the floor below the body. */
export const FIGURE_PROPORTIONS = Object.freeze({
  headRadius: 0.092,
  headPivotY: 0.8,
  /** The head's centre above its pivot. */
  headLocalY: 0.105,
  /** Half a shoulder's width, before the person's own scale. */
  shoulderX: 0.102,
  shoulderY: 0.72,
  armRadius: 0.0245,
  handRadius: 0.0335,
  hipX: 0.053,
  hipY: 0.52,
  ankleY: 0.044,
})

/** The torso turns about a point this far above the hip. */
export const TORSO_PIVOT_ABOVE_HIP = 0.048
export const THIGH_LENGTH = 0.238
export const SHIN_LENGTH = 0.236
/** Shoulder to wrist. */
export const ARM_LENGTH = 0.28

export const HEIGHT_RANGE_CM = Object.freeze({ min: 140, max: 200, step: 1 })

export interface PoseSettings {
  /** Centimetres. */
  readonly heightA: number
  readonly heightB: number
  readonly colorA: string
  readonly colorB: string
}

export const DEFAULT_POSE_SETTINGS: PoseSettings = Object.freeze({
  heightA: 165,
  heightB: 185,
  colorA: '#91a7bd',
  colorB: '#d6b1ba',
})
