/*
 * Presents a single template field in the shape of a block, so the editor of the blocks can show
 * it. The text stays in the profile: `editor` derives from it and `setContent` writes back to it,
 * without touching the list of blocks. What the blocks and the spoken texts share is the room on
 * the page, which is checked before each write.
 */
import { computed, type Ref } from 'vue'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import {
  DETAILED_SETTINGS_PAGE_MAX,
  LONG_TEXT_MAX_LENGTH,
  profileFieldMaxLength,
  trimmedLength,
} from '@/characters/data/profile-limits'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { CreateFlowState } from '../../flow/create-flow-state'
import { fieldPlaceholder, fieldTitle } from './field-view'
import type { DetailedBlocks } from './use-detailed-blocks'

const SPOKEN_KEYS = ['catchphrase', 'expression_style']

/** A field of the template in the editor of the blocks. */
export function useFieldEditing(
  rp: CreateFlowState,
  { catalog, blocks, pageLengthOf }: DetailedBlocks,
  field: Ref<EditorTemplateField | null>,
) {
  function limitOf({ key, maxLength }: EditorTemplateField): number {
    if (SPOKEN_KEYS.includes(key)) return LONG_TEXT_MAX_LENGTH
    // A limit of 0 counts as none, and the next source in the row is asked.
    return maxLength || profileFieldMaxLength(key) || rp.catchphraseMaxLength
  }

  const editor = computed(() => {
    if (!field.value) return null
    const { key } = field.value
    const limit = limitOf(field.value)
    const title = fieldTitle(field.value, catalog.value, rp.pronoun)
    // As typed: a blank at the end may be followed by a word.
    const content = String(rp.profile[key] ?? '')
    // This block is made up for display and never joins `blocks`; the prefix in its id marks it as
    // a field.
    return {
      block: { id: `writer-field:${key}`, definitionKey: null, title, content, order: 0 },
      displayTitle: title,
      placeholder: fieldPlaceholder(field.value, rp.pronoun),
      contentLimit: limit,
      contentMaxLength: limit,
    }
  })

  function setContent(content: string): void {
    const key = field.value?.key
    if (!key) return
    const before = String(rp.profile[key] ?? '')
    // The spoken texts as they would be after the write, since the profile still holds the old
    // ones.
    const texts = {
      catchphrase: key === 'catchphrase' ? content : rp.text('catchphrase'),
      expressionStyle: key === 'expression_style' ? content : rp.text('expression_style'),
    }
    // Refused only if the text differs, is not shorter and the page would be over its maximum. On
    // an overfull page, 40 characters can thus become 39, but not 41.
    const isFull =
      content !== before &&
      trimmedLength(content) >= trimmedLength(before) &&
      pageLengthOf(blocks.value, texts) > DETAILED_SETTINGS_PAGE_MAX
    if (isFull) showCwGlobalToast('详细设定已满')
    else rp.setField(key, content)
  }

  return { editor, setContent }
}
