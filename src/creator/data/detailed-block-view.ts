/*
 * Answers what the editor has to know to show a block: its title, its placeholder, what the user
 * may do with it and how long it may become. Everything is derived from the block together with
 * its definition in the catalog, and nothing is changed. The length functions build on each other:
 * one block's count, the sum over the blocks, then the limit of one block as what the others leave
 * over.
 */
import {
  LONG_TEXT_MAX_LENGTH,
  PERSONAL_EXPERIENCE_MAX_LENGTH,
  trimmedLength,
} from '@/characters/data/profile-limits'
import { ROLE_SUMMARY_BLOCK_TITLE_SLACK } from '@/characters/data/role-summary-blocks'
import { definitionOf, type DetailedSettingBlock } from './detailed-blocks'
import { detailedDefinitionTitle, fillPronoun, type DetailedSettingCatalog } from './detailed-setting-catalog'

const UNTITLED = '自定义设定'

/** Whatever the character's pronoun is, a title says "Ta". */
export function detailedBlockDisplayTitle(
  block: DetailedSettingBlock,
  catalog: DetailedSettingCatalog,
): string {
  const definition = definitionOf(block, catalog)
  const own = block.title.trim()
  const given = detailedDefinitionTitle(definition)
  // In a custom block the user's title wins; in the others the catalog's does, so a title stored
  // under an older catalog doesn't show. A block without a title in either place gets the
  // fallback.
  return (definition?.mode === 'custom' ? own || given : given || own) || UNTITLED
}

export function detailedBlockPlaceholder(
  block: DetailedSettingBlock,
  catalog: DetailedSettingCatalog,
  pronoun: string,
): string {
  return fillPronoun(definitionOf(block, catalog)?.placeholder || '有关Ta的设定', pronoun)
}

/**
 * The definition decides, even when it says false. Without one, only a block with a null key is
 * the user's own; a key that the catalog doesn't know leaves the title locked.
 */
export const isDetailedBlockTitleEditable = (
  block: DetailedSettingBlock,
  catalog: DetailedSettingCatalog,
): boolean => definitionOf(block, catalog)?.titleEditable ?? block.definitionKey === null

/**
 * Follows the same rule as the title: a block with an unknown key can't be removed.
 */
export const isDetailedBlockRemovable = (
  block: DetailedSettingBlock,
  catalog: DetailedSettingCatalog,
): boolean => definitionOf(block, catalog)?.removable ?? block.definitionKey === null

export const detailedBlockTitleMaxLength = (
  block: DetailedSettingBlock,
  catalog: DetailedSettingCatalog,
): number => definitionOf(block, catalog)?.titleMaxLength ?? 20

/** What a block counts: its text, and its title where that is a long one. */
export function countDetailedBlockLength(
  block: DetailedSettingBlock,
  catalog: DetailedSettingCatalog,
): number {
  const length = trimmedLength(block.content)
  // An empty block costs nothing, however long its title is.
  if (!length) return 0
  const title = trimmedLength(detailedBlockDisplayTitle(block, catalog))
  // Only the part of the title beyond the slack counts: with a slack of 20, a title of 25
  // characters adds 5 to the text.
  return length + Math.max(0, title - ROLE_SUMMARY_BLOCK_TITLE_SLACK)
}

export function detailedBlockMaxLength(block: DetailedSettingBlock, catalog: DetailedSettingCatalog): number {
  const definition = definitionOf(block, catalog)
  const standard =
    definition?.key === 'personal_experience' ? PERSONAL_EXPERIENCE_MAX_LENGTH : LONG_TEXT_MAX_LENGTH
  // A definition can lower the standard limit but not raise it.
  return Math.min(standard, definition?.maxLength ?? Infinity)
}

const countAll = (blocks: readonly DetailedSettingBlock[], catalog: DetailedSettingCatalog) =>
  blocks.reduce((sum, block) => sum + countDetailedBlockLength(block, catalog), 0)

/**
 * Catchphrase and expression style take from the same room as the blocks.
 */
export const countDetailedSettingsPageLength = (
  blocks: readonly DetailedSettingBlock[],
  catalog: DetailedSettingCatalog,
  catchphrase: unknown,
  expressionStyle: unknown,
): number => countAll(blocks, catalog) + trimmedLength(catchphrase) + trimmedLength(expressionStyle)

/** How long a block may become while all of them share `total`. */
export function detailedBlockInputLimit(
  blocks: readonly DetailedSettingBlock[],
  blockId: string,
  catalog: DetailedSettingCatalog,
  total: number,
): number {
  // A negative total counts as no room at all.
  const room = Math.max(0, total)
  const block = blocks.find(({ id }) => id === blockId)
  // A block that isn't in the list yet may use the whole room.
  if (!block) return room
  const others = countAll(
    blocks.filter((each) => each !== block),
    catalog,
  )
  // With a total of 200 and 105 used by the others, 95 are left, unless the block's own limit is
  // lower. Others that fill the room already leave 0, not a negative limit.
  return Math.min(detailedBlockMaxLength(block, catalog), Math.max(0, room - others))
}
