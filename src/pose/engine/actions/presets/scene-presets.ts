/*
 * Gathers the scenes of the neighbouring modules into one list of actions. Importing this module
 * loads them all, so their definitions are built before the list is. A scene takes part only if it
 * is both imported and entered below; the import alone does not add it.
 */
import type { ActionDefinition } from '../action-types'
import { sceneBikeKiss } from './bike-kiss'
import { sceneBookshelf } from './bookshelf'
import { sceneBox } from './box'
import { sceneCheekCup } from './cheek-cup'
import { sceneChinLift } from './chin-lift'
import { sceneColorMat, sceneColorMatCover } from './color-mat'
import { sceneCuddleBack } from './cuddle-back'
import { sceneEyeLevelA, sceneEyeLevelB } from './eye-level'
import { sceneFourHands } from './four-hands'
import { sceneFree } from './free'
import { sceneHandhold } from './handhold'
import { sceneHeightCompare } from './height-compare'
import { sceneHomeDate } from './home-date'
import { sceneHugBack } from './hug-back'
import { sceneHugForehead } from './hug-forehead'
import { sceneHugFront } from './hug-front'
import { sceneKabedon } from './kabedon'
import { sceneKoala } from './koala'
import { sceneLapPillow } from './lap-pillow'
import { scenePhotoBooth } from './photo-booth'
import { scenePiggyback } from './piggyback'
import { scenePrincessCarry } from './princess-carry'
import { sceneProposeHand, sceneProposeRing } from './propose'
import { scenePutToBed } from './put-to-bed'
import { sceneScarf } from './scarf'
import { sceneShirt } from './shirt'
import { sceneShoulderRide } from './shoulder-ride'
import { sceneSitHeadpat } from './sit-headpat'
import { sceneSitting } from './sitting'
import { sceneStraddle } from './straddle'
import { sceneStroll } from './stroll'
import { sceneUmbrella } from './umbrella'
import { sceneWeddingKiss } from './wedding-kiss'

/**
 * The order is set by hand and differs from that of the imports, with related scenes such as the
 * two eye levels, the two proposals and the two colour mats next to each other and the free one
 * last. Nothing here sorts the entries or checks for duplicate ids, so a scene entered twice stays
 * in twice. `readonly` stops changes through this type when compiling, but does not freeze the
 * array.
 */
export const SCENE_PRESETS: readonly ActionDefinition[] = [
  sceneEyeLevelA,
  sceneEyeLevelB,
  sceneShirt,
  sceneStroll,
  sceneHeightCompare,
  sceneHugFront,
  sceneHugBack,
  sceneHugForehead,
  sceneCuddleBack,
  sceneUmbrella,
  scenePhotoBooth,
  sceneSitting,
  sceneSitHeadpat,
  sceneKabedon,
  sceneHomeDate,
  sceneLapPillow,
  sceneScarf,
  scenePiggyback,
  scenePutToBed,
  sceneBookshelf,
  scenePrincessCarry,
  sceneBox,
  sceneStraddle,
  sceneProposeHand,
  sceneProposeRing,
  sceneShoulderRide,
  sceneHandhold,
  sceneCheekCup,
  sceneChinLift,
  sceneKoala,
  sceneColorMat,
  sceneColorMatCover,
  sceneFourHands,
  sceneBikeKiss,
  sceneWeddingKiss,
  sceneFree,
]
