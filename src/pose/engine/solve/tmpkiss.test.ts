/*
 * Poses a couple of heights 165 and 185 in one kiss variant and prints the arms left in the rig.
 * Without assertions it fails only on an exception or after ten minutes.
 */
import { it } from 'vitest'
import { createFigureMaterials } from '../figures/figure-materials'
import { DEFAULT_POSE_SETTINGS } from '../figures/proportions'
import { createPoseState } from './solve-pose'
import { applyOfficialKissPose } from './solve-kiss'
import { OFFICIAL_KISS_VARIANTS } from '../official/kiss-variants'
const materials = createFigureMaterials(DEFAULT_POSE_SETTINGS)
it('x', () => {
  const s = createPoseState({ heightA: 165, heightB: 185 }, materials)
    applyOfficialKissPose(s, OFFICIAL_KISS_VARIANTS['official-kiss-waist'])
    console.log(s.rig.officialKiss?.wrapArms, s.rig.constructedArms)
}, 600000)
