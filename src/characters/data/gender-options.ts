import type { EditorOption, EditorTemplateField } from './editor-template'

export const GENDER_OTHER_VALUE = '其他'
export const GENDER_NONE_LABEL = '无性别'

/** A gender field that offers only 男 and 女, besides perhaps a third word for everyone else. */
export function isBinaryGenderField({ key, inputType, options }: EditorTemplateField): boolean {
  const offers = (wanted: string) => options.some(({ value }) => value === wanted)
  return key === 'gender' && inputType === 'single_select' && offers('男') && offers('女')
}

/** Such a field also takes a gender in the user's own words. */
export const allowsCustomGenderValue = isBinaryGenderField

export function isHiddenGenderOption(field: EditorTemplateField, value: string): boolean {
  return value === GENDER_OTHER_VALUE && isBinaryGenderField(field)
}

export function genderFieldOptions(field: EditorTemplateField): EditorOption[] {
  const shown = field.options.filter(({ value }) => !isHiddenGenderOption(field, value))
  const offered = shown.some(({ value }) => value === GENDER_NONE_LABEL)
  if (offered || !isBinaryGenderField(field)) return shown
  return [...shown, { value: GENDER_NONE_LABEL, label: GENDER_NONE_LABEL }]
}

export function normalizeGenderValue(text: string): string {
  return text.trim() === GENDER_OTHER_VALUE ? GENDER_NONE_LABEL : text.trim()
}

export function isNonBinaryGender(text: string): boolean {
  return normalizeGenderValue(text) === GENDER_NONE_LABEL
}
