/*
 * Works out the ordered list of cards for the details stage from the template's fields and the
 * blocks. The long text's field is replaced by one card for each block, and speech is shown by a
 * block or by a profile field, depending on which has text. Nothing is stored: the list is derived
 * anew on each call.
 */
import type { EditorTemplateField } from '@/characters/data/editor-template'
import type { DetailedSettingBlock } from '../../data/detailed-blocks'
import { speakingStyleFieldKey, writerStageOfField } from '../../data/writer-fields'
import { WRITER_DETAIL_STAGE } from '../../flow/create-stages'
import type { CreateFlowState } from '../../flow/create-flow-state'

export type DetailCard =
  | { id: string; kind: 'block'; block: DetailedSettingBlock }
  | { id: string; kind: 'field'; field: EditorTemplateField }

const SPEAKING_KEYS = ['speaking_style', 'expression_style']

/**
 * The prefixes keep the ids apart, since a block and a field may both be called speaking_style.
 */
const fieldCard = (field: EditorTemplateField): DetailCard => ({
  id: `field:${field.key}`,
  kind: 'field',
  field,
})
const blockCard = (block: DetailedSettingBlock): DetailCard => ({
  id: `block:${block.id}`,
  kind: 'block',
  block,
})

/** The template's field for how the character speaks. */
export function speakingFieldOf({ template, profile }: CreateFlowState): EditorTemplateField | undefined {
  const fieldOf = (key: string) => template?.fields.find((field) => field.key === key)
  const own = speakingStyleFieldKey(profile)
  // A key named by the profile is final, even if the template lacks that field; otherwise the
  // first of the two that the template has is taken.
  return own ? fieldOf(own) : SPEAKING_KEYS.map(fieldOf).find(Boolean)
}

/** What the stage lists: the blocks in the place of the long text, and the other texts around them. */
export function detailCards(
  rp: CreateFlowState,
  blocks: readonly DetailedSettingBlock[],
  isUnified: boolean,
): DetailCard[] {
  const fields = rp.template?.fields ?? []
  const speaking = speakingFieldOf(rp)
  const isSpeaking = ({ definitionKey }: DetailedSettingBlock) => definitionKey === 'speaking_style'

  function blockCards(): DetailCard[] {
    // An empty speaking block gives its place to the field, so the position in the list stays the
    // same.
    const cards = blocks.map((block) =>
      speaking && isSpeaking(block) && !block.content.trim() ? fieldCard(speaking) : blockCard(block),
    )
    // Without any speaking block the field comes last among the blocks; in unified mode it must
    // have text for that.
    const isAdded = speaking && !blocks.some(isSpeaking) && (!isUnified || rp.text(speaking.key))
    return isAdded ? [...cards, fieldCard(speaking)] : cards
  }

  const cards = fields
    .filter(
      (field) => writerStageOfField(field) === WRITER_DETAIL_STAGE && !SPEAKING_KEYS.includes(field.key),
    )
    .flatMap((field) => {
      // The speaking fields were filtered out above because this call places them.
      if (field.key === 'role_summary') return blockCards()
      return field.key === 'catchphrase' && !rp.text(field.key) ? [] : [fieldCard(field)]
    })
  if (!isUnified) return cards
  // In unified mode both speaking fields are shown if they have text, even those that the filter
  // left out. One that is already listed is skipped by its id.
  const written = ['expression_style', 'speaking_style'].flatMap((key) =>
    fields.filter((field) => field.key === key && rp.text(key)).map(fieldCard),
  )
  return [...cards, ...written.filter(({ id }) => !cards.some((card) => card.id === id))]
}
