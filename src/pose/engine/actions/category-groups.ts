/**
 * Lists the actions in groups, each with an id, a label and the ids of its actions. The list is
 * written by hand and frozen, and so are the groups and their id lists. Actions are named by plain
 * strings, so neither a misspelt id nor one that stands in two groups raises an error here. The
 * numbers in the labels follow the order of the list, so a group put in between means renumbering
 * those after it.
 */
export interface CategoryGroup {
  readonly id: string
  readonly label: string
  readonly actions: readonly string[]
}

/**
 * The rest parameter makes a new array for each call, so freezing it touches nothing the caller
 * holds. With no ids after the label the group would be empty, and still accepted.
 */
const group = (id: string, label: string, ...actions: string[]): CategoryGroup =>
  Object.freeze({ id, label, actions: Object.freeze(actions) })

/** Every action is in one group. A group's id isn't always the `category` of its actions. */
export const CATEGORY_GROUPS: readonly CategoryGroup[] = Object.freeze([
  group('eyeLevel', '01 目线差（第一人称）', 'scene-eye-level-a', 'scene-eye-level-b'),
  group('shirt', '02 他的衬衫', 'scene-shirt'),
  group('stroll', '03 散步约会', 'scene-stroll'),
  group('heightCompare', '04 3D身高比较', 'scene-height-compare'),
  group('hug', '05 拥抱', 'scene-hug-front', 'scene-hug-back', 'scene-hug-forehead'),
  group(
    'cuddle',
    '06 陪睡（躺动作_正式 + 背后抱）',
    'official-lying-side',
    'official-lying-hug',
    'scene-cuddle-back',
  ),
  group(
    'selfieOfficial',
    '07 双人自拍（自拍_正式）',
    'official-selfie',
    'official-selfie-b-right',
    'official-selfie-a-left',
    'official-selfie-a-right',
  ),
  group(
    'kissOfficial',
    '08 亲吻（亲吻_正式）',
    'official-kiss',
    'official-kiss-short',
    'official-kiss-waist',
    'official-kiss-embrace',
    'scene-bike-kiss',
    'scene-wedding-kiss',
  ),
  group('umbrella', '09 共伞', 'scene-umbrella'),
  group('photoBooth', '10 拍照亭', 'scene-photo-booth'),
  group('sitting', '11 坐着', 'scene-sitting', 'scene-sit-headpat'),
  group('kabedon', '12 壁咚', 'scene-kabedon'),
  group('homeDate', '13 在家约会', 'scene-home-date'),
  group('lapPillow', '14 膝枕', 'scene-lap-pillow'),
  group('scarf', '15 围巾', 'scene-scarf'),
  group('piggyback', '16 背', 'scene-piggyback'),
  group('putToBed', '17 哄睡', 'scene-put-to-bed'),
  group('bookshelf', '18 书架', 'scene-bookshelf'),
  group('princessCarry', '19 公主抱', 'scene-princess-carry'),
  group('box', '20 装箱', 'scene-box'),
  group('straddle', '21 跨坐', 'scene-straddle'),
  group('propose', '22 求婚', 'scene-propose-hand', 'scene-propose-ring'),
  group('shoulderRide', '23 肩车', 'scene-shoulder-ride'),
  group('handhold', '24 牵手', 'scene-handhold'),
  group('cheekCup', '25 捧脸', 'scene-cheek-cup'),
  group('chinLift', '26 抬下巴', 'scene-chin-lift'),
  group('koala', '27 考拉抱', 'scene-koala'),
  group('colorMat', '28 彩垫游戏', 'scene-color-mat', 'scene-color-mat-cover'),
  group('fourHands', '29 四手联弹', 'scene-four-hands'),
  group('free', '30 自由模式（自定义姿势）', 'scene-free'),
])
