/*
 * Merges generated items into the list of blocks and leaves both inputs untouched. Items with a
 * key and content become parts; each block in turn takes the first open part that fits it. Parts
 * no block has taken end up as additions or as texts for two profile fields. The caller gets the
 * outcome as a proposal and applies it itself.
 */
import { trimmedText } from '@/platform/read-values'
import type { DetailedSettingBlock } from '../../data/detailed-blocks'
import {
  fillPronoun,
  type DetailedSettingCatalog,
  type DetailedSettingDefinition,
} from '../../data/detailed-setting-catalog'

/** One part of what the server has written. */
export interface CompletionItem {
  key?: string
  title?: string
  content?: string
}

export type CompletionAddition =
  { definitionKey: string; content: string } | { title: string; content: string }

export interface CompletionMerge {
  blocks: DetailedSettingBlock[]
  /** For what no block has a place. */
  additions: CompletionAddition[]
  fields: { key: 'catchphrase' | 'expression_style'; content: string }[]
  changed: boolean
}

const CUSTOM = 'custom'
const TITLE_MAX_LENGTH = 20

interface Part {
  key: string
  title: string
  content: string
  definition: DetailedSettingDefinition | undefined
}

export const isFilledItem = ({ key, content }: CompletionItem): boolean =>
  trimmedText(key) !== '' && trimmedText(content) !== ''

/** Puts what the server has written where it belongs. With `reroll` it takes the place of all that was there. */
export function mergeCompletionBlocks(
  blocks: readonly DetailedSettingBlock[],
  items: readonly CompletionItem[],
  catalog: DetailedSettingCatalog = [],
  reroll = false,
  pronoun = 'Ta',
): CompletionMerge {
  const parts = items.filter(isFilledItem).map((item) => readPart(item, catalog, pronoun))
  const merge: CompletionMerge = { blocks: [...blocks], additions: [], fields: [], changed: false }
  // Without a usable part nothing is emptied, even with `reroll`, so an empty answer can't wipe
  // what the user has.
  if (!parts.length) return merge

  // A Set keeps the order of the items, so the earlier of two fitting parts wins. A part leaves it
  // once placed and can't fill a second block.
  const open = new Set(parts)
  /** A definition is filled once. */
  const claimed = new Set<string>()
  merge.blocks = blocks.map((block) => {
    const part = [...open].find((each) => fits(each, block, claimed))
    if (part) {
      open.delete(part)
      if (part.definition) claimed.add(part.definition.key)
    }
    // Both helpers hand back the very same object when nothing has to change. The comparison by
    // identity below relies on that, so a helper that copied every time would make `changed` true
    // for nothing.
    const next = part ? filledWith(block, part) : emptied(block, reroll)
    merge.changed ||= next !== block
    return next
  })

  for (const { key, title, content, definition } of open) {
    const ownTitle = (title || key).slice(0, TITLE_MAX_LENGTH)
    if (definition) {
      // Two items for one definition: the first has filled a block or become an addition, the
      // second is dropped here without setting `changed`.
      if (claimed.has(definition.key)) continue
      claimed.add(definition.key)
      merge.additions.push({ definitionKey: definition.key, content })
    } else if (key === 'catchphrase' || key === 'expression_style') merge.fields.push({ key, content })
    else merge.additions.push({ title: ownTitle, content })
    merge.changed = true
  }
  return merge
}

function readPart(item: CompletionItem, catalog: DetailedSettingCatalog, pronoun: string): Part {
  const [key, title, content] = [item.key, item.title, item.content].map(trimmedText) as [
    string,
    string,
    string,
  ]
  // Entries in `custom` mode are left out, so no part can be tied to one by key, title or alias.
  const known = catalog.filter(({ mode }) => mode !== 'custom')
  // Names are compared both with the character's pronoun and with 'Ta', as the title that comes
  // back may carry either.
  const isNamed = (definition: DetailedSettingDefinition) =>
    [definition.title, ...(definition.aliases ?? [])]
      .flatMap((name) => [fillPronoun(name, pronoun).trim(), fillPronoun(name, 'Ta').trim()])
      .some((name) => name === key || (title !== '' && name === title))
  // The key is looked up in the whole catalog before any name is, so an alias of an early entry
  // can't beat the exact key of a later one.
  return { key, title, content, definition: known.find((each) => each.key === key) ?? known.find(isNamed) }
}

const isOwnTitled = ({ definitionKey }: DetailedSettingBlock) => !definitionKey || definitionKey === CUSTOM

function fits({ key, title, definition }: Part, block: DetailedSettingBlock, claimed: Set<string>): boolean {
  // A part with a definition goes by the definition's key alone; a similar title on a block of the
  // user's own doesn't attract it.
  if (definition) return block.definitionKey === definition.key && !claimed.has(definition.key)
  const own = block.title.trim()
  return block.id === key || (isOwnTitled(block) && own !== '' && (own === title || own === key))
}

const emptied = (block: DetailedSettingBlock, reroll: boolean) =>
  reroll && block.content.trim() ? { ...block, content: '' } : block

function filledWith(block: DetailedSettingBlock, { title, content }: Part): DetailedSettingBlock {
  const own = block.title.trim()
  // Only a block with a title of its own takes over the part's title, cut to 20 characters; an
  // empty one leaves the old title standing.
  const nextTitle = isOwnTitled(block) ? (title || own).slice(0, TITLE_MAX_LENGTH) : own
  return content === block.content.trim() && nextTitle === own
    ? block
    : { ...block, content, ...(isOwnTitled(block) && { title: nextTitle }) }
}
