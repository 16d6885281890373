/*
 * Adds the saddle, the chain side and the stand to a bicycle that is passed in, changing that
 * group and returning nothing. Rods go through the frame's tube helper, and the remaining pieces
 * are placed directly in the bicycle's axes, except the saddle pads.
 */
import { CylinderGeometry, Group, TorusGeometry } from 'three'
import { RoundedBoxGeometry } from 'three/addons/geometries/RoundedBoxGeometry.js'
import { castsShadow } from '../../figures/casts-shadow'
import type { Triple } from '../../geometry/triple'
import { addPart } from '../parts'
import type { BicycleMaterials } from './bicycle-materials'
import { addTube } from './frame'

const SADDLE_TILT = -0.12

export function addSaddle(bicycle: Group, { saddle }: BicycleMaterials): void {
  // Both pads hang in one group, so they tilt together about the saddle point and their own places
  // stay relative to it.
  const seat = new Group()
  seat.position.set(0, 1.004, -0.28)
  // A negative turn about x raises the +z end, the one towards the handlebar.
  seat.rotation.x = SADDLE_TILT
  bicycle.add(seat)
  castsShadow(addPart(seat, new RoundedBoxGeometry(0.08, 0.024, 0.09, 3, 0.01), saddle, { at: [0, 0, 0.01] }))
  castsShadow(
    addPart(seat, new RoundedBoxGeometry(0.042, 0.018, 0.072, 3, 0.008), saddle, { at: [0, 0.001, -0.056] }),
  )
}

/** Chain, cranks and sprockets, on the +x side. */
export function addDriveTrain(bicycle: Group, materials: BicycleMaterials): void {
  const { bright, dark } = materials
  // A torus lies in the xy plane; the quarter turn about y stands it in the plane of the chain.
  const ring = (radius: number, tube: number, sides: number, at: Triple) =>
    addPart(bicycle, new TorusGeometry(radius, tube, 6, sides), bright, { at, turn: [0, Math.PI / 2, 0] })
  const crank: Triple = [0.032, 0.285, -0.05]
  ring(0.068, 0.005, 22, crank)
  addPart(bicycle, new CylinderGeometry(0.05, 0.05, 0.005, 24), dark, {
    at: crank,
    turn: [0, 0, Math.PI / 2],
  })
  addTube(bicycle, materials, ['bright', crank, [0.032, 0.18, -0.03], 0.007, 0.006])
  addTube(bicycle, materials, ['bright', crank, [0.032, 0.385, -0.075], 0.007, 0.006])
  castsShadow(
    addPart(bicycle, new RoundedBoxGeometry(0.055, 0.012, 0.028, 2, 0.004), dark, {
      at: [0.048, 0.18, -0.03],
    }),
  )
  // Centred on the rear axle, at wheel radius height and half the wheelbase back.
  ring(0.03, 0.004, 16, [0.034, 0.32, -0.54])
  // Each chain run meets a sprocket at 0.9 of its radius from the centre: 0.285 ± 0.0612 in front,
  // 0.32 ± 0.027 behind.
  addTube(bicycle, materials, ['dark', [0.034, 0.3462, -0.044], [0.034, 0.347, -0.534], 0.0034])
  addTube(bicycle, materials, ['dark', [0.034, 0.2238, -0.044], [0.034, 0.293, -0.534], 0.0034])
}

export function addKickstand(bicycle: Group, materials: BicycleMaterials, side: 1 | -1): void {
  addTube(bicycle, materials, ['dark', [0.018, 0.27, -0.02], [0.095, 0.016, -0.03], 0.007, 0.0075], side)
  // The foot doesn't pass through the tube helper, so its x is mirrored here; its underside is at
  // y = 0.006.
  castsShadow(
    addPart(bicycle, new RoundedBoxGeometry(0.022, 0.008, 0.036, 2, 0.003), materials.dark, {
      at: [0.095 * side, 0.01, -0.03],
    }),
  )
}
