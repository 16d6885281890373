import { type BufferGeometry, MathUtils, Vector3 } from 'three'
import { surfaceThrough } from '../../geometry/surface'
import { superellipsePoint } from '../accessories/superellipse-point'

/** Height and radius from the waist up, in fractions of the wearer's height. */
const PROFILE = [
  [-0.068, 0.1],
  [-0.034, 0.097],
  [-0.008, 0.096],
  [0.028, 0.098],
  [0.065, 0.1],
  [0.105, 0.104],
  [0.145, 0.106],
  [0.175, 0.103],
  [0.208, 0.1],
] as const

const ROWS = 17
const COLUMNS = 49

/** The neckline dips a little beside the middle, where the camera of the wedding stands. */
export const NECKLINE_TURN = 0.62

/** The same angle between -π and π. */
export const wrapAngle = (angle: number): number =>
  MathUtils.euclideanModulo(angle + Math.PI, 2 * Math.PI) - Math.PI

const bell = (value: number, width: number): number => Math.exp(-((value / width) ** 2))

/** In the torso frame. `userData.topEdge` holds the points of the neckline. */
export function buildBodiceGeometry(): BufferGeometry {
  const topEdge: Vector3[] = []
  const bodice = surfaceThrough({ rows: ROWS, columns: COLUMNS, closed: true }, (row, column) => {
    const point = bodicePoint(row / (ROWS - 1), (2 * Math.PI * column) / (COLUMNS - 1))
    if (row === ROWS - 1) topEdge.push(point)
    return point
  })
  bodice.userData.topEdge = topEdge
  return bodice
}

function bodicePoint(up: number, angle: number): Vector3 {
  const place = up * (PROFILE.length - 1)
  const below = Math.min(Math.floor(place), PROFILE.length - 2)
  const [height, radius] = [0, 1].map((of) =>
    MathUtils.lerp(PROFILE[below][of], PROFILE[below + 1][of], place - below),
  )
  const fromMiddle = wrapAngle(angle + NECKLINE_TURN)
  const facing = Math.max(0, Math.cos(fromMiddle))
  const front = Math.max(0, Math.cos(angle))
  const back = Math.max(0, -Math.cos(angle))
  const bumps = Math.max(bell(fromMiddle - 0.9, 0.48), bell(fromMiddle + 0.9, 0.48))
  const dip = bell(fromMiddle, 0.38)
  const upper = Math.max(0, (up - 0.4) / 0.6)
  const bust = bell(up - 0.68, 0.22)

  const rise = upper * (0.062 * bumps - 0.118 * dip * Math.max(facing, 0.15) + 0.022 * back)
  const around = radius - 0.026 * upper * dip * facing
  const { x, z } = superellipsePoint(angle, around, 0.66 * around)
  return new Vector3(x, height + rise, z + 0.008 * front * bust)
}
