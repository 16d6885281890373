/*
 * Turns a profile and the template's fields into the archive's rows, for editing and for reading.
 * The row builder settles which rows there are and ties each to a field definition;
 * archiveRowValue then makes the text by the row's kind, handing the birth row to
 * formatBirthSummary. The readout runs both and drops what is empty unless told otherwise. The
 * profile is only read here.
 */
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { normalizeGenderValue } from '@/characters/data/gender-options'
import { formatNumberWithSuffix } from '@/characters/data/number-text'
import { tagEntries } from '@/characters/data/tag-list'
import { trimmedText } from '@/platform/read-values'
import { BIRTH_FIELD_KEYS, unifiedFieldDefinition } from './archive-fields'
import { parseBirthday } from './profile-dates'
import { writerStageOfField } from './writer-fields'

export const BIRTH_ROW_LABEL = '年龄与生日'

/** Longer values take the whole width. */
export const WIDE_VALUE_LENGTH = 18

export type ArchiveRowKind =
  | 'gender'
  | 'birth'
  | 'mbti'
  | 'personality'
  | 'occupation'
  | 'hobbies'
  | 'number'
  | 'tags'
  | 'single-select'
  | 'text'

export interface ArchiveRow {
  /** The profile key that the row opens. */
  key: string
  label: string
  placeholder: string
  required: boolean
  /**
   * Decides how archiveRowValue forms the text.
   */
  kind: ArchiveRowKind
  field: EditorTemplateField
  /** What the birth row brings together. */
  birthFields?: EditorTemplateField[]
  /** Ready text in place of the row's own value. */
  displayValue?: string
}

export interface ArchiveReadoutRow {
  key: string
  label: string
  value: string
  wide: boolean
}

type Fields = readonly EditorTemplateField[]

/** A list may hold several tags in one of its texts. */
export const splitTagText = (value: unknown): string[] =>
  Array.isArray(value) ? value.flatMap(splitTagText) : tagEntries(value)

/**
 * Hobbies are kept under two profile keys. Those under hobbies come first and a repeated one stays
 * at its first place: 阅读, 跑步 and then 跑步, 早起 give 阅读, 跑步, 早起.
 */
export const combinedHobbyValues = ({ hobbies, habit_tags: habits }: StructuredProfile): string[] => [
  ...new Set([...splitTagText(hobbies), ...splitTagText(habits)]),
]

/**
 * Takes the fields in the template's order, and only those of writer stage 0.
 */
export const birthFieldsOf = (fields: Fields): EditorTemplateField[] =>
  fields.filter((field) => BIRTH_FIELD_KEYS.includes(field.key.trim()) && writerStageOfField(field) === 0)

/** The rows that every character has, in their order, whatever the template holds. */
export function buildUnifiedArchiveRows(fields: Fields, profile: StructuredProfile): ArchiveRow[] {
  // The row is never required, even if the template's field is; only label, placeholder and
  // definition come from there.
  const rowOf = (key: string, kind: ArchiveRowKind, label?: string): ArchiveRow => {
    const field = unifiedFieldDefinition(fields, key)
    const placeholder = trimmedText(field.placeholder) || '可选'
    return { key, kind, label: label ?? field.label, placeholder, required: false, field }
  }
  // This is the one row that depends on the template; the others are there without it.
  const hasTags = fields.some(({ key }) => key.trim() === 'personality_tags')
  return [
    rowOf('gender', 'gender'),
    {
      ...rowOf('age', 'birth', BIRTH_ROW_LABEL),
      birthFields: BIRTH_FIELD_KEYS.map((key) => unifiedFieldDefinition(fields, key)),
    },
    rowOf('mbti', 'mbti', 'MBTI'),
    rowOf('height', 'number', '身高'),
    ...(hasTags ? [rowOf('personality_tags', 'tags', '朋友们形容TA')] : []),
    rowOf('personality', 'personality', '性格特点'),
    rowOf('occupation', 'occupation', '职业'),
    { ...rowOf('hobbies', 'hobbies', '爱好'), displayValue: combinedHobbyValues(profile).join('、') },
  ]
}

export function archiveRowValue(row: ArchiveRow, profile: StructuredProfile): string {
  const value = profile[row.key]
  // The birth row draws on several profile keys, so it is settled before the value under its own
  // key matters.
  if (row.kind === 'birth') return formatBirthSummary(row.birthFields ?? [], profile)
  if (row.displayValue !== undefined) return row.displayValue
  if (row.kind === 'gender') return normalizeGenderValue(trimmedText(value))
  if (row.kind === 'occupation' || row.kind === 'tags') return splitTagText(value).join('、')
  if (row.kind === 'number') {
    // The field's own suffix wins; height falls back to cm, and other numbers go without one.
    const suffix = trimmedText(row.field.ui.editor?.suffix) || (row.key === 'height' ? 'cm' : '')
    return formatNumberWithSuffix(value, suffix)
  }
  return typeof value === 'number' && Number.isFinite(value) ? String(value) : trimmedText(value)
}

/** Age, birth year, birthday and sign in one line, as far as the fields are there. */
export function formatBirthSummary(birthFields: Fields, profile: StructuredProfile): string {
  const textOf = (key: string) => {
    const value = profile[key]
    const isThere = birthFields.some((field) => field.key.trim() === key)
    // A value whose field isn't among the birth fields stays out, even if the profile has it.
    return isThere ? trimmedText(typeof value === 'number' ? String(value) : value) : ''
  }
  const age = textOf('age')
  const year = textOf('birth_year')
  const birthday = textOf('birthday')
  const date = parseBirthday(birthday)
  // An age may be stored with its 岁, which is taken off and put back, so '18' and '18岁' both read
  // 18岁. A birthday that can't be parsed is shown as written, and empty parts leave no separator
  // behind.
  return [
    age && `${age.replace(/岁$/, '')}岁`,
    year && `${year}年`,
    date ? `${date.month}月${date.day}日` : birthday,
    textOf('zodiac'),
  ]
    .filter(Boolean)
    .join(' · ')
}

/** The same rows to read. */
export function buildArchiveReadoutRows(
  profile: StructuredProfile,
  includeEmpty: boolean,
  fields: Fields,
): ArchiveReadoutRow[] {
  return buildUnifiedArchiveRows(fields, profile).flatMap((row) => {
    const value = archiveRowValue(row, profile)
    if (!value && !includeEmpty) return []
    // A value of 18 characters still fits the narrow form; 19 make it wide.
    const isWide = ['personality', 'tags', 'hobbies'].includes(row.kind) || value.length > WIDE_VALUE_LENGTH
    return [{ key: row.key, label: row.label, value, wide: isWide }]
  })
}
