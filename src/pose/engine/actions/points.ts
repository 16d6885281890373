import { Vector3 } from 'three'
import type { Triple } from '../geometry/triple'

export const vec3 = (x: number, y: number, z = 0): Vector3 => new Vector3(x, y, z)

export const toTriple = (point: Vector3 | Triple): Triple =>
  point instanceof Vector3 ? [point.x, point.y, point.z] : point

/** Where somebody with this heading looks, and where their left hand lies. */
export const forwardOf = (yaw: number): Vector3 => new Vector3(Math.sin(yaw), 0, Math.cos(yaw))
export const leftwardOf = (yaw: number): Vector3 => new Vector3(Math.cos(yaw), 0, -Math.sin(yaw))
