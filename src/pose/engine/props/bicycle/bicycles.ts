/*
 * Places one bicycle for each entry of the accessory's bikes option; anything but an array gives
 * an empty group.
 */
import { Group } from 'three'
import { type AccessoryContext, colorOption, numberOption } from '../accessories/accessory'
import { buildBicycle } from './bicycle'

/** Each leans away from the middle. */
export function buildBicycles({ options }: Pick<AccessoryContext, 'options'>): Group {
  const group = new Group()
  const bikes: readonly Readonly<Record<string, unknown>>[] = Array.isArray(options.bikes)
    ? options.bikes
    : []
  for (const bike of bikes) {
    const x = numberOption(bike.x, 0)
    // The stand goes to the outer side in the bicycle's own axes, before yaw: x = -0.5 gives -1,
    // while 0 gives 1.
    const bicycle = buildBicycle({ color: colorOption(bike, '#2A2D32'), kickstandSide: x < 0 ? -1 : 1 })
    bicycle.position.set(x, 0, numberOption(bike.z, 0))
    bicycle.rotation.y = numberOption(bike.yaw, 0)
    group.add(bicycle)
  }
  return group
}
