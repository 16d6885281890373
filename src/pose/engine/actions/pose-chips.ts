/**
 * Sorts actions under the chips of the pose picker. The tuple fixes the chip names and their
 * order, the frozen record maps an action's id to one of them, and chipOfAction reads that record.
 * Its keys are plain strings, so the compiler doesn't notice a new action without an entry; such
 * an action simply has no chip.
 */
export const POSE_CHIPS = Object.freeze(['自拍', '亲吻', '拥抱', '躺姿', '坐姿', '靠近', '其他'] as const)

export type PoseChip = (typeof POSE_CHIPS)[number]

/** Free mode and the second game on the mat have no card of their own. */
export const ACTION_CHIP: Readonly<Record<string, PoseChip>> = Object.freeze({
  'official-selfie': '自拍',
  'official-selfie-b-right': '自拍',
  'official-selfie-a-left': '自拍',
  'official-selfie-a-right': '自拍',
  'scene-photo-booth': '自拍',
  'official-kiss': '亲吻',
  'official-kiss-short': '亲吻',
  'official-kiss-waist': '亲吻',
  'official-kiss-embrace': '亲吻',
  'scene-bike-kiss': '亲吻',
  'scene-wedding-kiss': '亲吻',
  'scene-hug-front': '拥抱',
  'scene-hug-back': '拥抱',
  'scene-hug-forehead': '拥抱',
  'scene-koala': '拥抱',
  'scene-princess-carry': '拥抱',
  'scene-piggyback': '拥抱',
  'scene-shoulder-ride': '拥抱',
  'official-lying-side': '躺姿',
  'official-lying-hug': '躺姿',
  'scene-cuddle-back': '躺姿',
  'scene-put-to-bed': '躺姿',
  'scene-lap-pillow': '躺姿',
  'scene-sitting': '坐姿',
  'scene-sit-headpat': '坐姿',
  'scene-home-date': '坐姿',
  'scene-straddle': '坐姿',
  'scene-four-hands': '坐姿',
  'scene-box': '坐姿',
  'scene-eye-level-a': '靠近',
  'scene-eye-level-b': '靠近',
  'scene-height-compare': '靠近',
  'scene-kabedon': '靠近',
  'scene-handhold': '靠近',
  'scene-cheek-cup': '靠近',
  'scene-chin-lift': '靠近',
  'scene-propose-hand': '靠近',
  'scene-propose-ring': '靠近',
  'scene-shirt': '其他',
  'scene-stroll': '其他',
  'scene-umbrella': '其他',
  'scene-scarf': '其他',
  'scene-bookshelf': '其他',
  'scene-color-mat': '其他',
})

/**
 * The own-key check keeps an id such as 'constructor' from finding a member inherited from
 * Object.prototype. Ids without an entry give undefined.
 */
export const chipOfAction = (id: string): PoseChip | undefined =>
  Object.hasOwn(ACTION_CHIP, id) ? ACTION_CHIP[id] : undefined
