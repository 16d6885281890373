/**
 * Turns the many ways a label may be written into one target field, such as 姓名 or name into
 * 'name'. The lookup map is built once from the table, and labelled-lines.ts reads it.
 */
export type ImportTarget =
  | 'name'
  | 'gender'
  | 'mbti'
  | 'zodiac'
  | 'birthday'
  | 'birth_year'
  | 'expression_style'
  | 'personality'
  | 'occupation'
  | 'hobbies'
  | 'relationship'
  | 'body'

/**
 * Aliases are parted by single spaces, so none may contain a space, and Latin ones must be lower
 * case to be found.
 */
const LABELS: Record<ImportTarget, string> = {
  name: '姓名 名字 角色名 name',
  gender: '性别 gender',
  mbti: 'mbti',
  zodiac: '星座 zodiac',
  birthday: '生日 出生日期 出生年月日 出生 birthday',
  birth_year: '出生年份 birth_year birthyear',
  expression_style: '表达风格 说话风格 expression_style',
  personality: '性格 性格特点 personality',
  occupation: '职业 工作 occupation',
  hobbies: '爱好 兴趣 hobbies',
  relationship: '关系 relationship',
  body: '设定 角色设定 背景 简介 描述 description persona',
}

/** What stands before the colon of a line, in lower case. */
export const IMPORT_LABEL_ALIASES: ReadonlyMap<string, ImportTarget> = new Map(
  Object.entries(LABELS).flatMap(([target, labels]) =>
    labels.split(' ').map((label) => [label, target as ImportTarget] as const),
  ),
)

export const IMPORT_GENDER_WORDS: ReadonlyMap<string, string> = new Map([
  ['男性', '男'],
  ['男生', '男'],
  ['女性', '女'],
  ['女生', '女'],
])
