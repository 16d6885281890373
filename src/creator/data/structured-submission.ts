/*
 * Converts an edited profile into the values to submit, field by field as the form lists them, so
 * keys unknown to the form are dropped. The split decision and the detailed blocks are added
 * afterwards, where present.
 */
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplate, EditorTemplateField } from '@/characters/data/editor-template'
import { parseNumberWithUnit } from '@/characters/data/number-text'
import { joinTagList, splitTagList } from '@/characters/data/tag-list'
import { nativeVersionAtLeast } from '@/platform/version-compare'
import { UNIFIED_ARCHIVE_MIN_VERSION } from '@/platform/native-app-info'
import { DETAILED_BLOCKS_KEY } from './detailed-blocks'
import { joinUniqueLines } from './profile-text'
import { DETAILED_SPLIT_KEY, profileSplitDecision } from './writer-fields'

/**
 * Used when the field itself names no suffix.
 */
const UNITS: Record<string, string> = { height: 'cm', age: '岁' }

const textOf = (value: unknown): string => String(value ?? '').trim()

function tagsOf(value: unknown): string[] {
  const items = typeof value === 'string' ? value.split(/[\n,，]/) : Array.isArray(value) ? value : []
  return [...new Set(items.map(textOf).filter(Boolean))]
}

function numberText({ key, ui }: EditorTemplateField, value: unknown): string {
  const number = parseNumberWithUnit(value)
  // Text without a readable number goes out trimmed but otherwise unchanged.
  return number === null ? textOf(value) : `${number}${textOf(ui.editor?.suffix) || (UNITS[key] ?? '')}`
}

function submittedValue(field: EditorTemplateField, profile: StructuredProfile): unknown {
  const { key, ui, inputType } = field
  let value = profile[key]
  // The note has no key of its own here; it travels as a further line of the personality, unless
  // it repeats it.
  if (key === 'personality') value = joinUniqueLines(value, profile.personality_note)
  // Comes before the general cases because occupation splits its text with splitTagList, which
  // also separates '医生、律师'.
  if (key === 'occupation') return inputType === 'tags' ? splitTagList(value) : joinTagList(value)
  if (ui.editor?.control === 'number_picker') return numberText(field, value)
  return inputType === 'tags' ? tagsOf(value) : textOf(value)
}

/** The profile as the server keeps it: the form's own fields, and the blocks of the long description. */
export function buildStructuredSubmission(
  { fields }: EditorTemplate,
  profile: StructuredProfile,
): StructuredProfile {
  const split = profileSplitDecision(profile)
  const blocks = profile[DETAILED_BLOCKS_KEY]
  // Spreading a false or empty value adds nothing, so both extra keys are absent rather than
  // empty. Coming last, they win over a form field with the same key.
  return {
    ...Object.fromEntries(fields.map((field) => [field.key, submittedValue(field, profile)])),
    ...(split && { [DETAILED_SPLIT_KEY]: split }),
    ...(Array.isArray(blocks) && { [DETAILED_BLOCKS_KEY]: blocks }),
  }
}

/** Whether this phone app knows the newer archive. */
export const isUnifiedArchiveVersion = (version: string): boolean =>
  nativeVersionAtLeast(version, UNIFIED_ARCHIVE_MIN_VERSION)
