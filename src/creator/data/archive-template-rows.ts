/*
 * Builds archive rows from the fields that a template has, unlike the fixed set of the unified
 * archive. Fields of writer stage 0 become rows, with the birth fields folded into one, and a
 * stable sort then brings the usual keys to the front. Clearing goes the other way: it unfolds the
 * rows into their fields again and blanks exactly those in a copy of the profile.
 */
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { BIRTH_FIELD_KEYS } from './archive-fields'
import { BIRTH_ROW_LABEL, birthFieldsOf, type ArchiveRow, type ArchiveRowKind } from './archive-rows'
import { writerStageOfField, writerTitleOfField } from './writer-fields'

type Fields = readonly EditorTemplateField[]

/** These come first, in this order; the rest follows as the template has it. */
const FIRST_KEYS = ['gender', 'age', 'zodiac', 'mbti', 'height', 'personality_tags', 'personality']
const OWN_KINDS = ['gender', 'mbti', 'personality', 'occupation', 'hobbies'] as const
/** The key of the row that brings the birth fields together is the first of these that is there. */
const BIRTH_ROW_KEYS = ['age', 'zodiac', 'birthday', 'birth_year']
/**
 * A birth year alone makes no row, but it joins the birth row when another birth field is there.
 */
const ELSEWHERE = ['', 'displayName', 'expression_style', 'speaking_style', 'birth_year']

const placeholderOf = ({ placeholder }: EditorTemplateField) => placeholder?.trim() ?? ''

function kindOf({ key, inputType, ui }: EditorTemplateField): ArchiveRowKind {
  // The key goes before the input type: an occupation field of type tags has the kind
  // 'occupation', not 'tags'.
  const own = OWN_KINDS.find((kind) => kind === key.trim())
  if (own) return own
  if (ui.editor?.control === 'number_picker') return 'number'
  if (inputType === 'tags') return 'tags'
  return inputType === 'single_select' ? 'single-select' : 'text'
}

/**
 * Needs at least one field. The caller makes sure of it by reaching this only from a birth field
 * of stage 0, which birthFieldsOf has also picked.
 */
function birthRow(fields: EditorTemplateField[]): ArchiveRow {
  const keys = fields.map(({ key }) => key.trim())
  return {
    key: BIRTH_ROW_KEYS.find((key) => keys.includes(key)) ?? 'age',
    label: BIRTH_ROW_LABEL,
    placeholder: fields.map(placeholderOf).find(Boolean) ?? '',
    required: fields.some(({ required }) => required),
    kind: 'birth',
    field: fields[0]!,
    birthFields: fields,
  }
}

const rankOf = ({ key, kind }: ArchiveRow): number => {
  // The birth row ranks as age even when its key is 'zodiac' or 'birthday'.
  const at = FIRST_KEYS.indexOf(kind === 'birth' ? 'age' : key)
  // Keys not in the list share rank 7, so sorting leaves them in the template's order.
  return at < 0 ? FIRST_KEYS.length : at
}

/** What the template asks of a character's archive, with everything about the birth in one row. */
export function buildTemplateArchiveRows(fields: Fields): ArchiveRow[] {
  const birthFields = birthFieldsOf(fields)
  const rows: ArchiveRow[] = []
  for (const field of fields) {
    const key = field.key.trim()
    if (ELSEWHERE.includes(key) || writerStageOfField(field) !== 0) continue
    if (BIRTH_FIELD_KEYS.includes(key)) {
      // The first birth field places the row; later ones find it there and add nothing.
      if (!rows.some(({ kind }) => kind === 'birth')) rows.push(birthRow(birthFields))
      continue
    }
    const label = writerTitleOfField(field)
    const { required } = field
    rows.push({ key, label, placeholder: placeholderOf(field), required, kind: kindOf(field), field })
  }
  return rows.sort((one, other) => rankOf(one) - rankOf(other))
}

export const templateRowFields = (fields: Fields): EditorTemplateField[] =>
  buildTemplateArchiveRows(fields).flatMap(({ birthFields, field }) => birthFields ?? [field])

export function clearTemplateRowFields(profile: StructuredProfile, fields: Fields): StructuredProfile {
  const cleared = templateRowFields(fields).map(({ key, inputType }) => [key, inputType === 'tags' ? [] : ''])
  return { ...profile, ...Object.fromEntries(cleared) }
}
