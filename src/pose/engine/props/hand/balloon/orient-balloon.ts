/*
 * Moves the parts of a built balloon sideways and replaces its string to fit; a prop without
 * balloon parts is left alone.
 */
import { type Object3D, Vector3 } from 'three'
import { type BalloonParts, balloonStringGeometry } from './balloon'

const UP = new Vector3(0, 1, 0)
const LEAN = 0.16
const SHORTEST_STRING = 0.4

/** Leans the balloon away from the couple; `outward` is level. */
export function orientBalloon(prop: Object3D, { outward }: { readonly outward?: Vector3 }): void {
  const parts: BalloonParts | undefined = prop.userData.balloon
  if (!parts) return
  // A missing or nearly zero direction can't be normalised usefully, so +z stands in.
  const away = outward && outward.lengthSq() > 1e-8 ? outward.clone().normalize() : new Vector3(0, 0, 1)
  const { string, balloon, knot, highlight } = parts
  balloon.position.set(LEAN * away.x, 0.68, LEAN * away.z)
  knot.position.set(0.136 * away.x, 0.54, 0.136 * away.z)
  highlight.position.set(LEAN * away.x - 0.045, 0.72, LEAN * away.z + 0.065)
  // Three.js doesn't free a replaced geometry's GPU buffers by itself.
  string.geometry.dispose()
  string.geometry = balloonStringGeometry(Math.max(SHORTEST_STRING, balloon.position.length()))
  string.position.copy(balloon.position).multiplyScalar(0.5)
  // The string is modelled along y, so it is turned from there.
  string.quaternion.setFromUnitVectors(UP, balloon.position.clone().normalize())
}
