/** Metres. A bicycle looks towards +z and stands between its two wheels. */
export const BICYCLE_DIMENSIONS = Object.freeze({
  wheelR: 0.32,
  wheelbase: 1.08,
  handleY: 1.05,
  handleZ: 0.48,
  /** From the middle of the handlebar to each hand. */
  handleHalf: 0.21,
  saddleY: 0.99,
  saddleZ: -0.28,
})
