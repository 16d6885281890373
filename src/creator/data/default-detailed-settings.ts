/*
 * Supplies the built-in catalog of blocks: three that are always there, a series of optional ones
 * and one for titles of the user's own. The position in the list sets the order in steps of ten,
 * from 10 for the first to 130 for the last, so moving an entry changes where its block is sorted.
 * Aliases are other headings under which a text may name the same block, with {pronoun} standing
 * for the character's pronoun. Keys are stored in profiles and compared by name elsewhere, such as
 * `personal_experience` for its own length limit, so a changed key no longer matches them.
 */
import type { DetailedSettingDefinition } from './detailed-setting-catalog'

/**
 * Blocks of this mode are put back when a profile lacks them, and can't be removed.
 */
const always = { mode: 'always', removable: false, titleEditable: false } as const
/**
 * Offered for adding as long as no block with the key is there; the title stays the catalog's.
 */
const optional = { mode: 'optional', removable: true, titleEditable: false } as const

/** The titled blocks of which a character's long description is made, where its template names none. */
export const DEFAULT_DETAILED_SETTING_CATALOG: readonly DetailedSettingDefinition[] = [
  {
    ...always,
    key: 'personal_experience',
    title: '经历和故事',
    placeholder: '成长环境、重要经历、人生转折',
    aliases: ['个人经历', '背景故事', '经历', 'Ta的经历', '他的经历', '她的经历', '角色设定'],
  },
  {
    ...always,
    key: 'appearance_description',
    title: '外貌描述',
    placeholder: '外貌、外形、穿着、标志性细节',
    aliases: ['Ta的样子', '他的样子', '她的样子'],
  },
  {
    ...always,
    key: 'speaking_style',
    title: '说话风格',
    placeholder: '语气、口头禅、打字习惯、不同场景下的反应',
    aliases: ['表达风格', 'Ta说话的方式', '他说话的方式', '她说话的方式'],
  },
  {
    ...optional,
    key: 'core_personality',
    title: '核心性格',
    placeholder: '性格成因和反差，亲密关系中的表现，对性格特点的展开',
  },
  {
    ...optional,
    key: 'likes_dislikes',
    title: '喜好和厌恶',
    placeholder: '喜欢什么、讨厌什么、雷点和偏好',
    aliases: ['{pronoun}的饮食偏好'],
  },
  {
    ...optional,
    key: 'goals_fears',
    title: '目标和恐惧',
    placeholder: '想要什么、最怕失去什么、会为此做到什么程度',
  },
  {
    ...optional,
    key: 'work',
    title: '工作',
    placeholder: '上班的地方、每天做什么',
    aliases: ['{pronoun}的工作', 'Ta上班的时候', '他上班的时候', '她上班的时候'],
  },
  {
    ...optional,
    key: 'school',
    title: '学校',
    placeholder: '学校、专业、校园经历',
    aliases: ['{pronoun}的学校', 'Ta上学的时候', '他上学的时候', '她上学的时候'],
  },
  {
    ...optional,
    key: 'life_residence',
    title: '生活和住处',
    placeholder: '住处、房间细节、作息、常去的地方',
    aliases: ['{pronoun}的住处'],
  },
  {
    ...optional,
    key: 'family_social',
    title: '家庭和社交',
    placeholder: '父母/亲属关系、朋友和对手都是谁',
  },
  {
    ...optional,
    key: 'secret',
    title: '秘密',
    placeholder: '隐瞒的事、原因',
    aliases: ['{pronoun}的秘密'],
  },
  {
    ...optional,
    key: 'story_with_user',
    title: '和用户的故事',
    placeholder: '怎么认识、共同经历、关系变化',
    aliases: ['和Ta的故事', '你们的故事', '你们之间的事'],
  },
  {
    key: 'custom',
    title: '自定义设定',
    placeholder: '有关Ta的设定',
    mode: 'custom' as const,
    removable: true,
    titleEditable: true,
  },
].map((definition, at) => ({ ...definition, order: 10 * (at + 1), titleMaxLength: 20, required: false }))
