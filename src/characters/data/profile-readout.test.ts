/*
 * Runs stored profiles through the section builder and the card builders and compares what a
 * reader would see. `read` drops the empty sections and flattens the others into strings, so one
 * table case pins text, order and width together. The fields come from `testField`, which sends
 * them through the template reader as a server's answer would go. The last two tests cover the
 * unified rows and the cards for a draft and for the editor.
 */
import { expect, it } from 'vitest'
import { testField } from './test-field'
import {
  buildProfileReadoutSections,
  nonEmptyReadoutSections,
  type ProfileReadoutOptions,
} from './profile-readout'
import { buildEditorReadoutCard, buildProfileReadoutCard } from './profile-readout-card'

/**
 * The arrow keeps the array index out: a bare `map(testField)` would pass it on as `given`.
 */
const birth = ['age', 'birthday', 'zodiac'].map((key) => testField(key))
const summary = testField('role_summary', { label: '角色设定', inputType: 'textarea' })

/** Each row as `section: label=value`, with a star when it is wide. */
function read(options: ProfileReadoutOptions): string[] {
  // Rows come before blocks within a section, so the expected lists follow that order too.
  return nonEmptyReadoutSections(buildProfileReadoutSections(options)).flatMap(({ key, rows, blocks }) => [
    ...rows.map(({ label, value, wide }) => `${key}: ${label}=${value}${wide ? '*' : ''}`),
    ...blocks.map(({ title, content }) => `${key}: 【${title}】${content}`),
  ])
}

// The first entry completes the test's name. Birthday and sign differ in width: a row with a
// birthday is starred, a sign alone is not.
it.each<[string, ProfileReadoutOptions, string[]]>([
  ['nothing', { fields: [...birth, summary], profile: null }, []],
  [
    'one row for all that tells of the birth',
    { fields: birth, profile: { age: '24', birthday: '02-29', zodiac: '双鱼座' } },
    ['profile: 年龄与生日=24岁 · 2月29日 · 双鱼座*'],
  ],
  ['a sign alone', { fields: birth, profile: { zodiac: '双鱼座' } }, ['profile: 年龄与生日=双鱼座']],
  [
    'a relationship by its longer name',
    {
      fields: [testField('relationship', { label: '{pronoun}是你的' })],
      profile: { relationship: '对手' },
      bondEnabled: true,
    },
    ['relationship: 关系=死对头', 'relationship: 羁绊=已开启'],
  ],
  [
    'what is empty, on demand',
    {
      fields: [testField('common_language', { label: '语言' })],
      profile: {},
      includeEmpty: true,
      showUnsetVoice: true,
    },
    ['voice: 语言=普通话', 'voice: 声音=--'],
  ],
  [
    'no voice before its name is there',
    { fields: [], profile: {}, voiceSet: true, voiceTitlePending: true },
    [],
  ],
  [
    'never the stage of the portrait',
    { fields: [testField('look', { ui: { writerStage: 3 } })], profile: { look: 'x' } },
    [],
  ],
  [
    'the description with how somebody speaks',
    {
      fields: [summary, testField('speaking_style')],
      profile: { role_summary: '在海边长大', speaking_style: '很慢' },
    },
    ['detail: 【经历和故事】在海边长大', 'detail: 【说话风格】很慢'],
  ],
  [
    'the description under no title that its template lacks',
    {
      fields: [summary],
      profile: { role_summary: '在海边长大' },
      allowDetailedSettingFallback: false,
    },
    ['detail: 【角色设定】在海边长大'],
  ],
  [
    'the whole description where its blocks are empty',
    {
      fields: [summary],
      profile: { role_summary: '旧文', writer_detailed_setting_blocks: [{ definitionKey: 'work' }] },
    },
    ['detail: 【角色设定】旧文'],
  ],
])('shows %s', (_, options, expected) => {
  // The whole list is compared, so a surplus row or a changed order fails as well as a wrong
  // value.
  expect(read(options)).toEqual(expected)
})

it('names the personalities behind a combined text', () => {
  const options = [
    { value: 'warm', label: '温柔' },
    { value: 'calm', label: '冷静' },
  ]
  // The profile stores the combined text itself, so the labels must be found back through this
  // key: `calm|warm` gives 冷静、温柔, although the options list 温柔 first.
  const editor = { comboTexts: { 'calm|warm': '外冷内热的人' } }
  const fields = [testField('personality', { options, ui: { editor } })]
  // Gender and height have no template field here, yet their rows appear, because unified rows do
  // not depend on the template.
  const profile = { gender: '其他', personality: '外冷内热的人', height: '170厘米' }
  expect(read({ fields, profile, unified: true })).toEqual([
    'profile: 性别=无性别',
    'profile: 身高=170cm',
    'profile: 性格特点=冷静、温柔*',
  ])
})

it('sums up a draft and the character in the editor', () => {
  const draft = { displayName: '阿岚', profile: {}, portrait: 'a.png' }
  expect(buildProfileReadoutCard(draft, '他')).toMatchObject({
    hasPhoto: true,
    voiceLabel: '未设置',
    bondLabel: '未设置',
  })
  // The sign is held twice: the editor's own value has to win over the older one in `profile`.
  const state = {
    displayName: ' 阿岚 ',
    pronoun: '她',
    portraitSrc: 'a.png',
    profile: { zodiac: '旧' },
    zodiac: '双鱼座',
  } as const
  // An explicit null for the portrait beats `portraitSrc`, so the card reports no photo.
  expect(buildEditorReadoutCard(state, { portrait: null })).toMatchObject({
    displayName: '阿岚',
    portrait: null,
    hasPhoto: false,
    bondLabel: '未开启',
    profile: { zodiac: '双鱼座' },
  })
})
