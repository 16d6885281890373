/*
 * Defines the form fields from which the persona and character templates are built. Small builders
 * spread the common defaults first and then set what differs, and the finished fields are gathered
 * into two lists. Gender, MBTI and occupation are the same objects in both, so changing one
 * changes both forms. The keys are the names under which values sit in a structured profile, so
 * checks and saved profiles depend on them.
 */
import { RELATIONSHIP_PRESETS } from '../../src/characters/data/relationships'
import { DEFAULT_DETAILED_SETTING_CATALOG } from '../../src/creator/data/default-detailed-settings'
import { PERSONALITIES, PERSONALITY_COMBOS, PERSONALITY_FILTERS } from './personalities'

/**
 * Each introvert code brings its extrovert twin: ISTJ gives ISTJ and ESTJ, so eight codes make
 * sixteen.
 */
const MBTI = ['ISTJ', 'ISFJ', 'INFJ', 'INTJ', 'ISTP', 'ISFP', 'INFP', 'INTP'].flatMap((code) => [
  code,
  `E${code.slice(1)}`,
])
/**
 * These lists are split at single spaces, so an entry can't contain one, and a double space would
 * make an empty option.
 */
const SIGNS = '白羊座 金牛座 双子座 巨蟹座 狮子座 处女座 天秤座 天蝎座 射手座 摩羯座 水瓶座 双鱼座'
const OCCUPATIONS =
  '学生 教师 医生 设计师 程序员 艺人 研究员 自由职业 插画师 摄影师 作家 音乐人 导演 建筑师 演员 歌手 护士 心理咨询师 兽医 律师 创业者 记者 咖啡师 甜点师 厨师 花店老板 书店店员 健身教练 警察 消防员 调酒师 飞行员'
const HOBBIES =
  '音乐 电影 阅读 游戏 运动 旅行 摄影 美食 绘画 舞蹈 宠物 手作 跑步 游泳 篮球 骑行 徒步 攀岩 弹吉他 写诗 看展 书法 手账 做饭 咖啡 养花 露营 烘焙 探店 养猫 养狗 桌游 看动漫 拼乐高 剧本杀 陶艺'

const optionsOf = (values: string[]) => values.map((value) => ({ value, label: value }))
/**
 * Spread first, so that a field can override it. The empty options and ui objects are shared by
 * the fields that keep them and mustn't be changed in place.
 */
const plain = { required: false, options: [], placeholder: null, helpText: null, ui: {} }

/**
 * The input type is text although a number is picked. The same hints go to editor and wizard, so
 * both offer the same range.
 */
const numberField = (
  key: string,
  label: string,
  hints: { min: number; max: number; [hint: string]: unknown },
) => ({
  ...plain,
  key,
  label,
  inputType: 'text',
  ui: {
    section: 'basic',
    writerStage: 0,
    editor: { control: 'number_picker', ...hints },
    wizard: { control: 'number_wheel', ...hints },
  },
})

const gender = {
  ...plain,
  key: 'gender',
  label: '性别',
  inputType: 'single_select',
  required: true,
  options: optionsOf(['女', '男', '其他']),
  ui: {
    section: 'basic',
    writerStage: 0,
    editor: { control: 'option_single' },
    wizard: { control: 'option_single' },
  },
}

/**
 * The minimum of 18 belongs to this field, where checkProfile looks up its bounds; the upper end
 * differs between personas and characters.
 */
const ageField = (max: number) =>
  numberField('age', '年纪', { min: 18, max, defaultValue: 20, suffix: '岁', customMax: 100_000 })

const mbti = {
  ...plain,
  key: 'mbti',
  label: 'MBTI',
  inputType: 'single_select',
  options: optionsOf(MBTI),
  ui: { section: 'advanced', writerStage: 0, editor: { control: 'option_sheet' } },
}

/**
 * The values are suggestions: the editor also accepts custom tags.
 */
const tagField = (key: string, label: string, values: string, placeholder: string) => ({
  ...plain,
  key,
  label,
  inputType: 'tags',
  options: optionsOf(values.split(' ')),
  placeholder,
  ui: { section: 'basic', writerStage: 0, editor: { allowCustom: true } },
})

const occupation = tagField('occupation', '职业', OCCUPATIONS, '添加职业')

/**
 * The extra ui settings come last, so they can add to the section and stage or replace them.
 */
const roleSummary = (label: string, maxLength: number, placeholder: string, ui: object = {}) => ({
  ...plain,
  key: 'role_summary',
  label,
  inputType: 'textarea',
  maxLength,
  placeholder,
  ui: { section: 'basic', writerStage: 1, ...ui },
})

const longText = (key: string, label: string, maxLength: number, placeholder: string) => ({
  ...plain,
  key,
  label,
  inputType: 'textarea',
  maxLength,
  placeholder,
  ui: { section: 'advanced', writerStage: 1 },
})

/**
 * Shares the role_summary key with the character form, but with half the length: 5000 against
 * 10,000.
 */
export const PERSONA_FIELDS = [
  gender,
  ageField(99),
  mbti,
  occupation,
  roleSummary('补充设定', 5000, '可以补充你的性格、背景、喜好和经历'),
]

/**
 * Personality allows two picks, and comboTexts holds the text for a pair, keyed by both values
 * joined with "|"; the keys must match the values in PERSONALITIES. Relationship options are
 * copied down to value and label, leaving out whatever else a preset carries. The default
 * relationship is also one of the pinned values, so keep the two in step when changing either.
 */
export const CHARACTER_FIELDS = [
  gender,
  ageField(80),
  {
    ...plain,
    key: 'birthday',
    label: '生日',
    inputType: 'text',
    ui: { section: 'advanced', writerStage: 0 },
  },
  {
    ...plain,
    key: 'zodiac',
    label: '星座',
    inputType: 'single_select',
    options: optionsOf(SIGNS.split(' ')),
    ui: { section: 'advanced', writerStage: 0, editor: { control: 'option_sheet' } },
  },
  mbti,
  numberField('height', '身高', { min: 150, max: 195, defaultValue: 170, suffix: 'cm', customMax: 999 }),
  {
    ...plain,
    key: 'personality',
    label: '性格特点',
    inputType: 'textarea',
    maxLength: 300,
    options: PERSONALITIES,
    placeholder: '可自定义',
    filters: PERSONALITY_FILTERS,
    ui: {
      section: 'basic',
      writerStage: 0,
      editor: { control: 'preset_generate', maxSelections: 2, comboTexts: PERSONALITY_COMBOS },
      wizard: { control: 'preset_generate', hint: '最多选两种，也可以自己写' },
    },
  },
  occupation,
  tagField('hobbies', '爱好', HOBBIES, '添加爱好'),
  roleSummary('角色设定', 10_000, 'TA的经历、背景、日常状态、你们相遇的故事', {
    writerTitle: '详细设定',
    detailedSettingCatalog: DEFAULT_DETAILED_SETTING_CATALOG,
  }),
  longText('catchphrase', '口头禅', 2500, 'TA常挂在嘴边的话'),
  longText('speaking_style', '说话风格', 500, '语气、打字习惯、不同场景下的反应'),
  {
    ...plain,
    key: 'common_language',
    label: '常用语言',
    inputType: 'single_select',
    options: optionsOf(['普通话', '粤语', '四川话', '英语']),
    ui: {
      section: 'advanced',
      writerStage: 2,
      writerDefaultValue: '普通话',
      writerVoicePreviewLimit: 4,
      editor: { control: 'option_sheet', allowCustom: true },
    },
  },
  {
    ...plain,
    key: 'relationship',
    label: '关系',
    inputType: 'single_select',
    required: true,
    placeholder: '请选择',
    options: RELATIONSHIP_PRESETS.map(({ value, label }) => ({ value, label })),
    ui: {
      section: 'basic',
      writerStage: 4,
      writerTitle: '{pronoun}是你的',
      writerPinnedValues: ['陌生人', '朋友', '好友', '恋人', '对手', '哥哥', '姐姐'],
      writerDefaultValue: '好友',
      editor: { control: 'option_sheet', allowCustom: true },
    },
  },
]

/** Imported characters bring theirs; it is shown with the birthday. */
export const BIRTH_YEAR = {
  ...plain,
  key: 'birth_year',
  label: '出生年份',
  inputType: 'text',
  ui: { section: 'advanced', writerStage: 0 },
}

/** How friends would describe somebody; only wishes are asked for it. */
export const FRIENDS_WORDS = tagField(
  'personality_tags',
  '朋友们形容TA',
  '靠谱 有趣 细心 嘴硬 长情 守时 慢热 仗义',
  '添加一个词',
)
