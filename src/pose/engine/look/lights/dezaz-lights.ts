/*
 * Adds two sets of lamps, one for the dezaz day and one for its night, and returns them so that
 * they can be changed later. The day's lamps go straight into the scene and its key casts from the
 * start. The night's share a hidden group, so a single visible flag switches them all, with an
 * ambient light and a camera fill besides.
 */
import { AmbientLight, type DirectionalLight, Group, type HemisphereLight, type Object3D } from 'three'
import { setUpKeyShadow } from './key-shadow'
import { addLamp, addSkyLight } from './lamps'

export interface DezazDayLights {
  readonly hemi: HemisphereLight
  readonly key: DirectionalLight
  readonly fill: DirectionalLight
  readonly rim: DirectionalLight
}

export interface DezazNightLights extends DezazDayLights {
  readonly group: Group
  readonly ambient: AmbientLight
  /** Goes with the camera, as does its aim. */
  readonly camFill: DirectionalLight
}

export function addDezazDayLights(scene: Object3D): DezazDayLights {
  const hemi = addSkyLight(scene, 0xffffff, 0xffefe2, 2.45)
  const key = addLamp(scene, 0xfff6e8, 2.3, [-2.2, 4.4, 3.8])
  key.castShadow = true
  // With soft shadows the radius of 10 is scaled to 3; otherwise the plain radius of 1 applies.
  setUpKeyShadow(key, { bias: -0.00032, normalBias: 0.018, radius: 10 }, 'dezaz')
  const fill = addLamp(scene, 0xfff1e4, 0.9, [3, 2.5, 2.5])
  const rim = addLamp(scene, 0xffffff, 1.6, [-1, 2.7, -2.8])
  return { hemi, key, fill, rim }
}

/** Hidden, and without shadows, until the night comes. */
export function addDezazNightLights(scene: Object3D): DezazNightLights {
  const group = new Group()
  group.name = 'dezaz-night-lights'
  group.visible = false
  scene.add(group)
  const hemi = addSkyLight(group, 0xfff3e8, 0x8a7d72, 1.45)
  const ambient = new AmbientLight(0xffe8d0, 0.34)
  group.add(ambient)
  const key = addLamp(group, 0xffe8c0, 1.8, [-1.9, 3.8, 3.7])
  // Prepares the shadow box without turning on castShadow, which is false by default in three.
  // Whoever shows the group must set it if the night's key is to cast.
  setUpKeyShadow(key, { bias: -0.00032, normalBias: 0.018, radius: 14 }, 'dezaz')
  const fill = addLamp(group, 0xfff0d4, 0.88, [3.1, 2.3, 2.4])
  const rim = addLamp(group, 0xffe6cc, 0.6, [-1.2, 3, -2.6])
  // Its target sits in the group too, so lamp and aim have to be moved in the same space.
  const camFill = addLamp(group, 0xffecd6, 1.2, [0.15, 1.7, 4.1])
  camFill.name = 'dezaz-night-cam-fill'
  return { group, hemi, key, fill, rim, ambient, camFill }
}
