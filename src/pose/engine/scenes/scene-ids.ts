/** The sets an action may name. */
export const SCENE_IDS = [
  'studio',
  'bedroom',
  'bedside',
  'wall',
  'booth',
  'counter',
  'living',
  'bookshelf',
  'colormat',
  'rain',
  'piano',
  'bedroomFine',
  'bedsideFine',
] as const

export type SceneId = (typeof SCENE_IDS)[number]

const BED_ANCHORS = ['bed.center', 'bed.head', 'bed.foot', 'bed.pillow'] as const
const CENTER_ANCHOR = ['center'] as const

/** The points of each set that an action may rest on or reach for. */
export const SCENE_ANCHOR_NAMES: Readonly<Record<SceneId, readonly string[]>> = Object.freeze({
  studio: CENTER_ANCHOR,
  bedroom: BED_ANCHORS,
  bedside: BED_ANCHORS,
  wall: CENTER_ANCHOR,
  booth: CENTER_ANCHOR,
  counter: CENTER_ANCHOR,
  living: CENTER_ANCHOR,
  bookshelf: CENTER_ANCHOR,
  colormat: CENTER_ANCHOR,
  rain: CENTER_ANCHOR,
  piano: CENTER_ANCHOR,
  bedroomFine: BED_ANCHORS,
  bedsideFine: BED_ANCHORS,
})

export function isSceneId(id: unknown): id is SceneId {
  return (SCENE_IDS as readonly unknown[]).includes(id)
}
