/*
 * Puts a whole bicycle together from wheels, frame, saddle, drive train and stand, all in one
 * group whose y = 0 is the ground.
 */
import { Group } from 'three'
import { modelOnce } from '../model-once'
import { BICYCLE_DIMENSIONS } from './bicycle-dimensions'
import { bicycleMaterials } from './bicycle-materials'
import { addFrame } from './frame'
import { addDriveTrain, addKickstand, addSaddle } from './saddle-and-drive'
import { buildWheel, TREAD_RADIUS } from './wheel'

export interface BicycleOptions {
  readonly color?: string
  readonly kickstandSide?: 1 | -1
}

/**
 * The key holds both inputs of the builder; an option that changes the model must join it, or two
 * different bicycles would share a key.
 */
export const buildBicycle = ({ color = '#2A2D32', kickstandSide = -1 }: BicycleOptions = {}): Group =>
  modelOnce(`bicycle ${color} ${kickstandSide}`, () => modelBicycle(color, kickstandSide))

function modelBicycle(color: string, kickstandSide: 1 | -1): Group {
  const bicycle = new Group()
  const materials = bicycleMaterials(color)
  const { wheelR, wheelbase } = BICYCLE_DIMENSIONS
  for (const end of [-1, 1]) {
    const wheel = buildWheel(materials)
    wheel.position.set(0, wheelR, (end * wheelbase) / 2)
    // A wheel is built with its axle along z, so a quarter turn lays the axle across the bicycle.
    wheel.rotation.y = Math.PI / 2
    // Tread blocks reach 0.351, so the factor 0.32 / 0.351 ≈ 0.912 brings them down to the ground.
    wheel.scale.setScalar(wheelR / TREAD_RADIUS)
    bicycle.add(wheel)
  }
  addFrame(bicycle, materials)
  addSaddle(bicycle, materials)
  addDriveTrain(bicycle, materials)
  addKickstand(bicycle, materials, kickstandSide)
  return bicycle
}
