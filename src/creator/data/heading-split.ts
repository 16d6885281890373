/*
 * Splits one block of a long description at its headings and hands each part to the place that its
 * heading names. splitDetailedBlockByHeadings sorts the sections into existing blocks, new blocks
 * and speaking style, then makes room in the order, places the speaking parts and measures what
 * has grown. It works on copies and gives all or nothing: one text beyond its limit brings back
 * the blocks as they were. applySplitDecisionToProfile runs the same split on a profile's summary
 * and writes the result back.
 */
import type { StructuredProfile } from '@/characters/data/character'
import { profileFieldMaxLength } from '@/characters/data/profile-limits'
import { countDetailedBlockLength, detailedBlockMaxLength } from './detailed-block-view'
import {
  blockFromDefinition,
  DETAILED_BLOCKS_KEY,
  newCustomBlockId,
  type DetailedSettingBlock,
  type SplitDecision,
} from './detailed-blocks'
import { matchDefinitionByTitle, type DetailedSettingCatalog } from './detailed-setting-catalog'
import {
  findHeadingSections,
  hasSplitCandidates,
  withLineFeeds,
  type HeadingSection,
} from './heading-sections'
import { profileText } from './profile-text'
import { detailedBlocksFromProfile, serializeRoleSummary } from './role-summary-text'
import { DETAILED_SPLIT_KEY, profileSplitDecision, speakingStyleFieldKey } from './writer-fields'

type Blocks = readonly DetailedSettingBlock[]
export type SpeakingField = 'speaking_style' | 'expression_style' | ''

export interface DetailedBlockSplit {
  blocks: DetailedSettingBlock[]
  /** New texts of the fields that hold how somebody speaks. */
  fields: Partial<Record<'speaking_style' | 'expression_style', string>>
  /** Something would have outgrown its limit: nothing was split. */
  tooLong: boolean
}

const EXPERIENCE = 'personal_experience'
const SPEAKING = 'speaking_style'

/**
 * Empty parts are dropped first, so they leave no stray blank lines.
 */
const joinParts = (...parts: string[]): string => parts.filter(Boolean).join('\n\n')
const copyOf = (blocks: Blocks) => blocks.map((block) => ({ ...block }))

/**
 * An answer on the block itself counts first. The profile keeps one answer only, and that speaks
 * for the experience block alone.
 */
export function isSplitDecided(block: DetailedSettingBlock, profile: StructuredProfile): boolean {
  if (block.splitDecision) return true
  return block.definitionKey === EXPERIENCE && profileSplitDecision(profile) !== ''
}

/** What the profile keeps of an answer. */
export const splitDecisionForProfile = (
  { definitionKey }: DetailedSettingBlock,
  decision: SplitDecision,
): SplitDecision | '' => (definitionKey === EXPERIENCE ? decision : '')

/**
 * The other blocks are copied too, so the caller may change the result without touching the input.
 */
export const markBlockKeep = (blocks: Blocks, id: string): DetailedSettingBlock[] =>
  blocks.map((block) => (block.id === id ? { ...block, splitDecision: 'keep' } : { ...block }))

/** Moves each part with a heading to the block that the heading names, or to a new one. */
export function splitDetailedBlockByHeadings(
  blocks: Blocks,
  blockId: string,
  catalog: DetailedSettingCatalog,
  profile: StructuredProfile = {},
  speakingFieldHint: SpeakingField = '',
): DetailedBlockSplit {
  const source = blocks.find(({ id }) => id === blockId)
  if (!source) return { blocks: copyOf(blocks), fields: {}, tooLong: false }
  // The offsets of the sections count in this text, so line ends have to be unified before both
  // the search and the slices below.
  const text = withLineFeeds(source.content)
  const sections = findHeadingSections(text)
  const others = blocks.filter((block) => block !== source)
  // What the profile itself says goes before the caller's hint.
  const speakingField = speakingStyleFieldKey(profile) || speakingFieldHint
  const speakingBlock = others.find(({ definitionKey }) => definitionKey === SPEAKING)

  // By block id, the whole new text of a block that gains parts, its old content included.
  const merged = new Map<string, string>()
  /** In their order; the empty place is kept for how somebody speaks. */
  const added: (DetailedSettingBlock | null)[] = []
  const speaking: HeadingSection[] = []
  let rest = ''
  let end = 0
  for (const section of sections) {
    // Whatever lies outside the sections stays in the source block, headings with too few lines
    // among it.
    rest += text.slice(end, section.start)
    end = section.end
    const { title, content } = section
    const definition = matchDefinitionByTitle(title, catalog)
    const known = others.find(({ definitionKey }) => definition && definitionKey === definition.key)
    // A second part for the same definition joins the block made for the first. Titles without a
    // definition don't join: each makes a custom block.
    const made = added.find((block) => definition && block?.definitionKey === definition.key)
    // A heading that names the source's own kind is dropped and its content stays. The line feed
    // keeps the following text off its last line.
    if (definition && definition.key === source.definitionKey) rest += `${content}\n`
    else if (definition?.key === SPEAKING) {
      // Reserved once, at the first speaking part, and only if a new block will be needed. It
      // counts in the shift below, so the place is really free.
      if (!speaking.length && !speakingField && !speakingBlock) added.push(null)
      speaking.push(section)
    } else if (known) merged.set(known.id, joinParts(merged.get(known.id) ?? known.content.trim(), content))
    else if (made) made.content = joinParts(made.content, content)
    else if (definition) added.push({ ...blockFromDefinition(definition), content })
    else added.push({ id: newCustomBlockId(), definitionKey: null, title, content, order: 0 })
  }
  rest = (rest + text.slice(end)).replace(/\n{3,}/g, '\n\n').trim()

  const next = nextOrderAfter(source, others)
  // With the source at 10 and the next block at 20 there are 9 free places, so 12 new blocks push
  // the later ones up by 3. With no later block next is Infinity and nothing moves.
  const shift = Math.max(0, added.length - Math.max(0, next - source.order - 1))
  const stay = blocks.map((block): DetailedSettingBlock => {
    if (block === source) {
      // Without sections the content stays exactly as it was, line ends included, but the block
      // still counts as decided.
      return { ...block, content: sections.length ? rest : block.content, splitDecision: 'split' }
    }
    const order = block.order >= next ? block.order + shift : block.order
    return { ...block, order, content: merged.get(block.id) ?? block.content }
  })
  // The index is taken before the empty place is left out, so a gap remains for the speaking
  // block.
  const fresh = added.flatMap((block, at) => (block ? [{ ...block, order: source.order + 1 + at }] : []))
  const split: DetailedBlockSplit = { blocks: [...stay, ...fresh], fields: {}, tooLong: false }
  // Only blocks that gain text are measured; one that was too long before doesn't stop the split.
  const changed = [...stay.filter(({ id }) => merged.has(id)), ...fresh]
  if (speaking.length) {
    const slot = source.order + 1 + added.indexOf(null)
    // Has to run before the check below: it sets split.tooLong and adds the speaking block to
    // those that are measured.
    changed.push(...placeSpeaking(split, { speaking, speakingField, speakingBlock, profile, catalog, slot }))
  }
  const isTooLong =
    split.tooLong ||
    changed.some((block) => countDetailedBlockLength(block, catalog) > detailedBlockMaxLength(block, catalog))
  return isTooLong ? { blocks: copyOf(blocks), fields: {}, tooLong: true } : split
}

function nextOrderAfter({ order }: DetailedSettingBlock, others: Blocks): number {
  // Math.min of nothing is Infinity, which stands for no later block.
  return Math.min(...others.map((block) => block.order).filter((each) => each > order))
}

interface SpeakingParts {
  speaking: readonly HeadingSection[]
  speakingField: SpeakingField
  speakingBlock: DetailedSettingBlock | undefined
  profile: StructuredProfile
  catalog: DetailedSettingCatalog
  /** The order of a new block. */
  slot: number
}

/** Into the profile's field where there is one, else into the block. Answers the block that has grown. */
function placeSpeaking(split: DetailedBlockSplit, parts: SpeakingParts): DetailedSettingBlock[] {
  const { speakingField: field, speakingBlock, profile, catalog, slot } = parts
  const text = mergeSpeakingParts(parts)
  if (field) {
    const other = field === SPEAKING ? 'expression_style' : SPEAKING
    // mergeSpeakingParts has taken in both fields, so the other one is emptied to keep its text
    // from being there twice. It isn't mentioned where it had none.
    split.fields = { [field]: text, ...(profileText(profile, other) && { [other]: '' }) }
    split.tooLong = text.length > (profileFieldMaxLength(field) ?? Infinity)
    // The block's text is in the field by now.
    for (const block of split.blocks) if (block.definitionKey === SPEAKING) block.content = ''
    return []
  }
  let block = split.blocks.find(({ id }) => id === speakingBlock?.id)
  if (!block) {
    // Can't be missing: a part only counts as speaking after this same catalog matched its title
    // to the definition.
    const definition = catalog.find(({ key }) => key === SPEAKING)!
    block = { ...blockFromDefinition(definition), order: slot }
    split.blocks.push(block)
  }
  // Changes the block in place. That is a copy made during this split, so the caller's block keeps
  // its content.
  Object.assign(block, { content: text, splitDecision: 'split' })
  return [block]
}

function mergeSpeakingParts({ speaking, speakingBlock, profile }: SpeakingParts): string {
  const own = speakingStyleFieldKey(profile)
  // The block's own text leads; the profile's field does so only where the block is empty.
  const base = speakingBlock?.content.trim() || (own && profileText(profile, own))
  const texts = [
    base,
    profileText(profile, 'expression_style'),
    profileText(profile, SPEAKING),
    ...speaking.map(({ title, content }, at) => (at ? `【${title}】\n${content}` : content)),
  ]
  // The Set drops exact repeats, which arise because the base may be one of the two fields again:
  // 慢, 冷, 慢 becomes 慢, 冷.
  return joinParts(...new Set(texts))
}

/** For a profile that comes from outside: its long text as one block, or split. */
export function applySplitDecisionToProfile(
  profile: StructuredProfile,
  catalog: DetailedSettingCatalog,
  decision: SplitDecision,
  speakingFieldHint: SpeakingField = '',
): { profile: StructuredProfile; tooLong: boolean } {
  const unchanged = { profile, tooLong: false }
  const { role_summary: summary } = profile
  if (typeof summary !== 'string' || !hasSplitCandidates(summary)) return unchanged
  const blocks = detailedBlocksFromProfile(null, summary, catalog)
  const experience = blocks.find(({ definitionKey }) => definitionKey === EXPERIENCE)
  if (!experience) return unchanged
  if (decision === 'keep') {
    // Only the answer and the blocks are added here; the summary isn't rewritten.
    const kept = markBlockKeep(blocks, experience.id)
    return {
      ...unchanged,
      profile: { ...profile, [DETAILED_SPLIT_KEY]: decision, [DETAILED_BLOCKS_KEY]: kept },
    }
  }
  const split = splitDetailedBlockByHeadings(blocks, experience.id, catalog, profile, speakingFieldHint)
  if (split.tooLong) return { profile, tooLong: true }
  // The order matters: the new fields must override the profile's, emptied ones included, and the
  // summary is built from the blocks so that both say the same.
  return {
    tooLong: false,
    profile: {
      ...profile,
      ...split.fields,
      [DETAILED_SPLIT_KEY]: decision,
      [DETAILED_BLOCKS_KEY]: split.blocks,
      role_summary: serializeRoleSummary(split.blocks, catalog),
    },
  }
}
