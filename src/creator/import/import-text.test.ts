/*
 * Checks the import of a character from labelled text, from card JSON and from the text chunks of
 * a PNG. The text cases share one small editor template, whose options and limits decide what a
 * field accepts. Their common rule is that a line which the profile can't take whole turns up
 * again in role_summary. The picture cases build their bytes with a small chunk writer.
 */
import { describe, expect, test } from 'vitest'
import { readEditorTemplate } from '@/characters/data/editor-template'
import { parseImportText } from './import-text'
import { readPngCharacterCard } from './png-card'

const select = (key: string, ...values: string[]) => ({
  key,
  inputType: 'single_select',
  options: values.map((value) => ({ value, label: value })),
})
/**
 * The limits are kept small so that short texts reach them: the lowest age is 18, and
 * expression_style holds five characters.
 */
const { fields } = readEditorTemplate({
  key: 'form',
  fields: [
    select('gender', '女', '男', '其他'),
    select('mbti', 'INFP', 'ENTJ'),
    select('zodiac', '双鱼座'),
    select('personality', '温柔', '傲娇', '毒舌'),
    select('relationship', '好友'),
    { key: 'birthday' },
    { key: 'birth_year' },
    { key: 'age', ui: { editor: { min: 18 } } },
    { key: 'expression_style', inputType: 'textarea', maxLength: 5 },
    { key: 'occupation' },
    { key: 'hobbies', inputType: 'tags' },
    { key: 'role_summary', inputType: 'textarea' },
  ],
})
const parse = (text: string, maxLength?: number) => parseImportText(text, fields, maxLength)
const without = (key: string) => fields.filter((field) => field.key !== key)

describe('import text', () => {
  // Each row compares the entire profile, so a field filled by mistake fails as well as a missing
  // one. In the hobbies row five tags are stored, and the next four would make nine, so that whole
  // line goes to the summary. The constructor row makes sure that names found on every object
  // don't count as labels.
  test.each([
    ['性别：女生\n性别：男', { gender: '女', role_summary: '性别：男' }],
    ['MBTI: infp', { mbti: 'INFP' }],
    ['MBTI：entj，偶尔 infp', { mbti: 'ENTJ', role_summary: 'MBTI：entj，偶尔 infp' }],
    ['星座：双鱼', { zodiac: '双鱼座' }],
    ['性格：温柔、傲娇', { personality: '温柔、傲娇' }],
    ['性格：温柔、傲娇、毒舌', { role_summary: '性格：温柔、傲娇、毒舌' }],
    ['生日：13月40日', { role_summary: '生日：13月40日' }],
    ['生日：2月30日', { role_summary: '生日：2月30日' }],
    ['生日：2001年2月29日', { role_summary: '生日：2001年2月29日' }],
    ['生日：2020年3月9日', { birthday: '03-09', role_summary: '生日：2020年3月9日' }],
    ['出生年份：2020', { role_summary: '出生年份：2020' }],
    ['出生年份：1998年', { birth_year: '1998' }],
    ['职业：医生、画家', { occupation: '医生、画家' }],
    ['爱好：a、b、c、d、e\n兴趣：f、g、h、i', { hobbies: [...'abcde'], role_summary: '兴趣：f、g、h、i' }],
    [
      '设定：爱猫\n生日：3月9日\n性别：女',
      { birthday: '03-09', role_summary: '爱猫\n生日：3月9日\n性别：女' },
    ],
    ['constructor：x', { role_summary: 'constructor：x' }],
  ])('%s', (text, profile) => {
    expect(parse(text).profile).toEqual(profile)
  })

  test('a name ends at a comma, and the line isn’t lost', () => {
    expect(parse('姓名：林晚，24岁')).toMatchObject({
      displayName: '林晚',
      profile: { role_summary: '姓名：林晚，24岁' },
    })
  })

  // The age is matched as digits only, so that the test doesn't depend on one number. Without a
  // birth_year field the day is still stored, but there is no age and the line is kept.
  test('a whole date gives the age, and needs a place for its year', () => {
    const text = '生日：1998年3月9日'
    const { profile } = parse(text)
    expect(profile).toEqual({ birthday: '03-09', birth_year: '1998', age: expect.stringMatching(/^\d+$/) })
    expect(parseImportText(text, without('birth_year')).profile).toEqual({
      birthday: '03-09',
      role_summary: text,
    })
  })

  // The world book stands first in the input and last in the result. The example has six
  // characters against a limit of five, so the field gets five and the summary all six.
  test('sections: an example too long for its field is kept whole, and the world book ends the setting', () => {
    const { profile } = parse('【世界书】\n海岛\n【说话风格】\n一二三四五六')
    expect(profile).toEqual({
      expression_style: '一二三四五',
      role_summary: '【对话示例】\n一二三四五六\n\n【世界书】\n海岛',
    })
  })

  test('what is over the limit is cut and counted', () => {
    const result = parse('字'.repeat(30), 10)
    expect(result).toMatchObject({ roleSummaryLength: 30, truncated: true })
    expect(result.profile.role_summary).toHaveLength(10)
  })

  // The numeric birth year comes out as a string, and the entry with blank content leaves no
  // trace.
  test('a card’s JSON; anything else in braces is refused', () => {
    const entries = [{ keys: ['海', '岛'], content: '四面是水', enabled: false }, { content: ' ' }]
    const data = { name: '阿远', birth_year: 1998, description: '守塔人', character_book: { entries } }
    expect(parse(JSON.stringify({ data }))).toMatchObject({
      displayName: '阿远',
      profile: { birth_year: '1998', role_summary: '守塔人\n\n【世界书】\n◆ 海、岛（停用）\n四面是水' },
    })
    expect(parse('{"name":').error).toBe('invalid_json')
  })
})

/**
 * The length is reversed because PNG stores it with the highest byte first. The optional third
 * item states a false length, and the four zeros fill the place of the checksum, which the reader
 * skips. Data must be ASCII, as its length is counted in characters.
 */
function png(...chunks: [type: string, data: string, length?: number][]): Uint8Array {
  const parts = chunks.flatMap(([type, data, length = data.length]) => [
    ...new Uint8Array(new Uint32Array([length]).buffer).reverse(),
    ...new TextEncoder().encode(type + data),
    0,
    0,
    0,
    0,
  ])
  return Uint8Array.from([137, 80, 78, 71, 13, 10, 26, 10, ...parts])
}

// In turn: an unreadable payload is passed over for the next chunk, a length beyond the end gives
// null, nothing after IEND is read, and a wrong signature is refused.
test('a picture’s card is the first that can be read', () => {
  const payload = btoa('{"name":"Mo"}')
  const broken = ['tEXt', 'chara\0no card'] as const
  expect(readPngCharacterCard(png([...broken], ['tEXt', `ccv3\0${payload}`]))).toEqual({ name: 'Mo' })
  expect(readPngCharacterCard(png(['tEXt', `chara\0${payload}`, 9999]))).toBeNull()
  expect(readPngCharacterCard(png(['IEND', ''], ['tEXt', `chara\0${payload}`]))).toBeNull()
  expect(readPngCharacterCard(new TextEncoder().encode('GIF89a'))).toBeNull()
})
