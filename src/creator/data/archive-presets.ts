/** Ready values under one heading, each with its glyph. */
export interface PresetGroup {
  /**
   * Unique only within its own list: 'common' heads a group of occupations and one of hobbies.
   */
  key: string
  label: string
  /**
   * The icon is kept with its prefix, so 跑步 has 'ph-person-simple-run'.
   */
  items: readonly { value: string; icon: string }[]
}

/**
 * Entries are parted by any white space, so line breaks and indentation in the lists below have no
 * effect. For the same reason a value can't contain a space, and a colon would end it early.
 */
const group = (key: string, label: string, items: string): PresetGroup => ({
  key,
  label,
  items: items
    .trim()
    .split(/\s+/)
    .map((item) => {
      // '学生:student' gives the value 学生 and the icon 'ph-student'. The empty defaults keep both
      // parts strings; an entry without a colon would end up with the bare prefix.
      const [value = '', glyph = ''] = item.split(':')
      return { value, icon: `ph-${glyph}` }
    }),
})

/**
 * The order of groups and of items within them is kept by presetValues. A new value here also gets
 * its icon into the shared map without further work.
 */
export const OCCUPATION_PRESET_GROUPS: readonly PresetGroup[] = [
  group(
    'common',
    '常见',
    `学生:student 教师:chalkboard-teacher 医生:stethoscope 设计师:pen-nib 程序员:code 艺人:microphone-stage
    研究员:flask 自由职业:laptop`,
  ),
  group(
    'create',
    '创作',
    `插画师:paint-brush 摄影师:camera 作家:book-open-text 编剧:scroll 音乐人:music-notes 导演:film-slate
    建筑师:compass-tool 主播:broadcast 偶像:star 练习生:microphone-stage 演员:mask-happy 歌手:microphone
    模特:coat-hanger 乐队主唱:guitar 制作人:faders 教授:graduation-cap 声优:waveform 魔术师:magic-wand
    占卜师:moon-stars`,
  ),
  group(
    'care',
    '医护',
    '护士:first-aid-kit 心理咨询师:chat-centered-dots 药剂师:pill 兽医:paw-print 牙医:tooth',
  ),
  group(
    'tech',
    '科技',
    `产品经理:kanban 工程师:gear 数据分析师:chart-bar 游戏策划:game-controller 飞行员:airplane-tilt
    赛车手:flag-checkered 电竞选手:game-controller`,
  ),
  group(
    'business',
    '商业',
    `律师:scales 金融分析师:chart-line-up 创业者:rocket-launch 销售:handshake 记者:newspaper 集团总裁:buildings
    财团继承人:crown 集团掌门人:buildings 金融精英:chart-line-up 投资人:coins 家族话事人:crown`,
  ),
  group(
    'service',
    '生活',
    `咖啡师:coffee 甜点师:cake 甜品师:cake 厨师:chef-hat 花店老板:flower 书店店员:books 健身教练:barbell
    警察:police-car 消防员:fire-extinguisher 保镖:shield 管家:key 调酒师:martini 书店老板:books`,
  ),
  group('special', '特殊', '特工:detective 吸血鬼:drop'),
]

export const HOBBY_PRESET_GROUPS: readonly PresetGroup[] = [
  group(
    'stage',
    '舞台',
    '唱歌:microphone-stage 跳舞:music-notes 作曲:music-notes-plus 看演唱会:ticket 追星:star 读剧本:scroll',
  ),
  group(
    'common',
    '常见',
    `音乐:headphones 电影:film-strip 阅读:book-open 游戏:game-controller 运动:sneaker-move 旅行:suitcase-rolling
    摄影:camera 美食:fork-knife 绘画:paint-brush 舞蹈:music-notes 宠物:paw-print 手作:scissors`,
  ),
  group(
    'sport',
    '运动',
    `跑步:person-simple-run 游泳:person-simple-swim 篮球:basketball 滑板:sneaker 登山:mountains 骑行:bicycle
    网球:tennis-ball 健身:barbell 徒步:person-simple-hike 滑雪:person-simple-ski 攀岩:mountains
    赛车:flag-checkered`,
  ),
  group(
    'art',
    '文艺',
    `弹吉他:guitar 钢琴:piano-keys 写诗:feather 看展:frame-corners 话剧:mask-happy 书法:pen-nib
    胶片摄影:film-strip 看电影:popcorn 听音乐:headphones 写小说:note-pencil 手账:notebook`,
  ),
  group(
    'life',
    '生活',
    `做饭:cooking-pot 咖啡:coffee 养花:potted-plant 逛菜市场:basket 露营:tent 钓鱼:fish 收集唱片:vinyl-record
    手冲咖啡:coffee 调酒:martini 烘焙:bread 探店:storefront 养猫:cat 养狗:dog`,
  ),
  group(
    'play',
    '游戏动漫',
    `主机游戏:game-controller 桌游:dice-five 看动漫:television 拼乐高:cube 剧本杀:detective 电竞:trophy
    密室逃脱:lock-key`,
  ),
  group('craft', '手作', '拼豆:grid-nine 毛线钩织:yarn 陶艺:hand'),
]

/**
 * Flattens the groups into one list in their order; a value that stood in two groups would appear
 * twice.
 */
export const presetValues = (groups: readonly PresetGroup[]): string[] =>
  groups.flatMap(({ items }) => items.map(({ value }) => value))

/**
 * One map serves both lists and is built once, when the module loads. Hobbies come last, so their
 * icon would win for a value that is also an occupation.
 */
const ICONS = new Map(
  [...OCCUPATION_PRESET_GROUPS, ...HOBBY_PRESET_GROUPS].flatMap(({ items }) =>
    items.map(({ value, icon }) => [value, icon]),
  ),
)

/**
 * The match is exact, so text that isn't a preset, such as something the user typed, gets the
 * caller's fallback.
 */
export const presetIcon = (value: string, otherwise: string): string => ICONS.get(value) ?? otherwise
