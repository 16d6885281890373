/*
 * Checks the archive's rules on small profiles: which rows a template gives, how a birth reads in
 * one line, what is written back after editing, how hobbies are removed, how a description splits
 * into blocks, and which required fields are still missing. Each test calls the functions directly
 * with plain objects, so no component or server is involved.
 */
import { expect, test } from 'vitest'
import { testField } from '@/characters/data/test-field'
import { formatBirthSummary } from './archive-rows'
import { buildTemplateArchiveRows, clearTemplateRowFields } from './archive-template-rows'
import { parseSupplementTopics, serializeSupplementTopics } from './supplement-text'
import { mergeUnifiedArchiveProfile, removeHobbyValue } from './unified-archive'
import { findWriterMissingFields } from './writer-missing-fields'

const fields = (...keys: string[]) => keys.map((key) => testField(key))
/**
 * Reduces the rows to their keys, so the cases below compare selection and order only.
 */
const rowKeys = (...keys: string[]) => buildTemplateArchiveRows(fields(...keys)).map(({ key }) => key)

test('a template’s rows: the usual ones first, the birth in one', () => {
  expect(rowKeys('occupation', 'gender', 'custom_x', 'mbti', 'speaking_style')).toEqual([
    'gender',
    'mbti',
    'occupation',
    'custom_x',
  ])
  // Three birth fields fold into one row, which takes the key 'age' although birthday comes first
  // in the template.
  expect(rowKeys('mbti', 'birthday', 'age', 'birth_year')).toEqual(['age', 'mbti'])
  expect(rowKeys('birthday', 'zodiac')).toEqual(['zodiac'])
  expect(rowKeys('birth_year')).toEqual([])
  const profile = { age: '20', birthday: '01-01', tags: ['a'], role_summary: 'stays' }
  // role_summary has no row because of its writer stage, so clearing must leave it alone.
  const all = [...fields('age', 'birthday', 'role_summary'), testField('tags', { inputType: 'tags' })]
  expect(clearTemplateRowFields(profile, all)).toEqual({
    age: '',
    birthday: '',
    tags: [],
    role_summary: 'stays',
  })
})

test('a birth in one line', () => {
  const birth = fields('age', 'birthday', 'zodiac')
  expect(formatBirthSummary(birth, { age: '18岁', birthday: '02-29', zodiac: '双鱼座' })).toBe(
    '18岁 · 2月29日 · 双鱼座',
  )
  // The birth year is in the profile but not among the fields, so it doesn't show; the unreadable
  // birthday is kept as text.
  expect(formatBirthSummary(birth, { birthday: 'spring', birth_year: '1999' })).toBe('spring')
})

// Each case gives the stored profile, the edited one and what must be written. Blanks count only
// where a value was stored before, and a mere move of hobbies between the two keys or a trimmed
// space is no change.
test.each([
  ['a blank that was never stored', {}, { height: '' }, {}],
  ['a value that was cleared', { height: '170' }, { height: '' }, { height: '' }],
  [
    'the same hobbies',
    { habit_tags: ['跑步'] },
    { hobbies: [], habit_tags: ['跑步'] },
    { habit_tags: ['跑步'] },
  ],
  [
    'hobbies in another order',
    { hobbies: ['a'], habit_tags: ['b'] },
    { hobbies: ['b', 'a'], habit_tags: [] },
    { hobbies: ['b', 'a'], habit_tags: [] },
  ],
  ['a personality left alone', { personality: ' 慢热 ' }, { personality: '慢热' }, { personality: ' 慢热 ' }],
])('the archive written back: %s', (_name, original, current, stored) => {
  const templateProfile = 'hobbies' in current ? { hobbies: current.hobbies } : {}
  const merged = mergeUnifiedArchiveProfile({ original, templateProfile, templateFields: [], current })
  expect(merged).toEqual(stored)
})

test('a hobby is removed wherever it stands', () => {
  const profile = { hobbies: '阅读、跑步', habit_tags: ['跑步', '早起'] }
  // The result holds only the keys that changed. 早起 stands in habit_tags alone, so hobbies is
  // missing from the answer; 跑步 stands in both, so both come back.
  expect(removeHobbyValue(profile, ' 早起 ')).toEqual({ habit_tags: ['跑步'] })
  expect(removeHobbyValue(profile, '跑步')).toEqual({ hobbies: ['阅读'], habit_tags: ['早起'] })
  // Null tells the caller that nothing was found to remove.
  expect(removeHobbyValue(profile, '钓鱼')).toBeNull()
})

test('a description becomes blocks and text again', () => {
  const text = '【他的童年】\n在海边长大\n\n【随便写写】一段话'
  const blocks = parseSupplementTopics(text, '她')
  // The heading with 他 is recognised as a known topic and retitled for 她; an unknown heading gets
  // a key made from its title.
  expect(blocks).toEqual([
    { key: 'childhood', title: '她的童年', text: '在海边长大' },
    { key: 'custom:随便写写', title: '随便写写', text: '一段话' },
  ])
  // The block that holds only a blank is left out.
  expect(serializeSupplementTopics([...blocks, { title: '空', text: ' ' }])).toBe(
    '【她的童年】\n在海边长大\n\n【随便写写】\n一段话',
  )
  expect(parseSupplementTopics('没有标题', '他')).toEqual([
    { key: 'us', title: '你们之间的事', text: '没有标题' },
  ])
})

test('what a stage still needs, each once and in order', () => {
  // personality and mbti share a group, so either one is enough.
  const asked = [
    testField('gender', { required: true, label: '性别' }),
    testField('personality', { atLeastOneGroup: 'who', label: '性格' }),
    testField('mbti', { atLeastOneGroup: 'who', label: 'MBTI' }),
    testField('appearance', { required: true, ui: { writerStage: 3 } }),
  ]
  const keysFor = (profile: Record<string, unknown>, stages?: number[]) =>
    findWriterMissingFields({ fields: asked, profile, displayName: ' ', stages }).map(({ label }) => label)
  // The blank name counts as missing, the group is named once with both labels, and appearance
  // stays out because it belongs to stage 3.
  expect(keysFor({}, [0])).toEqual(['名字', '性别', '性格或MBTI'])
  // A personality_note satisfies the group although personality and mbti are both empty.
  expect(keysFor({ gender: '女', personality_note: '慢热' })).toEqual(['名字'])
})
