/*
 * Checks how a long text is cut at its headings, first on the block level and then on a whole
 * profile. The split helper builds blocks from a text, lets a test change them and splits the
 * experience block; filled then reduces the result to the blocks that hold something. The expected
 * orders rest on the built-in catalog, whose three fixed blocks stand at 10, 20 and 30.
 */
import { expect, it } from 'vitest'
import type { StructuredProfile } from '@/characters/data/character'
import type { DetailedSettingBlock } from './detailed-blocks'
import { resolveDetailedSettingCatalog } from './detailed-setting-catalog'
import { findHeadingSections, hasSplitCandidates } from './heading-sections'
import { applySplitDecisionToProfile, splitDetailedBlockByHeadings } from './heading-split'
import { detailedBlocksFromProfile } from './role-summary-text'

const catalog = resolveDetailedSettingCatalog(null)
/**
 * Three lines are the fewest that a heading needs below it. With 【工作】 as the name they read 【工作】一,
 * which is no heading itself, since text follows the bracket.
 */
const body = (name: string) => `${name}一\n${name}二\n${name}三`
const section = (heading: string, name = heading) => `${heading}\n${body(name)}`
const experience = 'writer-fixed-block:personal_experience'
const split = (
  text: string,
  change = (blocks: DetailedSettingBlock[]) => blocks,
  ...rest: [StructuredProfile?, 'speaking_style'?]
) =>
  splitDetailedBlockByHeadings(
    change(detailedBlocksFromProfile(null, text, catalog)),
    experience,
    catalog,
    ...rest,
  )
const filled = (blocks: DetailedSettingBlock[]) =>
  blocks
    .filter(({ content }) => content)
    .map(({ definitionKey, title, order, content }) => [definitionKey ?? title, order, content])

it.each([
  ['【工作】：', '工作'],
  ['[说话方式]:', '说话方式'],
  ['## 秘密', '秘密'],
  ['【今天，我们去了海边】', undefined],
  ['【工作】在咖啡店上班', undefined],
  [`【${'长'.repeat(13)}】`, undefined],
])('%s is a heading: %s', (heading, title) => {
  expect(findHeadingSections(section(heading, '行'))[0]?.title).toBe(title)
})

// The short heading gets no block of its own, so it stays in the source block together with its
// line.
it('needs three lines below a heading, and a short part still ends the one before', () => {
  expect(hasSplitCandidates('【工作】\n一\n\n二')).toBe(false)
  const text = `${section('【工作】')}\n【短】\n只有一行`
  expect(split(text).blocks.find(({ id }) => id === experience)).toMatchObject({
    content: '【短】\n只有一行',
    splitDecision: 'split',
  })
})

it('moves parts to the blocks that their headings name', () => {
  const text = [
    '开头',
    ...['【工作】', '【秘密】', '【外貌描述】', '【小癖好】', '【工作】'].map((each) => section(each)),
  ]
  // Text that is there already must come before the part that is moved in.
  const withLook = (blocks: DetailedSettingBlock[]) =>
    blocks.map((block) =>
      block.definitionKey === 'appearance_description' ? { ...block, content: '高' } : block,
    )
  // Both 【工作】 parts share one new block, so three new blocks take 11 to 13, and the appearance
  // block can stay at 20.
  expect(filled(split(text.join('\n'), withLook).blocks)).toEqual([
    ['personal_experience', 10, '开头'],
    ['appearance_description', 20, `高\n\n${body('【外貌描述】')}`],
    ['work', 11, `${body('【工作】')}\n\n${body('【工作】')}`],
    ['secret', 12, body('【秘密】')],
    ['小癖好', 13, body('【小癖好】')],
  ])
})

it('makes room in the order where there is none', () => {
  const text = Array.from({ length: 12 }, (_each, at) => section(`【第${at}段】`)).join('\n')
  const { blocks } = split(text)
  // Only nine places, 11 to 19, are free between 10 and 20. Twelve new blocks need three more,
  // which moves 20 and 30 to 23 and 33.
  expect(blocks.slice(3).map(({ order }) => order)).toEqual(
    Array.from({ length: 12 }, (_each, at) => 11 + at),
  )
  expect(blocks.slice(1, 3).map(({ order }) => order)).toEqual([23, 33])
})

it('gives how somebody speaks to the profile field, or else to its block', () => {
  const text = `${section('【Ta说话的方式】')}\n${section('【说话风格】')}`
  // Both headings name the same definition. The first part loses its heading, while later ones
  // keep theirs inside the merged text.
  const parts = `${body('【Ta说话的方式】')}\n\n【说话风格】\n${body('【说话风格】')}`
  const inField = split(text, undefined, { speaking_style: '慢', expression_style: '冷' })
  // The other field is emptied because its text has moved into this one.
  expect(inField.fields).toEqual({ speaking_style: `慢\n\n冷\n\n${parts}`, expression_style: '' })
  expect(filled(inField.blocks)).toEqual([])
  expect(filled(split(text).blocks)).toEqual([['speaking_style', 30, parts]])
})

it('leaves everything as it was when a part would outgrow its place', () => {
  const text = `【工作】\n一\n二\n${'三'.repeat(2500)}`
  // The returned blocks hold the whole text again, not a half-finished split.
  expect(split(text)).toMatchObject({ tooLong: true, fields: {}, blocks: [{ content: text }, {}, {}] })
  const profile = { role_summary: text }
  expect(applySplitDecisionToProfile(profile, catalog, 'split')).toEqual({ profile, tooLong: true })
})

it('keeps or splits the long text of a profile from outside', () => {
  const profile = { role_summary: section('【工作】') }
  expect(applySplitDecisionToProfile(profile, catalog, 'keep').profile).toMatchObject({
    role_summary: profile.role_summary,
    detailed_setting_split: 'keep',
    writer_detailed_setting_blocks: [{ splitDecision: 'keep' }, {}, {}],
  })
  // The summary is written anew from the blocks, so the heading comes from the block's title.
  expect(applySplitDecisionToProfile(profile, catalog, 'split').profile).toMatchObject({
    role_summary: `【工作】\n${body('【工作】')}`,
    detailed_setting_split: 'split',
  })
})
