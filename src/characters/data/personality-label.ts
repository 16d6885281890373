/*
 * Translates a stored personality text back into option names for display. It tries the
 * description of a single option first, then the combined texts, and returns the trimmed text
 * unchanged when neither matches.
 */
import { trimmedText } from '@/platform/read-values'
import type { EditorTemplateField } from './editor-template'

/** A stored personality by the names of the options from which it was made, else as it is. */
export function personalityLabel(stored: unknown, field?: EditorTemplateField): string {
  const text = trimmedText(stored)
  if (!text || !field) return text
  const labelOf = (name: string) => {
    const option = field.options.find(({ value, label }) => value === name || label.trim() === name)
    return option ? option.label.trim() || option.value.trim() : name
  }
  const single = field.options.find(({ description }) => description?.trim() === text)
  if (single) return labelOf(single.value)
  // The editor's texts are spread last, so they win over the wizard's under the same key.
  const combos = { ...asObject(field.ui.wizard?.comboTexts), ...asObject(field.ui.editor?.comboTexts) }
  const combo = Object.entries(combos).find(([, combined]) => trimmedText(combined) === text)
  if (!combo) return text
  // The key of a combination lists its parts, so 'a|b' becomes the labels of a and b joined by
  // '、'. A part without an option stays as it is.
  return combo[0]
    .split('|')
    .map((name) => labelOf(name.trim()))
    .join('、')
}

const asObject = (value: unknown) => (typeof value === 'object' && !Array.isArray(value) ? value : {})
