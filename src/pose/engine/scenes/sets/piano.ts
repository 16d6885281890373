/*
 * Calls the part builders in turn with one shared set of materials; a new part can join the list
 * if it takes the same two arguments.
 */
import type { SceneBuilder } from '../scene-environment'
import { addKeyboard } from './piano/keyboard'
import { addCase, addLid, addMusicDesk } from './piano/piano-case'
import { addBench, addLegs, addPedals } from './piano/piano-feet'
import { pianoMaterials } from './piano/piano-materials'

/** A grand piano with a bench for two. */
export const buildPiano: SceneBuilder = (root) => {
  const materials = pianoMaterials()
  for (const add of [addCase, addKeyboard, addMusicDesk, addLid, addLegs, addPedals, addBench])
    add(root, materials)
}
