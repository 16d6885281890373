/*
 * Builds the request that tells the server what a character already has and what may be written.
 * Written blocks and a few plain profile texts become the filled parts, the catalog's entries
 * become the blanks with a length limit each, and the space in use goes into the limits. An entry
 * stands among the blanks even when it has text, so the filled list is what tells the two apart.
 */
import {
  DETAILED_SETTINGS_PAGE_MAX,
  LONG_TEXT_MAX_LENGTH,
  PERSONAL_EXPERIENCE_MAX_LENGTH,
  profileFieldMaxLength,
} from '@/characters/data/profile-limits'
import { listOf } from '@/platform/read-values'
import { detailedBlockDisplayTitle, detailedBlockMaxLength } from '../../../data/detailed-block-view'
import { detailedDefinitionTitle, type DetailedSettingCatalog } from '../../../data/detailed-setting-catalog'
import { roleSummaryLength } from '../../../data/role-summary-text'
import type { CreateFlowState } from '../../../flow/create-flow-state'
import type { DetailedBlocks } from '../use-detailed-blocks'
import type { WriterDetailCompletionRequest } from './detail-completion-bridge'

const CATCHPHRASE_TITLE = '口头禅'
const PROFILE_KEYS = ['gender', 'age', 'birthday', 'mbti', 'personality', 'occupation']

const standardLimit = (key: string): number => {
  if (key === 'personal_experience') return PERSONAL_EXPERIENCE_MAX_LENGTH
  // A limit of zero or none from profileFieldMaxLength falls through to the general one; for other
  // keys it isn't asked.
  return (key === 'speaking_style' && profileFieldMaxLength(key)) || LONG_TEXT_MAX_LENGTH
}

/** With `reroll` nothing counts as written. */
export function buildCompletionSnapshot(
  rp: CreateFlowState,
  { blocks, catalog, pageLength }: DetailedBlocks,
  reroll: boolean,
): WriterDetailCompletionRequest {
  const list = blocks.value
  // On a reroll the old texts are to be replaced, so they take up no room: 300 characters in use
  // are reported as 0.
  const used = (count: number) => (reroll ? 0 : count)
  return {
    profile: {
      name: rp.displayName.trim(),
      ...Object.fromEntries(PROFILE_KEYS.map((key) => [key, textIn(rp, key)])),
      hobbies: textIn(rp, 'hobbies'),
    },
    filled: reroll ? [] : filledParts(rp, list, catalog.value),
    blanks: blankParts(rp, list, catalog.value),
    limits: {
      pageMax: DETAILED_SETTINGS_PAGE_MAX,
      pageUsed: used(pageLength.value),
      summaryMax: Math.trunc(rp.roleSummaryMaxLength) || 0,
      summaryUsed: used(roleSummaryLength(list, catalog.value)),
      filledBlockCount: used(list.filter(({ content }) => content.trim()).length),
    },
  }
}

/**
 * A list is joined into one text, such as 甲、乙; a value of another kind goes through text(key).
 */
function textIn({ profile, text }: CreateFlowState, key: string): string {
  const value = profile[key]
  return Array.isArray(value) ? listOf(value).map(String).join('、') : text(key)
}

type Blocks = DetailedBlocks['blocks']['value']

function filledParts(rp: CreateFlowState, blocks: Blocks, catalog: DetailedSettingCatalog) {
  const inBlocks = blocks.map((block) => ({
    key: block.definitionKey ?? 'custom',
    title: detailedBlockDisplayTitle(block, catalog).trim(),
    content: block.content.trim(),
  }))
  // A written speaking block outranks the two profile fields for speech, so the style isn't told
  // twice. An empty block lets the fields in.
  const speaksInBlock = inBlocks.some(({ key, content }) => key === 'speaking_style' && content)
  const speakingTitle = detailedDefinitionTitle(catalog.find(({ key }) => key === 'speaking_style'))
  const inFields = ['catchphrase', ...(speaksInBlock ? [] : ['expression_style', 'speaking_style'])].map(
    (key) => ({
      key,
      title: key === 'catchphrase' ? CATCHPHRASE_TITLE : speakingTitle || '说话风格',
      content: rp.text(key),
    }),
  )
  return [...inBlocks, ...inFields].filter(({ title, content }) => title && content)
}

function blankParts({ template }: CreateFlowState, blocks: Blocks, catalog: DetailedSettingCatalog) {
  const parts = catalog
    .filter(({ mode }) => mode !== 'custom')
    .map((definition) => {
      const { key } = definition
      const block = blocks.find(({ definitionKey }) => definitionKey === key)
      // An existing block is measured by its own limit; a definition without a block gets the
      // standard one for its key.
      const maxLength = block ? detailedBlockMaxLength(block, catalog) : standardLimit(key)
      return { key, title: detailedDefinitionTitle(definition), maxLength, inSummary: true }
    })
  // The catchphrase is offered only if the template has a field for it. It lives in that field and
  // not in the long text, hence inSummary is false.
  if (!template?.fields.some(({ key }) => key === 'catchphrase')) return parts
  const maxLength = LONG_TEXT_MAX_LENGTH
  return [...parts, { key: 'catchphrase', title: CATCHPHRASE_TITLE, maxLength, inSummary: false }]
}
