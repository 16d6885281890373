/*
 * Finds the first problem in a character profile and returns its message with the field to show,
 * or null when there is none. With a template, the groups that need at least one filled field are
 * checked before the single fields, which follow in template order. Without one, a fixed list of
 * texts and the occupation are measured. Both ways compare with the previously saved profile, so
 * that an unchanged value isn't measured again.
 */
import { isDictionary } from '@/platform/read-values'
import type { CharacterType, StructuredProfile } from './character'
import type { EditorTemplate, EditorTemplateField } from './editor-template'
import { isBinaryGenderField } from './gender-options'
import {
  LONG_TEXT_MAX_LENGTH,
  ROLE_SUMMARY_PERSONA_MAX,
  customValueMaxLength,
  profileFieldMaxLength,
  roleSummaryMaxLength,
  trimmedLength,
} from './profile-limits'
import { isRoleSummaryUnchanged } from './role-summary-blocks'
import { tagCountProblem, tagEntries, validateTagInput, validateTagList } from './tag-list'

export interface ProfileValidationIssue {
  message: string
  /** The field to show; empty when it is none's. */
  fieldKey: string
}

export interface ProfileValidationOptions {
  /** As last saved: what the user hasn't touched isn't held against them. */
  previousStructuredProfile?: StructuredProfile | null
  /**
   * A fallback when a template is given, used if its summary field has no maxLength; in the check
   * without a template it is the limit itself.
   */
  roleSummaryMaxLength?: number
  profileCharacterType?: CharacterType
}

/** The server's own check of a profile, so that a save stops early and points at its field. */
export function validateProfileAgainstTemplate(
  template: EditorTemplate | null | undefined,
  profile: StructuredProfile,
  options: ProfileValidationOptions = {},
): ProfileValidationIssue | null {
  if (!template) return { message: '编辑模板缺失，请刷新后重试', fieldKey: '' }
  // A group problem hides the problems of single fields until it is solved, because only one issue
  // is returned.
  const empty = firstEmptyGroup(template.fields, profile)
  if (empty) return empty
  for (const field of template.fields) {
    const message = fieldProblem(field, profile, options)
    if (message) return { message, fieldKey: field.key }
  }
  return null
}

function firstEmptyGroup(
  fields: EditorTemplateField[],
  profile: StructuredProfile,
): ProfileValidationIssue | null {
  // Fields without a group add nothing here, and the Set has each name examined once however many
  // fields share it.
  for (const name of new Set(fields.flatMap(({ atLeastOneGroup }) => atLeastOneGroup ?? []))) {
    const group = fields.filter(({ atLeastOneGroup }) => atLeastOneGroup === name)
    if (group.some((field) => isFilled(field, profile))) continue
    // The labels of the whole group are joined, as in 爱好或习惯请选择一项, but only its first field is
    // pointed at.
    return {
      message: `${group.map(({ label }) => label).join('或')}请选择一项`,
      fieldKey: group[0]?.key ?? '',
    }
  }
  return null
}

function fieldProblem(
  field: EditorTemplateField,
  profile: StructuredProfile,
  options: ProfileValidationOptions,
): string | null {
  const { key, label, inputType } = field
  const value = profile[key]
  const previous = options.previousStructuredProfile
  // Must stay above the unchanged check: a required field that was already saved blank would
  // otherwise slip through.
  if (field.required && !isFilled(field, profile)) return `${label}不能为空`
  // Without a saved profile nothing counts as unchanged, and every value goes through the checks
  // below.
  if (isDictionary(previous) && isFieldUnchanged(field, profile, previous)) return null
  if (inputType === 'single_select' && !isAllowedChoice(field, textValue(value))) return `${label}取值无效`
  // Decided by key and ahead of the tags check, so occupation is validated as a tag list whatever
  // its input type is.
  if (key === 'occupation') return validateTagList(value, label)
  if (inputType === 'tags') return tagCountProblem(Array.isArray(value) ? tagEntries(value) : [], label)
  const limit = lengthLimit(field, options)
  // Length is taken after trimming. A field with no limit, or a limit of 0, isn't measured.
  return limit && trimmedLength(value) > limit ? `${label}请控制在 ${limit} 字以内` : null
}

function lengthLimit(field: EditorTemplateField, options: ProfileValidationOptions): number | undefined {
  // A limit fixed for the key wins over the template's own maxLength, which is used only where
  // there is none.
  if (field.key !== 'role_summary') return profileFieldMaxLength(field.key) ?? field.maxLength
  // The given number is a wish that roleSummaryMaxLength may lower: 30000 for an npc comes out as
  // 20000.
  const given = field.maxLength ?? options.roleSummaryMaxLength
  return roleSummaryMaxLength(given, options.profileCharacterType ?? 'npc')
}

function isFilled({ key, inputType }: EditorTemplateField, profile: StructuredProfile): boolean {
  const value = profile[key]
  // A tags field needs an array with at least one entry that isn't blank; both [' '] and the plain
  // string '看海' count as empty.
  return inputType === 'tags' ? Array.isArray(value) && hasProfileValue(value) : textValue(value) !== ''
}

const isAllowedChoice = (field: EditorTemplateField, value: string) =>
  !value || field.options.some((option) => option.value === value) || allowsCustomOptionValue(field, value)

export function allowsCustomOptionValue(field: EditorTemplateField, value: string): boolean {
  // Where no maximum is defined, Infinity lets the comparisons below pass at any length.
  const limit = customValueMaxLength(field) ?? Infinity
  // Comes before the allowCustom flags, so a binary gender field takes a custom value without
  // them. Length is counted as given; the check in this module passes trimmed text.
  if (isBinaryGenderField(field)) return value.length <= limit
  if (!field.ui.editor?.allowCustom && !field.ui.wizard?.allowCustom) return false
  return field.key === 'occupation' ? !validateTagInput(value) : value.length <= limit
}

function isFieldUnchanged(
  { key, inputType }: EditorTemplateField,
  profile: StructuredProfile,
  previous: StructuredProfile,
): boolean {
  const now = profile[key]
  const before = previous[key]
  // Tags are compared as entries and a summary by its blocks, so a mere difference in notation
  // need not count as a change. Other values are compared as trimmed text, where a missing value
  // equals a blank one.
  if (key === 'occupation' || inputType === 'tags') return sameTags(now, before)
  if (key === 'role_summary') return isRoleSummaryUnchanged(textValue(before), textValue(now))
  return textValue(now) === textValue(before)
}

const textValue = (value: unknown) => String(value ?? '').trim()
/**
 * Compared as JSON because two arrays with equal contents are still different objects.
 */
const sameTags = (a: unknown, b: unknown) => JSON.stringify(tagEntries(a)) === JSON.stringify(tagEntries(b))

/**
 * Looks into arrays and objects at any depth: { a: ['', null] } has no value, while 0 and false do
 * count as one.
 */
export function hasProfileValue(value: unknown): boolean {
  if (value === null || value === undefined) return false
  if (typeof value === 'string') return value.trim() !== ''
  return typeof value === 'object' ? Object.values(value).some(hasProfileValue) : true
}

/** The lighter check of the long texts, for when the template isn't at hand. */
export function validateProfileLimits(
  profile: StructuredProfile,
  options: ProfileValidationOptions = {},
): ProfileValidationIssue | null {
  // With nothing saved, each previous text reads as blank, so any text that has been entered is
  // measured.
  const previous = isDictionary(options.previousStructuredProfile) ? options.previousStructuredProfile : {}
  const summaryLimit = options.roleSummaryMaxLength ?? ROLE_SUMMARY_PERSONA_MAX
  const tooLong = (key: string, label: string, limit: number) => {
    const now = textValue(profile[key])
    const before = textValue(previous[key])
    const unchanged = key === 'role_summary' ? isRoleSummaryUnchanged(before, now) : before === now
    return !unchanged && now.length > limit ? `${label}请控制在 ${limit} 字以内` : null
  }
  const occupationProblem = () =>
    sameTags(profile.occupation, previous.occupation) ? null : validateTagList(profile.occupation)

  // The order decides which issue is reported when there are several. The checks are functions so
  // that those after the first problem don't run.
  const checks: [key: string, problem: () => string | null][] = [
    ['role_summary', () => tooLong('role_summary', '角色设定', summaryLimit)],
    ['expression_style', () => tooLong('expression_style', '表达风格', LONG_TEXT_MAX_LENGTH)],
    ['personality', () => tooLong('personality', '性格特点', 300)],
    ['catchphrase', () => tooLong('catchphrase', '口头禅', LONG_TEXT_MAX_LENGTH)],
    ['occupation', occupationProblem],
    ['relationship', () => tooLong('relationship', '关系', 300)],
  ]
  for (const [fieldKey, problem] of checks) {
    const message = problem()
    if (message) return { message, fieldKey }
  }
  return null
}
