/*
 * Turns a template field and the character's profile into the strings a form shows for it: a
 * title, a placeholder and the current value. The functions hold no state and depend only on their
 * arguments.
 */
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { listOf } from '@/platform/read-values'
import {
  detailedDefinitionTitle,
  fillPronoun,
  type DetailedSettingCatalog,
} from '../../data/detailed-setting-catalog'
import { writerTitleOfField } from '../../data/writer-fields'
import type { CreateFlowState } from '../../flow/create-flow-state'

export function fieldTitle(
  field: EditorTemplateField,
  catalog: DetailedSettingCatalog,
  pronoun: string,
): string {
  // Both keys share the title of the catalog's `speaking_style` entry. A catalog without that
  // entry leaves the field its own writer title.
  const isSpeaking = field.key === 'speaking_style' || field.key === 'expression_style'
  const speaking = isSpeaking && catalog.find(({ key }) => key === 'speaking_style')
  return speaking ? detailedDefinitionTitle(speaking) : fillPronoun(writerTitleOfField(field), pronoun)
}

export function fieldPlaceholder({ key, placeholder }: EditorTemplateField, pronoun: string): string {
  const own = fillPronoun(placeholder?.trim() ?? '', pronoun)
  return own || (key === 'catchphrase' ? 'Ta 常挂在嘴边的一句话' : '')
}

export function fieldValue(
  { profile, text }: CreateFlowState,
  { key, inputType }: EditorTemplateField,
): string {
  // Tags are joined for display, with blank ones dropped: `['a', ' ', 'b ']` becomes `a、b`.
  if (inputType !== 'tags') return text(key)
  return listOf(profile[key])
    .map((item) => String(item ?? '').trim())
    .filter(Boolean)
    .join('、')
}
