/*
 * Splits a role summary at its 【title】 marks so that some parts can be examined and put back while
 * the rest stays untouched. extractCheckableRoleSummary and mergeCheckableRoleSummary belong
 * together: both split the same text the same way, so merging needs the text from which the parts
 * were taken. Other functions carry edits of the summary into the detailed blocks, rename titles
 * that hold a pronoun, and decide when such a rewrite is due.
 */
import type { StructuredProfile } from '@/characters/data/character'
import { textOf } from '@/platform/read-values'
import { DETAILED_BLOCKS_KEY, normalizeDetailedBlocks } from './detailed-blocks'
import { fillPronoun, type DetailedSettingCatalog } from './detailed-setting-catalog'

const TITLE_MARK = /【([^】]+)】/g
/** Joins parts that are examined together; nobody types it. */
const GAP = '\uE000'
const SEPARATOR = `\n${GAP}\n`
/** Only there does "我" mean the user by mistake. */
const CHECKED_TITLES = ['背景故事', '经历和故事']

interface SummaryPart {
  text: string
  isChecked: boolean
}

/** A text without titles is one part. */
function roleSummaryParts(text: string): SummaryPart[] {
  // Taking the mark out first keeps SEPARATOR from occurring inside a part, which would upset the
  // count when merging.
  const whole = text.replaceAll(GAP, '')
  const marks = [...whole.matchAll(TITLE_MARK)]
  const lead = whole.slice(0, marks[0]?.index)
  // A part runs from its title up to the next one. 'A【背景故事】B【外貌】C' gives 'A' and '【背景故事】B' as
  // checked, and '【外貌】C' as unchecked.
  const titled = marks.map(({ index, 1: title = '' }, at) => ({
    text: whole.slice(index, marks[at + 1]?.index),
    isChecked: CHECKED_TITLES.includes(title.trim()),
  }))
  // Empty text before the first title is left out, but a text without titles still gives one part,
  // even when empty.
  return lead || !marks.length ? [{ text: lead, isChecked: true }, ...titled] : titled
}

/** What of a role summary is examined for pronouns. */
export function extractCheckableRoleSummary(text: string): string {
  return roleSummaryParts(text)
    .filter(({ isChecked }) => isChecked)
    .map((part) => part.text)
    .join(SEPARATOR)
}

/** Puts the examined parts back; a text whose parts can't be told apart any more stays as it was. */
export function mergeCheckableRoleSummary(text: string, edited: string): string {
  const parts = roleSummaryParts(text)
  if (parts.length === 1 && !parts[0]?.text.match(TITLE_MARK)) return edited
  const pieces = edited.split(SEPARATOR)
  const checked = parts.filter(({ isChecked }) => isChecked)
  // Also covers a summary with no checked part: splitting '' gives one piece against none, so the
  // text stays.
  if (pieces.length !== checked.length) return text
  // Pieces are taken from the front in the order in which they were extracted.
  return parts.map((part) => (part.isChecked ? pieces.shift() : part.text)).join('')
}

/**
 * Takes off the title line, so that a part can be compared with a block's content, which has no
 * title.
 */
const bodyOf = ({ text }: SummaryPart) => text.replace(/^【[^】\n]*】[ \t]*\n?/, '').trim()

/** Sets the role summary, and carries what changed in it into the blocks. */
export function applyRoleSummaryEdit(
  profile: StructuredProfile,
  catalog: DetailedSettingCatalog,
  text: string,
): StructuredProfile {
  const next = { ...profile, role_summary: text }
  const blocks = normalizeDetailedBlocks(profile[DETAILED_BLOCKS_KEY], catalog)
  const before = roleSummaryParts(textOf(profile.role_summary)).map(bodyOf)
  const after = roleSummaryParts(text).map(bodyOf)
  // Old and new parts are matched by position, so an added or removed title means that only the
  // summary is set.
  if (!blocks.length || before.length !== after.length) return next

  before.forEach((old, at) => {
    const edited = after[at] ?? ''
    // An empty old body must be skipped, since every content includes ''.
    if (!old || old === edited) return
    // An exact match goes first, so a short body isn't replaced inside some other block that
    // happens to contain it.
    const same = blocks.find(({ content }) => content.trim() === old)
    const holder = same ?? blocks.find(({ content }) => content.includes(old))
    // The function as replacement keeps signs such as $& in the edited text literal.
    if (holder) holder.content = same ? edited : holder.content.replace(old, () => edited)
  })
  return { ...next, [DETAILED_BLOCKS_KEY]: blocks }
}

/** Titles that once held the character's pronoun now say "Ta". */
export function rewritePronounTitles(text: string, catalog: DetailedSettingCatalog): string {
  const titles = new Map<string, string>()
  for (const { title, aliases = [] } of catalog) {
    if (!title.includes('{pronoun}')) continue
    const older = aliases.filter((alias) => /^[她他]/.test(alias))
    // Both pronoun forms of the title lead to the Ta form, and so do aliases that begin with 她 or
    // 他.
    for (const name of [fillPronoun(title, '她'), fillPronoun(title, '他'), ...older]) {
      titles.set(name, fillPronoun(title, 'Ta'))
    }
  }
  return text.replace(TITLE_MARK, (mark, title: string) => {
    const renamed = titles.get(title.trim())
    return renamed === undefined ? mark : `【${renamed}】`
  })
}

export function needsPronounTitleRewrite(given: {
  split: string
  roleSummary: unknown
  catalog: DetailedSettingCatalog
}): boolean {
  const text = String(given.roleSummary ?? '').trim()
  return given.split === 'split' && text !== '' && rewritePronounTitles(text, given.catalog) !== text
}

export function shouldRewriteRoleSummaryOnPronounChange(given: {
  ready: boolean
  wasReady: boolean
  pronoun: string
  previousPronoun: string
  catalogEmpty: boolean
  roleSummary: string
}): boolean {
  const { ready, wasReady, pronoun, previousPronoun, catalogEmpty, roleSummary } = given
  // Both moments must be ready, so the pronoun's first arrival after loading doesn't count as a
  // change. An empty catalog blocks the rewrite only while there is text.
  if (!ready || !wasReady || (catalogEmpty && roleSummary.trim())) return false
  return pronoun !== previousPronoun
}
