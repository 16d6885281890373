/*
 * Provides the field definitions on which the archive's rows are built, so that a row has one even
 * if the template lacks it. A lookup tries the template first, then the defaults, and at last
 * makes a plain text field.
 */
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { MBTI_CODES } from './profile-dates'

/**
 * The unified birth row lists its fields in this order.
 */
export const BIRTH_FIELD_KEYS = ['age', 'birth_year', 'birthday', 'zodiac']

const optionsOf = (values: readonly string[]) => values.map((value) => ({ value, label: value }))

const fieldWith = (
  key: string,
  label: string,
  given: Partial<EditorTemplateField> = {},
  editor?: Record<string, unknown>,
): EditorTemplateField => ({
  key,
  label,
  inputType: 'text',
  required: false,
  placeholder: null,
  helpText: null,
  options: [],
  ...given,
  ui: { writerStage: 0, ...(editor && { editor }) },
})

/** What the archive asks for even where a template doesn't. */
export const UNIFIED_ARCHIVE_DEFAULT_FIELDS: readonly EditorTemplateField[] = [
  fieldWith('gender', '性别', { inputType: 'single_select', options: optionsOf(['男', '女', '其他']) }),
  fieldWith(
    'age',
    '年纪',
    {},
    {
      control: 'number_picker',
      min: 18,
      max: 80,
      defaultValue: 20,
      suffix: '岁',
      customMax: 100_000,
    },
  ),
  fieldWith('birthday', '生日'),
  fieldWith('zodiac', '星座'),
  fieldWith(
    'mbti',
    'MBTI',
    { inputType: 'single_select', options: optionsOf(MBTI_CODES) },
    { control: 'option_sheet' },
  ),
  fieldWith(
    'height',
    '身高',
    {},
    {
      control: 'number_picker',
      min: 140,
      max: 220,
      suffix: 'cm',
      customMax: 999,
    },
  ),
  fieldWith('personality', '性格特点', { inputType: 'textarea' }),
  fieldWith('occupation', '职业', { inputType: 'tags' }, { allowCustom: true }),
  fieldWith('hobbies', '爱好', { inputType: 'tags' }, { allowCustom: true }),
]

/**
 * Never returns undefined. Without a template field for it, 'birth_year' isn't among the defaults
 * either, so it becomes an optional text field with 'birth_year' as its label.
 */
export function unifiedFieldDefinition(
  fields: readonly EditorTemplateField[],
  key: string,
): EditorTemplateField {
  // Template keys may have blanks around them; the key asked for is compared as it is.
  const hasKey = (field: EditorTemplateField) => field.key.trim() === key
  return fields.find(hasKey) ?? UNIFIED_ARCHIVE_DEFAULT_FIELDS.find(hasKey) ?? fieldWith(key, key)
}
