/*
 * Holds the block type and the operations on a list of blocks: reading stored ones, sorting,
 * filling gaps and adding. Functions return new lists or single blocks and leave their input as it
 * is. Three rules are kept when a stored list is read: ids are unique, a definition that isn't
 * custom has at most one block, and an unknown key becomes null. The catalog is passed in each
 * time, so the same stored blocks can be read against another template.
 */
import { isDictionary, listOf, textOf, trimmedText } from '@/platform/read-values'
import {
  wholeFromZero,
  type DetailedSettingCatalog,
  type DetailedSettingDefinition,
} from './detailed-setting-catalog'

/** Of the profile: the blocks, kept beside the text that is made of them. */
export const DETAILED_BLOCKS_KEY = 'writer_detailed_setting_blocks'

export type SplitDecision = 'keep' | 'split'

/** One titled part of a character's long description. */
export interface DetailedSettingBlock {
  id: string
  /** Null for a title of the user's own that no definition names. */
  definitionKey: string | null
  title: string
  content: string
  /**
   * Sorts the blocks; equal values are allowed and settled by key and id.
   */
  order: number
  /** Whether a long text with headings was to become several blocks. */
  splitDecision?: SplitDecision
}

type Blocks = readonly DetailedSettingBlock[]

/** Under their older names. */
const RENAMED: Record<string, string> = { food_preferences: 'likes_dislikes', residence: 'life_residence' }

/**
 * Tells apart ids that are made within the same millisecond.
 */
let customIds = 0
export const newCustomBlockId = (): string =>
  `writer-custom-block-${Date.now().toString(36)}-${(customIds += 1)}`

export const definitionOf = ({ definitionKey }: DetailedSettingBlock, catalog: DetailedSettingCatalog) =>
  catalog.find(({ key }) => key === definitionKey)

const hasBlockOf = (blocks: Blocks, key: string) => blocks.some(({ definitionKey }) => definitionKey === key)

/**
 * One past the highest: 10 and 30 give 31. The 0 makes an empty list start at 1, where the maximum
 * of nothing would be minus infinity.
 */
const nextOrder = (blocks: Blocks) => Math.max(0, ...blocks.map(({ order }) => order)) + 1

export function normalizeDetailedBlocks(
  raw: unknown,
  catalog: DetailedSettingCatalog,
): DetailedSettingBlock[] {
  const blocks: DetailedSettingBlock[] = []
  listOf(raw).forEach((stored, at) => {
    if (!isDictionary(stored)) return
    const storedKey = trimmedText(stored.definitionKey)
    // The new name of a key comes first; if the catalog lacks it, the stored key is tried as it
    // is.
    const definition =
      catalog.find(({ key }) => key === RENAMED[storedKey]) ?? catalog.find(({ key }) => key === storedKey)
    const isCustom = !definition || definition.mode === 'custom'
    // The first block of a definition wins. Custom blocks share a key and may repeat.
    if (!isCustom && hasBlockOf(blocks, definition.key)) return

    // A missing id is taken from the definition, so it stays the same from one reading to the
    // next. Custom blocks have no such id and get a new one below.
    const id = trimmedText(stored.id) || (isCustom ? '' : blockFromDefinition(definition).id)
    // Also false for an id that an earlier block uses, as two blocks with one id couldn't be told
    // apart.
    const isFree = id && !blocks.some((block) => block.id === id)
    const { splitDecision } = stored
    // An order of 0 is valid and kept. Without a usable one the definition's applies, or 100 plus
    // the position in the stored list, which puts unknown blocks in their stored sequence.
    blocks.push({
      id: isFree ? id : newCustomBlockId(),
      definitionKey: definition?.key ?? null,
      title: trimmedText(stored.title) || (isCustom ? '' : definition.title),
      content: textOf(stored.content),
      order: wholeFromZero(stored.order) ?? definition?.order ?? 100 + at,
      ...((splitDecision === 'keep' || splitDecision === 'split') && { splitDecision }),
    })
  })
  return blocks
}

/**
 * Compares plain strings, so the sequence doesn't depend on the locale.
 */
const compareIds = (a: string, b: string) => (a < b ? -1 : Number(a > b))

export function sortDetailedBlocks(blocks: Blocks): DetailedSettingBlock[] {
  // At equal order, blocks with a key come before those without, and ids settle the rest. The copy
  // matters, as sort would rearrange the caller's list.
  return [...blocks].sort(
    (a, b) =>
      a.order - b.order ||
      Number(a.definitionKey === null) - Number(b.definitionKey === null) ||
      compareIds(a.id, b.id),
  )
}

export function ensureAlwaysBlocks(blocks: Blocks, catalog: DetailedSettingCatalog): DetailedSettingBlock[] {
  // Missing blocks come in empty with the catalog's order, so sorting puts them in their usual
  // place and not at the end.
  const missing = catalog.filter(({ mode, key }) => mode === 'always' && !hasBlockOf(blocks, key))
  return sortDetailedBlocks([...blocks, ...missing.map(blockFromDefinition)])
}

export function blockFromDefinition(definition: DetailedSettingDefinition): DetailedSettingBlock {
  const { key, mode, title, order } = definition
  // Built from the key alone, so making the block again gives the same id. Every mode but "always"
  // gets the optional form.
  const id = `writer-${mode === 'always' ? 'fixed' : 'optional'}-block:${key}`
  return { id, definitionKey: key, title, content: '', order }
}

export const missingOptionalDefinitions = (
  blocks: Blocks,
  catalog: DetailedSettingCatalog,
): DetailedSettingDefinition[] =>
  catalog.filter(({ mode, key }) => mode === 'optional' && !hasBlockOf(blocks, key))

export function addOptionalDetailedBlock(
  blocks: Blocks,
  definition: DetailedSettingDefinition,
): DetailedSettingBlock[] {
  // A definition of another mode, or one that has its block already, changes nothing; the caller
  // still gets a new list.
  if (definition.mode !== 'optional' || hasBlockOf(blocks, definition.key)) return [...blocks]
  // The order comes from the blocks and not from the definition, so the new block lands at the
  // end: after 10, 20 and 30 it gets 31, where the catalog might say 70.
  return sortDetailedBlocks([...blocks, { ...blockFromDefinition(definition), order: nextOrder(blocks) }])
}

const customDefinition = (catalog: DetailedSettingCatalog) => catalog.find(({ mode }) => mode === 'custom')

export function canAddCustomDetailedBlock(blocks: Blocks, catalog: DetailedSettingCatalog): boolean {
  const custom = customDefinition(catalog)
  if (!custom) return false
  // Counts only blocks with the custom definition's key; those with a null key don't use up the
  // maximum.
  const count = blocks.filter(({ definitionKey }) => definitionKey === custom.key).length
  // No maximum means no limit, while 0 allows none.
  return custom.maxCount === undefined || count < custom.maxCount
}

/**
 * Makes the block without adding it to the list and without looking at the maximum, which the
 * caller has to ask about first. A catalog without a custom definition gives it a null key.
 */
export function newCustomDetailedBlock(
  catalog: DetailedSettingCatalog,
  blocks: Blocks,
): DetailedSettingBlock {
  const definitionKey = customDefinition(catalog)?.key ?? null
  return { id: newCustomBlockId(), definitionKey, title: '', content: '', order: nextOrder(blocks) }
}

/**
 * An absent block and an empty one give the same empty string.
 */
export const appearanceBlockContent = (blocks: Blocks): string =>
  blocks.find(({ definitionKey }) => definitionKey === 'appearance_description')?.content ?? ''
