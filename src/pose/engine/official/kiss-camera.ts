import type { ActionCamera } from '../layout/action-records'

/** From the side, so that both faces are seen. */
export const KISS_CAMERA: ActionCamera = Object.freeze({
  direction: Object.freeze([0.52, 0.24, 1] as const),
  distanceScale: 1.06,
})
