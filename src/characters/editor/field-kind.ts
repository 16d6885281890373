/*
 * Turns a template field into what the form needs to edit it: the kind of control, the choices,
 * the length limit, the text shown and the rows of a number wheel. The functions are pure and
 * share no state; the key, the input type and the loosely typed `ui.editor` hints decide.
 * Relationship and gender fields follow rules of their own that override the template's options.
 */
import type { EditorOption, EditorTemplateField } from '@/characters/data/editor-template'
import {
  allowsCustomGenderValue,
  genderFieldOptions,
  isBinaryGenderField,
} from '@/characters/data/gender-options'
import {
  LONG_TEXT_MAX_LENGTH,
  profileFieldMaxLength,
  roleSummaryMaxLength,
} from '@/characters/data/profile-limits'
import type { CharacterType } from '@/characters/data/character'
import { clampInteger } from '@/characters/data/number-text'
import { COMMON_RELATIONSHIPS, isPresetRelationship } from '@/characters/data/relationships'

export type FieldKind =
  'personality' | 'pills' | 'occupation' | 'sheet' | 'text' | 'textarea' | 'single_select' | 'tags'

const LONG_TEXTS = ['catchphrase', 'expression_style']

export const isRelationship = ({ key }: EditorTemplateField): boolean => key === 'relationship'
export const isNumberField = ({ ui }: EditorTemplateField): boolean => ui.editor?.control === 'number_picker'

/** The control that edits a field; the first rule that fits holds. */
export function fieldKind(field: EditorTemplateField): FieldKind {
  const { key, ui, inputType } = field
  const control = ui.editor?.control
  if (control === 'preset_generate' || ui.wizard?.control === 'preset_generate') return 'personality'
  // Both keys may also carry `option_single`; without this exception they would become pills
  // before their own rules below are reached.
  const isPlain = key !== 'occupation' && key !== 'relationship'
  if ((isPlain && control === 'option_single') || isBinaryGenderField(field)) return 'pills'
  if (key === 'occupation') return 'occupation'
  if (key === 'relationship' || control === 'option_sheet' || control === 'number_picker') return 'sheet'
  return inputType
}

/** What a text of the user's own may stand beside. */
export function fieldOptions(field: EditorTemplateField): EditorOption[] {
  // For relationships the common list sets the choices and their order. The template only supplies
  // the option for a name it knows; another name serves as its own label.
  if (!isRelationship(field)) return genderFieldOptions(field)
  return COMMON_RELATIONSHIPS.map(
    (name) => field.options.find(({ value }) => value === name) ?? { value: name, label: name },
  )
}

export function allowsCustomValue(field: EditorTemplateField): boolean {
  return field.ui.editor?.allowCustom === true || isRelationship(field) || allowsCustomGenderValue(field)
}

/** The stored text where it is one of the user's own, else ''. */
export function customValueOf(field: EditorTemplateField, stored: string): string {
  // A relationship is compared with the presets and not with the common choices offered above, so
  // a preset missing from those choices still isn't treated as the user's own text.
  const isKnown = isRelationship(field)
    ? isPresetRelationship(stored)
    : fieldOptions(field).some(({ value }) => value === stored)
  return allowsCustomValue(field) && !isKnown ? stored : ''
}

/** A value as its row shows it: the option's label, or the text with its unit. */
export function sheetFieldText(field: EditorTemplateField, stored: string): string {
  if (!stored) return ''
  // The label is looked up first and the unit added to it, unless it is already there: with 'cm',
  // both '180' and '180cm' show as '180cm'.
  const text = field.options.find(({ value }) => value === stored)?.label ?? stored
  const suffix = field.ui.editor?.suffix
  return typeof suffix === 'string' && !text.endsWith(suffix) ? text + suffix : text
}

export function lineMaxLength({ key, maxLength }: EditorTemplateField): number | undefined {
  return LONG_TEXTS.includes(key) ? LONG_TEXT_MAX_LENGTH : maxLength
}

export function textMaxLength(
  field: EditorTemplateField,
  characterType: CharacterType,
  summaryLimit?: number,
): number | undefined {
  // A limit known for the key beats the template's. `summaryLimit` matters only for a
  // `role_summary` without a `maxLength` of its own.
  if (field.key !== 'role_summary') return profileFieldMaxLength(field.key) ?? field.maxLength
  return roleSummaryMaxLength(field.maxLength ?? summaryLimit, characterType)
}

/** The rows of the number wheel, and the one where it stands for a text that isn't among them. */
export function wheelNumbers(field: EditorTemplateField, chosen: string) {
  // A hint that is absent or not numeric counts as 0, and decimals are cut off.
  const hint = (name: string) => Math.trunc(Number(field.ui.editor?.[name]) || 0)
  const min = hint('min')
  // A maximum below the minimum is raised to it, which leaves at least one row.
  const max = Math.max(min, hint('max'))
  const options = Array.from({ length: max - min + 1 }, (_, at) => String(min + at))
  // `Number('')` is 0, so a blank text is made NaN explicitly to reach the default instead of 0.
  const number = chosen.trim() ? Number(chosen) : NaN
  // A default of 0 counts as none and gives way to the minimum. With 140 to 220 and a default of
  // 170, '300' ends at 220 and 'abc' at 170.
  const current = Number.isFinite(number) ? number : hint('defaultValue') || min
  return { options, fallback: String(clampInteger(current, min, max)) }
}
