import type { StructuredProfile } from '@/characters/data/character'
import { detailedBlockDisplayTitle } from './detailed-block-view'
import {
  blockFromDefinition,
  DETAILED_BLOCKS_KEY,
  ensureAlwaysBlocks,
  newCustomBlockId,
  normalizeDetailedBlocks,
  sortDetailedBlocks,
  type DetailedSettingBlock,
} from './detailed-blocks'
import {
  matchDefinitionByTitle,
  resolveDetailedSettingCatalog,
  type DetailedSettingCatalog,
} from './detailed-setting-catalog'

const PART = /【([^】]+)】\n?([\s\S]*?)(?=\n*【[^】]+】|$)/g

/** The blocks as the one text that the server keeps: a title in 【】, its text, a blank line. */
export function serializeRoleSummary(
  blocks: readonly DetailedSettingBlock[],
  catalog: DetailedSettingCatalog,
): string {
  return sortDetailedBlocks(blocks)
    .filter(({ content }) => content.trim())
    .map((block) => {
      const title = detailedBlockDisplayTitle(block, catalog).replaceAll('】', '')
      return `【${title}】\n${block.content.trim()}`
    })
    .join('\n\n')
}

export const roleSummaryLength = (
  blocks: readonly DetailedSettingBlock[],
  catalog: DetailedSettingCatalog,
): number => serializeRoleSummary(blocks, catalog).length

/** The same profile with its one text made anew of the blocks, where it has any. */
export function withSummaryOfBlocks(profile: StructuredProfile, catalogList: unknown): StructuredProfile {
  const catalog = resolveDetailedSettingCatalog(catalogList)
  const blocks = normalizeDetailedBlocks(profile[DETAILED_BLOCKS_KEY], catalog)
  if (!blocks.some(({ content }) => content.trim())) return profile
  return { ...profile, [DETAILED_BLOCKS_KEY]: blocks, role_summary: serializeRoleSummary(blocks, catalog) }
}

/** Reads that text back. What stands before the first title begins the experience block, so that none is lost. */
function parseRoleSummary(text: string, catalog: DetailedSettingCatalog): DetailedSettingBlock[] {
  const whole = text.trim()
  const parts = [...whole.matchAll(PART)]
  if (!parts.length) return experienceBlocks(whole, catalog)

  const blocks: DetailedSettingBlock[] = []
  let freeOrder = Math.max(90, ...catalog.map(({ order }) => order)) + 1
  for (const [, heading = '', body = ''] of parts) {
    const title = heading.trim()
    const content = body.trim()
    if (!title && !content) continue
    const definition = matchDefinitionByTitle(title, catalog)
    const isNew = definition && !blocks.some(({ definitionKey }) => definitionKey === definition.key)
    if (isNew) blocks.push({ ...blockFromDefinition(definition), content })
    else {
      blocks.push({ id: newCustomBlockId(), definitionKey: null, title, content, order: freeOrder })
      freeOrder += 1
    }
  }
  const lead = whole.slice(0, parts[0]?.index).trim()
  return ensureAlwaysBlocks(blocks, catalog).map((block) =>
    lead && block.definitionKey === 'personal_experience'
      ? { ...block, content: [lead, block.content].filter(Boolean).join('\n') }
      : block,
  )
}

const experienceBlocks = (text: string, catalog: DetailedSettingCatalog) =>
  ensureAlwaysBlocks([], catalog).map((block) =>
    block.definitionKey === 'personal_experience' ? { ...block, content: text.trim() } : block,
  )

/** The stored blocks, or else the text: as one block, unless the user has had it split. */
export function detailedBlocksFromProfile(
  rawBlocks: unknown,
  roleSummary: string,
  catalog: DetailedSettingCatalog,
  decision = '',
): DetailedSettingBlock[] {
  const stored = normalizeDetailedBlocks(rawBlocks, catalog)
  if (stored.length) return ensureAlwaysBlocks(stored, catalog)
  return decision === 'split'
    ? parseRoleSummary(roleSummary, catalog)
    : experienceBlocks(roleSummary, catalog)
}
