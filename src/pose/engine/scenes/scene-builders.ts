import type { SceneBuilder } from './scene-environment'
import type { SceneId } from './scene-ids'
import { buildBookshelf } from './sets/bookshelf'
import { buildColorMat } from './sets/color-mat'
import { buildCounter } from './sets/counter'
import { buildBedroomFine, buildBedsideFine } from './sets/fine-bedroom'
import { buildLivingRoom } from './sets/living-room'
import { buildPhotoBooth } from './sets/photo-booth'
import { buildPiano } from './sets/piano'
import { buildBedroom, buildBedside } from './sets/plain-bedroom'
import { buildRain } from './sets/rain'
import { buildWall } from './sets/wall'

/** The studio is the bare stage. */
export const SCENE_BUILDERS: Readonly<Partial<Record<SceneId, SceneBuilder>>> = {
  bedroom: buildBedroom,
  bedside: buildBedside,
  bedroomFine: buildBedroomFine,
  bedsideFine: buildBedsideFine,
  wall: buildWall,
  booth: buildPhotoBooth,
  counter: buildCounter,
  living: buildLivingRoom,
  bookshelf: buildBookshelf,
  colormat: buildColorMat,
  rain: buildRain,
  piano: buildPiano,
}
