/*
 * Splits a template's fields into the basic and the advanced part of a profile form, leaving out
 * those marked `profileOnly`. Each part is then reordered on its own, so the language can only
 * follow a style field of the same part. Without a template both lists are empty.
 */
import type { EditorTemplate, EditorTemplateField } from '@/characters/data/editor-template'

/**
 * A required field counts as basic even if the template puts it in the advanced section.
 */
const isAdvanced = ({ required, ui }: EditorTemplateField) => !required && ui.section === 'advanced'

const visibleFields = (template?: EditorTemplate | null) =>
  (template?.fields ?? []).filter(({ ui }) => ui.profileOnly !== true)

export const basicFields = (template?: EditorTemplate | null): EditorTemplateField[] =>
  languageAfterStyle(visibleFields(template).filter((field) => !isAdvanced(field)))

export const advancedFields = (template?: EditorTemplate | null): EditorTemplateField[] =>
  languageAfterStyle(visibleFields(template).filter(isAdvanced))

/** What somebody speaks stands beside how they speak. */
function languageAfterStyle(fields: EditorTemplateField[]): EditorTemplateField[] {
  const language = fields.find(({ key }) => key === 'common_language')
  if (!language) return fields
  const others = fields.filter((field) => field !== language)
  // `expression_style` is preferred to `speaking_style`, wherever the two stand. The positions
  // refer to the list without the language.
  const style = ['expression_style', 'speaking_style']
    .map((wanted) => others.findIndex(({ key }) => key === wanted))
    .find((at) => at >= 0)
  // For language, gender, expression_style, age the style is at 1 among the others, so the
  // language goes in at 2, before age. Without a style field it moves to the end.
  return others.toSpliced(style === undefined ? others.length : style + 1, 0, language)
}
