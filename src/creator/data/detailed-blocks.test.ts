/*
 * Checks how a character's long description moves between one text with headings in 【】 and a list
 * of blocks, and how stored blocks and catalogs are mended on the way. Most cases use the built-in
 * catalog, so their expected keys and orders come from there. The last case follows an edit
 * through the text, the stored blocks and the titles.
 */
import { expect, it } from 'vitest'
import { countDetailedBlockLength, detailedBlockInputLimit } from './detailed-block-view'
import { newCustomDetailedBlock, normalizeDetailedBlocks } from './detailed-blocks'
import { normalizeDetailedSettingCatalog, resolveDetailedSettingCatalog } from './detailed-setting-catalog'
import {
  applyRoleSummaryEdit,
  extractCheckableRoleSummary,
  mergeCheckableRoleSummary,
  rewritePronounTitles,
} from './role-summary-parts'
import { detailedBlocksFromProfile, serializeRoleSummary } from './role-summary-text'

/**
 * Null stands for a template that brings no catalog of its own.
 */
const catalog = resolveDetailedSettingCatalog(null)
/**
 * Leaves out the empty blocks, such as those that are always there, so that a case lists only what
 * the text filled.
 */
const filled = (text: string, decision = 'split') =>
  detailedBlocksFromProfile(null, text, catalog, decision)
    .filter(({ content }) => content)
    .map(({ definitionKey, title, content, order }) => [definitionKey, title, content, order])

it('writes blocks as one text and reads them back', () => {
  const text = '【经历和故事】\n在海边长大。\n\n【说话风格】\n说话很慢\n\n【小习惯】\n喜欢收集贝壳'
  const blocks = detailedBlocksFromProfile(null, text, catalog, 'split')
  // The text uses the catalog's own titles in the catalog's order, which is why it comes back
  // unchanged.
  expect(serializeRoleSummary(blocks, catalog)).toBe(text)
  expect(filled(text)).toEqual([
    ['personal_experience', '经历和故事', '在海边长大。', 10],
    ['speaking_style', '说话风格', '说话很慢', 30],
    [null, '小习惯', '喜欢收集贝壳', 131],
  ])
  // Without the decision to split, the whole text goes into the first block, headings included.
  expect(filled(text, '')).toEqual([['personal_experience', '经历和故事', text, 10]])
  // An empty profile still gets the three blocks that are always there.
  expect(detailedBlocksFromProfile([], '', catalog)).toHaveLength(3)
})

it.each([
  ['没有标题', [['personal_experience', '没有标题']]],
  ['【工作】在咖啡店上班', [['work', '在咖啡店上班']]],
  ['【她的秘密】怕黑', [['secret', '怕黑']]],
  [
    '开头\n【工作】甲\n【工作】乙',
    [
      ['personal_experience', '开头'],
      ['work', '甲'],
      [null, '乙'],
    ],
  ],
])('reads %j', (text, expected) => {
  // Text before the first heading goes to the personal experience, a heading may share the line
  // with its text, and 她的秘密 is found through an alias with a pronoun. A second 工作 becomes a block
  // without a key, so its text isn't lost.
  expect(filled(text).map(([key, , content]) => [key, content])).toEqual(expected)
})

it('mends stored blocks that cannot stand side by side', () => {
  // The second work block repeats a key that may occur once. The third has an older key, and an id
  // that the first block, stored without one, has already received from its definition. The fourth
  // has a key that the catalog doesn't know, and the last isn't a block at all.
  const stored = [
    { definitionKey: 'work', content: '甲' },
    { definitionKey: 'work', content: '乙' },
    { definitionKey: 'residence', id: 'writer-optional-block:work', content: '丙' },
    { definitionKey: 'unknown', title: ' 旧事 ', content: '丁' },
    'x',
  ]
  const blocks = normalizeDetailedBlocks(stored, catalog)
  expect(blocks.map(({ definitionKey, content }) => [definitionKey, content])).toEqual([
    ['work', '甲'],
    ['life_residence', '丙'],
    [null, '丁'],
  ])
  // The id that was taken has been replaced by a new one.
  expect(new Set(blocks.map(({ id }) => id)).size).toBe(3)
})

it('takes a template catalog as far as it is valid', () => {
  const given = [
    { key: 'b', title: '乙', mode: 'custom', order: 2, maxCount: 1.9 },
    { key: 'a', title: '甲', mode: 'optional', order: 1, aliases: ['甲', ' 丙 ', '丙'] },
    { key: 'a', title: '又', mode: 'optional' },
    { key: 'c', title: '', mode: 'always' },
  ]
  // Sorted by order, with the repeated key and the empty title left out. Of the aliases one
  // remains, since 甲 is the title itself and 丙 came twice; the maximum of 1.9 is cut to 1.
  expect(normalizeDetailedSettingCatalog(given)).toMatchObject([
    { key: 'a', aliases: ['丙'], removable: true, titleEditable: false },
    { key: 'b', maxCount: 1, titleEditable: true },
  ])
  // With false as second argument, a list without a valid entry comes out empty.
  expect(normalizeDetailedSettingCatalog([{}], false)).toEqual([])
})

it('counts a long title and shares the room of the page', () => {
  const custom = { ...newCustomDetailedBlock(catalog, []), title: '长'.repeat(25), content: '字'.repeat(100) }
  // The text has 100 characters, and the title of 25 adds the 5 that go beyond its slack.
  expect(countDetailedBlockLength(custom, catalog)).toBe(105)
  const blocks = [custom, { ...custom, id: 'other', title: '', content: '' }]
  // The other block takes 105 of the 200, which leaves 95 for the empty one.
  expect(detailedBlockInputLimit(blocks, 'other', catalog, 200)).toBe(95)
})

it('examines only the story, and puts the edited parts back into text and blocks', () => {
  const text = '开头\n【背景故事】\n我在海边长大\n\n【工作】\n我开店'
  const examined = extractCheckableRoleSummary(text)
  // The work block is kept out of what is examined, and must come back untouched.
  expect(examined).not.toContain('开店')
  // Replaces the first 我 only, which is the one in the story.
  const edited = mergeCheckableRoleSummary(text, examined.replace('我', '小林'))
  expect(edited).toBe('开头\n【背景故事】\n小林在海边长大\n\n【工作】\n我开店')
  // A result that no longer has the parts of the text can't be put back, so the text stays as it
  // was.
  expect(mergeCheckableRoleSummary(text, '一段')).toBe(text)

  // The stored content ends in a space that the text doesn't have, and is still recognised as the
  // same part.
  const profile = {
    role_summary: text,
    writer_detailed_setting_blocks: [{ definitionKey: 'personal_experience', content: '我在海边长大 ' }],
  }
  expect(applyRoleSummaryEdit(profile, catalog, edited)).toMatchObject({
    role_summary: edited,
    writer_detailed_setting_blocks: [{ content: '小林在海边长大' }],
  })
  // The pronoun form and the alias both lead to the definition's title, written with Ta.
  const titled = [{ ...catalog[0]!, title: '{pronoun}的工作', aliases: ['他上班的时候'] }]
  expect(rewritePronounTitles('【她的工作】甲【他上班的时候】乙', titled)).toBe(
    '【Ta的工作】甲【Ta的工作】乙',
  )
})
