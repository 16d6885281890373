/*
 * Maps the type name of an accessory to the function that builds it, so that a new kind of
 * accessory needs one more entry here.
 */
import { buildBicycles } from '../bicycle/bicycles'
import { buildSchoolUniforms } from '../uniform/school-uniforms'
import { buildWeddingDress } from '../wedding/wedding-dress'
import { buildWeddingJacket } from '../wedding/wedding-jacket'
import { buildWeddingVeil } from '../wedding/wedding-veil'
import type { AccessoryBuilder } from './accessory'
import { buildBlanket } from './blanket'
import { buildBoxAccessory } from './box'
import { buildHeightMarks } from './height-marks'
import { buildScarf } from './scarf'
import { buildShirt } from './shirt'
import { buildVoiceArrow } from './voice-arrow'

/**
 * A Map holds just the names entered here, whereas a plain object would also answer to inherited
 * ones such as 'toString'. Any other type gets undefined from get().
 */
export const ACCESSORY_BUILDERS: ReadonlyMap<string, AccessoryBuilder> = new Map<string, AccessoryBuilder>([
  ['scarf', buildScarf],
  ['shirt', buildShirt],
  ['box', buildBoxAccessory],
  ['voiceArrow', buildVoiceArrow],
  ['heightMarks', buildHeightMarks],
  ['blanket', buildBlanket],
  ['bicycles', buildBicycles],
  ['schoolUniforms', buildSchoolUniforms],
  ['weddingDress', buildWeddingDress],
  ['weddingVeil', buildWeddingVeil],
  ['weddingJacket', buildWeddingJacket],
])
