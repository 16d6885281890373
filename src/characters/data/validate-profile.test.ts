/*
 * Pins down which profiles pass validation and which message and field the rest come back with,
 * using one small template that goes through the real reader. A valid base profile is overlaid
 * with one deviation per case, so a reported issue can come only from that deviation. The later
 * tests add a previously saved profile, then check the helpers for summary limits, tag lists and
 * avatar files at their boundaries.
 */
import { expect, test } from 'vitest'
import { readEditorTemplate } from './editor-template'
import { prepareAvatarFile } from './prepare-avatar-file'
import { roleSummaryMaxLength } from './profile-limits'
import { joinTagList, validateTagList } from './tag-list'
import { validateProfileAgainstTemplate, validateProfileLimits } from './validate-profile'

const options = (...values: string[]) => values.map((value) => ({ value, label: value }))
const template = readEditorTemplate({
  key: 't',
  fields: [
    { key: 'gender', label: '性别', inputType: 'single_select', options: options('女', '男') },
    { key: 'hobbies', label: '爱好', inputType: 'tags', atLeastOneGroup: 'g' },
    { key: 'habit', label: '习惯', inputType: 'text', atLeastOneGroup: 'g' },
    { key: 'catchphrase', label: '口头禅', inputType: 'textarea', required: true },
    {
      key: 'mood',
      label: '心情',
      inputType: 'single_select',
      options: options('好'),
      ui: { editor: { allowCustom: true } },
    },
    { key: 'zodiac', label: '星座', inputType: 'single_select', options: options('白羊座') },
    { key: 'role_summary', label: '设定', inputType: 'textarea', maxLength: 30_000 },
  ],
})
/**
 * Just enough to pass: habit fills group g, so hobbies may stay absent, and catchphrase is the
 * required field.
 */
const sound = { habit: '早起', catchphrase: '走吧' }

// Expected objects are matched in part, so a case names only what matters to it. In the empty
// group, hobbies is filled with a plain string, which doesn't count for a tags field. Gender takes
// a value outside its options without allowCustom, but not one of 11 characters; zodiac has no
// such leave. The summary field asks for 30000 and is still held to 20000.
test.each([
  ['nothing wrong', {}, null],
  [
    'an empty group',
    { habit: ' ', hobbies: '看海' },
    { fieldKey: 'hobbies', message: '爱好或习惯请选择一项' },
  ],
  ['a missing field', { catchphrase: ' ' }, { fieldKey: 'catchphrase', message: '口头禅不能为空' }],
  ['a long phrase', { catchphrase: 'a'.repeat(2501) }, { message: '口头禅请控制在 2500 字以内' }],
  ['a gender of its own', { gender: '海风里的人' }, null],
  ['a long gender', { gender: 'a'.repeat(11) }, { message: '性别取值无效' }],
  ['a value of its own', { mood: 'a'.repeat(300) }, null],
  ['a long value of its own', { mood: 'a'.repeat(301) }, { message: '心情取值无效' }],
  ['an unknown option', { zodiac: '猫座' }, { message: '星座取值无效' }],
  ['too many tags', { hobbies: [...'一二三四五六七八九'] }, { message: '爱好最多 8 个' }],
  ['a long summary', { role_summary: 'a'.repeat(20_001) }, { message: '设定请控制在 20000 字以内' }],
])('a profile with %s', (_name, given, expected) => {
  const issue = validateProfileAgainstTemplate(template, { ...sound, ...given })
  if (expected) expect(issue).toMatchObject(expected)
  else expect(issue).toBeNull()
})

test('what the user has not touched is measured no more, but still has to be there', () => {
  const long = { ...sound, catchphrase: 'a'.repeat(3000) }
  const check = (now: object, previousStructuredProfile: Record<string, unknown>) =>
    validateProfileAgainstTemplate(template, { ...sound, ...now }, { previousStructuredProfile })
  // 3000 characters exceed the 2500 allowed, yet pass because the saved text is the same. The
  // blank phrase below is just as unchanged and still fails, since the required check comes first.
  expect(check(long, long)).toBeNull()
  expect(check({ catchphrase: '' }, { catchphrase: '' })).toMatchObject({ message: '口头禅不能为空' })

  const summary = (title: string, body: string) => `【${title}】\n${body}\n\n【说话风格】\n慢`
  const limits = (now: string, before: string) =>
    validateProfileLimits(
      { role_summary: now },
      { previousStructuredProfile: { role_summary: before }, roleSummaryMaxLength: 5 },
    )
  // With a limit of 5 each of these texts is too long, so only the comparison with the saved one
  // can let it pass. A block whose title alone differs counts as unchanged; a new body under the
  // same title doesn't.
  expect(limits(summary('他的经历', '海边'), summary('经历和故事', '海边'))).toBeNull()
  expect(limits(summary('经历', '山里'), summary('经历', '海边'))).toMatchObject({ fieldKey: 'role_summary' })
  expect(limits('在海边长大的人', summary('经历', '海边'))).toMatchObject({
    message: '角色设定请控制在 5 字以内',
  })
})

test('limits of summaries, tags and pictures', () => {
  expect([roleSummaryMaxLength(30_000, 'npc'), roleSummaryMaxLength(undefined, 'npc')]).toEqual([
    20_000, 10_000,
  ])
  // Without a character type 8000 is cut to 5000, while a fractional limit is rounded down.
  expect([roleSummaryMaxLength(8000), roleSummaryMaxLength(80.9)]).toEqual([5000, 80])
  expect(joinTagList(' 医生、、教师 、医生')).toBe('医生、教师')
  expect(validateTagList('一、二、三、四、五、六、七、八、九')).toBe('职业最多 8 个')

  const file = (size: number, type: string) => new File([new Uint8Array(size)], 'me.at.sea.png', { type })
  // The limit itself, 2097152 bytes, is still accepted and one byte more is refused. Only the last
  // extension of the name is replaced, and the type stays as it was.
  const limit = 2 * 1024 * 1024
  expect(prepareAvatarFile(file(limit, 'image/png'))).toMatchObject({
    name: 'me.at.sea.jpg',
    type: 'image/png',
  })
  expect(() => prepareAvatarFile(file(limit + 1, 'image/png'))).toThrow('图片过大，请换一张')
  expect(() => prepareAvatarFile(file(1, 'application/pdf'))).toThrow('请选择图片')
})
