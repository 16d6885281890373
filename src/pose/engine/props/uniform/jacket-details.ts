/*
 * Makes the small pieces that lie on a jacket: collar, zip, collar rim and back marks. Each
 * builder takes a frame from `torsoFrame`, adds its parts in the torso's own measures and returns
 * the frame for the caller to place in the scene. Where `radial` is asked for, it must be the
 * factor by which the jacket was widened, or the pieces sink into the cloth or float off it.
 */
import { BoxGeometry, CylinderGeometry, type Group, type Material, Matrix4, TorusGeometry } from 'three'
import { castsShadow } from '../../figures/casts-shadow'
import type { Figure } from '../../figures/figure'
import { torsoFrame } from '../accessories/torso-frame'
import { addPart } from '../parts'
import { roundedBox } from '../rounded-box'

/** Half a torso's depth. */
const CHEST_Z = 0.05

export function buildCollarAndZip(
  figure: Figure,
  { collarMat, zipMat, radial }: { collarMat: Material; zipMat: Material; radial: number },
): Group {
  const frame = torsoFrame(figure)
  // Just outside the cloth: with a factor of 1.055 it is 0.05275 + 0.0015 = 0.05425.
  const front = CHEST_Z * radial + 0.0015
  castsShadow(
    addPart(frame, new CylinderGeometry(0.04, 0.044, 0.032, 24, 1, true), collarMat, {
      at: [0, 0.282, 0.002],
    }),
  )
  castsShadow(addPart(frame, roundedBox(0.005, 0.348, 0.004, 1, 0.0016), zipMat, { at: [0, 0.094, front] }))
  castsShadow(
    addPart(frame, roundedBox(0.009, 0.011, 0.0055, 1, 0.0018), zipMat, {
      at: [0, 0.258, front + 0.002],
    }),
  )
  return frame
}

export function buildCollarRim(figure: Figure, { rimMat }: { rimMat: Material }): Group {
  const frame = torsoFrame(figure)
  // Lies at the upper edge of the collar, 0.282 + 0.016 = 0.298. A torus stands upright by
  // default, so a quarter turn lays it flat.
  castsShadow(
    addPart(frame, new TorusGeometry(0.042, 0.0026, 8, 24), rimMat, {
      at: [0, 0.298, 0.002],
      turn: [Math.PI / 2, 0, 0],
    }),
  )
  return frame
}

/**
 * Shifts x by 0.4 of y, so a bar 0.048 high leans 0.0192 aside at its top.
 */
const LEANING = new Matrix4().makeShear(0, 0, 0.4, 0, 0, 0)

/** Three slanted bars across the back. */
export function buildChestMarks(
  figure: Figure,
  { markMat, radial }: { markMat: Material; radial: number },
): Group {
  const frame = torsoFrame(figure)
  ;[0.023, 0.035, 0.048].forEach((height, index) => {
    // Lifting the bar onto y 0 before the shear keeps its foot in place, so the three bars start
    // on one line whatever their heights.
    const bar = new BoxGeometry(0.0165, height, 0.0042).translate(0, height / 2, 0).applyMatrix4(LEANING)
    castsShadow(
      addPart(frame, bar, markMat, { at: [0.024 * (index - 1), 0.172, -(CHEST_Z * radial + 0.003)] }),
    )
  })
  return frame
}
