/*
 * Merges the server's items into the detailed blocks and the two spoken fields, and tells whether
 * anything was applied. The blocks are worked out first and committed as a whole; fields are set
 * only after that commit succeeds, so a rejected result leaves them untouched. Texts that
 * `isNewer` reports as written in the meantime win over the server's.
 */
import {
  DETAILED_SETTINGS_PAGE_MAX,
  LONG_TEXT_MAX_LENGTH,
  profileFieldMaxLength,
} from '@/characters/data/profile-limits'
import {
  addOptionalDetailedBlock,
  blockFromDefinition,
  canAddCustomDetailedBlock,
  newCustomDetailedBlock,
  sortDetailedBlocks,
  type DetailedSettingBlock,
} from '../../../data/detailed-blocks'
import type { DetailedSettingCatalog } from '../../../data/detailed-setting-catalog'
import type { CreateFlowState } from '../../../flow/create-flow-state'
import {
  isFilledItem,
  mergeCompletionBlocks,
  type CompletionAddition,
  type CompletionItem,
  type CompletionMerge,
} from '../merge-completion-blocks'
import type { DetailedBlocks } from '../use-detailed-blocks'
import type { CompletionOutcome } from './detail-completion-bridge'

const SPOKEN_KEYS = ['catchphrase', 'expression_style'] as const

/** Whether a text was written since the server was asked: it then stays. `key` is a block's id or a field's key. */
export type IsNewerText = (key: string, text: string) => boolean

/** Takes over what the server has written, as far as the limits let it in. */
export function applyCompletionResult(
  rp: CreateFlowState,
  detailed: DetailedBlocks,
  items: readonly CompletionItem[],
  reroll: boolean,
  isNewer: IsNewerText = () => false,
): CompletionOutcome {
  if (!items.some(isFilledItem)) return 'unchanged'
  const catalog = detailed.catalog.value
  const before = detailed.blocks.value
  const merge = mergeCompletionBlocks(before, items, catalog, reroll, rp.pronoun)
  // Blocks are matched by position, which needs the merge to keep their order; new ones are held
  // apart in `additions`. A newer text brings back the very same object, so the comparison by
  // identity below doesn't count it as a change.
  merge.blocks = merge.blocks.map((block, at) =>
    isNewer(block.id, before[at]!.content) ? before[at]! : block,
  )
  const spoken = Object.fromEntries(
    SPOKEN_KEYS.map((key) => [key, isNewer(key, rp.text(key)) ? rp.text(key) : spokenText(merge, key)]),
  )
  const texts = { catchphrase: spoken.catchphrase!, expressionStyle: spoken.expression_style! }
  const next = merge.additions.reduce((blocks, addition) => place(blocks, addition, catalog), merge.blocks)
  // On a reroll the spoken texts are committed together with the blocks. Otherwise they are left
  // out here and each has to fit on the page by itself further down.
  if (!detailed.commit(next, reroll ? texts : undefined)) return 'rejected'

  const speaksInBlock = next.some(({ definitionKey }) => definitionKey === 'speaking_style')
  let hasChanged = merge.additions.length > 0 || merge.blocks.some((block, at) => block !== before[at])
  const set = (key: string, text: string): void => {
    if (text === rp.text(key)) return
    rp.setField(key, text)
    hasChanged = true
  }
  if (reroll) {
    // On a reroll an empty text is set as well, so an old phrase that got no replacement is
    // cleared.
    for (const key of SPOKEN_KEYS) set(key, spoken[key]!)
    // The speaking style now stands in a block, so the separate field is emptied unless it was
    // just written.
    if (speaksInBlock && !isNewer('speaking_style', rp.text('speaking_style'))) set('speaking_style', '')
    return hasChanged ? 'applied' : 'unchanged'
  }
  for (const key of SPOKEN_KEYS) {
    const text = spoken[key]
    // The text about to be replaced doesn't count: if the page has 500 characters and this field
    // 20 of them, the new text is added to 480. It is worked out again for each key, so the first
    // one set counts for the second.
    const others = detailed.pageLengthOf(detailed.blocks.value) - rp.text(key).length
    if (text && others + text.length <= DETAILED_SETTINGS_PAGE_MAX) set(key, text)
  }
  return hasChanged ? 'applied' : 'unchanged'
}

function spokenText({ fields }: CompletionMerge, wanted: (typeof SPOKEN_KEYS)[number]): string {
  const text = fields.find(({ key }) => key === wanted)?.content.trim() ?? ''
  // A text over its limit is dropped whole, not cut; without a reroll the empty result leaves the
  // field as it is.
  return text.length > (profileFieldMaxLength(wanted) ?? LONG_TEXT_MAX_LENGTH) ? '' : text
}

/** An addition for which there is no place is left out. */
function place(
  blocks: DetailedSettingBlock[],
  addition: CompletionAddition,
  catalog: DetailedSettingCatalog,
): DetailedSettingBlock[] {
  const { content } = addition
  if ('title' in addition) {
    const { title } = addition
    // Without a title or room for another custom block, the list comes back unchanged.
    if (!title || !canAddCustomDetailedBlock(blocks, catalog)) return blocks
    return sortDetailedBlocks([...blocks, { ...newCustomDetailedBlock(catalog, blocks), title, content }])
  }
  const definition = catalog.find(({ key, mode }) => key === addition.definitionKey && mode !== 'custom')
  if (!definition) return blocks
  const isKnown = blocks.some(({ definitionKey }) => definitionKey === definition.key)
  const added =
    isKnown || definition.mode === 'optional' ? addOptionalDetailedBlock(blocks, definition) : null
  // However the block got into the list, its content is written in this last step, found by the
  // definition's key.
  return (added ?? sortDetailedBlocks([...blocks, blockFromDefinition(definition)])).map((block) =>
    block.definitionKey === definition.key ? { ...block, content } : block,
  )
}
