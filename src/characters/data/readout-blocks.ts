/*
 * Builds the titled blocks of a character's long description for the readout sections and for
 * cards. Both exported functions resolve a catalog of block definitions, let `readBlocks` merge in
 * how the character speaks, and then trim and title the result. They differ in the keys they give,
 * in whether blank blocks can stay, and in what happens when no block is left.
 */
import { detailedBlockDisplayTitle } from '@/creator/data/detailed-block-view'
import { DETAILED_BLOCKS_KEY, type DetailedSettingBlock } from '@/creator/data/detailed-blocks'
import {
  detailedDefinitionTitle,
  normalizeDetailedSettingCatalog,
  resolveDetailedSettingCatalog,
  type DetailedSettingCatalog,
} from '@/creator/data/detailed-setting-catalog'
import { detailedBlocksFromProfile } from '@/creator/data/role-summary-text'
import {
  joinSpeakingStyleTexts,
  profileSplitDecision,
  writerTitleOfField,
} from '@/creator/data/writer-fields'
import { textOf } from '@/platform/read-values'
import type { StructuredProfile } from './character'
import type { EditorTemplateField } from './editor-template'

export interface ProfileReadoutBlock {
  key: string
  title: string
  content: string
}

const SPEAKING_STYLE = 'speaking_style'

/** A character's long description in titled parts, with how they speak among them. */
function readBlocks(profile: StructuredProfile, catalog: DetailedSettingCatalog): DetailedSettingBlock[] {
  const blocks = detailedBlocksFromProfile(
    profile[DETAILED_BLOCKS_KEY],
    textOf(profile.role_summary),
    catalog,
    profileSplitDecision(profile),
  )
  const spoken = joinSpeakingStyleTexts(profile)
  if (!spoken) return blocks
  // A block for the speaking style that has text keeps it; the text from the profile's own fields
  // only fills a blank one. Without such a block, one is added at the end.
  if (blocks.some(({ definitionKey }) => definitionKey === SPEAKING_STYLE)) {
    return blocks.map((block) =>
      block.definitionKey === SPEAKING_STYLE && !block.content.trim() ? { ...block, content: spoken } : block,
    )
  }
  const title = detailedDefinitionTitle(catalog.find(({ key }) => key === SPEAKING_STYLE)) || '说话风格'
  const id = 'speaking-style-field'
  return [...blocks, { id, definitionKey: SPEAKING_STYLE, title, content: spoken, order: 30 }]
}

export function sectionDetailBlocks(
  profile: StructuredProfile,
  summaryField: EditorTemplateField,
  includeEmpty: boolean,
  allowFallback: boolean,
): ProfileReadoutBlock[] {
  const catalog = normalizeDetailedSettingCatalog(summaryField.ui.detailedSettingCatalog, allowFallback)
  // The position is part of the key because several blocks can share a definition, or have none
  // and all be `custom`. It is counted after the filter.
  const blocks = readBlocks(profile, catalog)
    .filter(({ content }) => includeEmpty || content.trim())
    .map((block, at) => ({
      key: `${block.definitionKey ?? 'custom'}:${at}`,
      title: detailedBlockDisplayTitle(block, catalog),
      content: block.content.trim(),
    }))
  const whole = textOf(profile.role_summary).trim()
  // The undivided description is the last resort: one empty `work` block and the summary 旧文 give a
  // single block with 旧文. With `includeEmpty` the blank block stays and the summary is not used.
  if (blocks.length || !whole) return blocks
  return [{ key: 'role_summary', title: writerTitleOfField(summaryField, '角色设定'), content: whole }]
}

/**
 * Blank blocks are dropped in every case, and there is no step back to the undivided description,
 * so the list can be empty while a summary exists.
 */
export function cardDetailBlocks(profile: StructuredProfile, catalogList?: unknown): ProfileReadoutBlock[] {
  const catalog = resolveDetailedSettingCatalog(catalogList)
  return readBlocks(profile, catalog)
    .filter(({ content }) => content.trim())
    .map((block) => ({
      key: block.id,
      title: detailedBlockDisplayTitle(block, catalog),
      content: block.content.trim(),
    }))
}
