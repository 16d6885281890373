/**
 * Picks a sign for a place from the words in its name and description, and turns a sign into icon
 * classes. The rules are tried from top to bottom, so their order decides when a text fits several
 * groups: '海边的咖啡馆' has words of both tree and coffee, and coffee comes first. Without a match the
 * sign is map-pin.
 */
type SceneIconKey =
  | 'coffee'
  | 'house'
  | 'tree'
  | 'cloud-rain'
  | 'moon'
  | 'airplane-tilt'
  | 'book-open'
  | 'barbell'
  | 'buildings'
  | 'heart'
  | 'map-pin'
  | 'sparkle'

/** The first group that has a word of the place gives its sign. */
export const SCENE_ICON_RULES: readonly (readonly [SceneIconKey, readonly string[]])[] = [
  [
    'coffee',
    [
      '咖啡',
      '咖啡馆',
      '餐厅',
      '饭店',
      '火锅',
      '烧烤',
      '酒吧',
      '酒馆',
      '奶茶',
      '食堂',
      '吃饭',
      '用餐',
      '下午茶',
    ],
  ],
  ['house', ['家里', '在家', '卧室', '沙发', '公寓', '我家', '你家', '宿舍']],
  ['tree', ['公园', '海边', '沙滩', '山上', '湖边', '露营', '散步', '户外', '郊外', '草地']],
  ['cloud-rain', ['下雨', '雨夜', '暴雨', '雨天', '淋雨']],
  ['moon', ['夜晚', '晚上', '深夜', '天台', '月光', '夜色', '午夜']],
  ['airplane-tilt', ['机场', '车站', '火车', '高铁', '飞机', '酒店', '旅行', '旅途', '出差']],
  ['book-open', ['学校', '图书馆', '教室', '自习', '校园', '大学']],
  ['barbell', ['健身', '球场', '跑步', '游泳', '运动', '瑜伽']],
  ['buildings', ['公司', '办公室', '会议室', '写字楼', '上班']],
  ['heart', ['约会', '求婚', '生日', '纪念日', '情人节', '浪漫']],
]

/**
 * No rule gives map-pin or sparkle, so they are added by hand; a key outside this set is shown as
 * map-pin.
 */
const KNOWN = new Set<string>([...SCENE_ICON_RULES.map(([key]) => key), 'map-pin', 'sparkle'])

export function sceneIconKey(name?: string | null, description?: string | null): SceneIconKey {
  // Blank parts drop out, and the space keeps a word from matching across the end of the name and
  // the start of the description.
  const text = [name, description]
    .map((part) => part?.trim())
    .filter(Boolean)
    .join(' ')
  return SCENE_ICON_RULES.find(([, words]) => words.some((word) => text.includes(word)))?.[0] ?? 'map-pin'
}

export const sceneIconClassOfKey = (key: string): string => `ph-bold ph-${KNOWN.has(key) ? key : 'map-pin'}`

export const sceneIconClass = (name?: string | null, description?: string | null): string =>
  sceneIconClassOfKey(sceneIconKey(name, description))
