/*
 * Decides how long each profile text may be and formats counts for display. Fixed limits by field
 * key take precedence over what a template states, and undefined means that no limit is known. The
 * role summary stands apart: its limit depends on the type of character and may be adjusted by a
 * given value, up to a ceiling.
 */
import type { CharacterType } from './character'
import { fieldHint, positiveWhole, type EditorTemplateField } from './editor-template'
import { TAG_MAX_LENGTH } from './tag-list'

export const ROLE_SUMMARY_PERSONA_MAX = 5000
export const ROLE_SUMMARY_NPC_DEFAULT = 10_000
export const ROLE_SUMMARY_NPC_MAX = 20_000
export const LONG_TEXT_MAX_LENGTH = 2500
export const PERSONAL_EXPERIENCE_MAX_LENGTH = 10_000
export const DETAILED_SETTINGS_PAGE_MAX = 13_000

const DISPLAY_NAME_MAX_LENGTH = 128
const CUSTOM_VALUE_MAX_LENGTH = 300
const CUSTOM_GENDER_MAX_LENGTH = 10

/** The same for every template. */
const FIXED_LIMITS: Partial<Record<string, number>> = {
  relationship: 300,
  occupation: TAG_MAX_LENGTH,
  personality: 300,
  catchphrase: LONG_TEXT_MAX_LENGTH,
  expression_style: LONG_TEXT_MAX_LENGTH,
}
const SPEAKING_STYLE_MAX_LENGTH = 500

export function profileFieldMaxLength(
  key: string,
  options: { roleSummaryMaxLength?: number } = {},
): number | undefined {
  if (key === 'speaking_style') return SPEAKING_STYLE_MAX_LENGTH
  if (key === 'role_summary') return options.roleSummaryMaxLength ?? ROLE_SUMMARY_PERSONA_MAX
  return FIXED_LIMITS[key]
}

/** How much may be typed into a field of a template. */
export function templateFieldMaxLength(field?: EditorTemplateField | null): number | undefined {
  if (!field) return undefined
  if (field.key === 'speaking_style') return SPEAKING_STYLE_MAX_LENGTH
  // A template's own maxLength counts only for keys without a fixed limit, so it can't raise the
  // 300 of relationship.
  return FIXED_LIMITS[field.key] ?? positiveWhole(field.maxLength)
}

/** How long a value may be that isn't one of the field's options. */
export function customValueMaxLength(field?: EditorTemplateField | null): number | undefined {
  if (!field) return undefined
  // The order matters: a tags field is limited per tag whatever its key, and gender comes before
  // the general limits.
  if (field.inputType === 'tags') return TAG_MAX_LENGTH
  if (field.key === 'gender') return CUSTOM_GENDER_MAX_LENGTH
  return (
    FIXED_LIMITS[field.key] ?? positiveWhole(fieldHint(field, 'customMaxLength')) ?? CUSTOM_VALUE_MAX_LENGTH
  )
}

export function roleSummaryMaxLength(value: unknown, characterType: CharacterType = 'persona'): number {
  // A persona's default is also its ceiling, so a given value can only lower it. An npc starts at
  // 10000 and may be raised: 15000 is kept, 25000 becomes 20000.
  const [standard, ceiling] =
    characterType === 'npc'
      ? [ROLE_SUMMARY_NPC_DEFAULT, ROLE_SUMMARY_NPC_MAX]
      : [ROLE_SUMMARY_PERSONA_MAX, ROLE_SUMMARY_PERSONA_MAX]
  // Rounding comes before the test for a positive number, so 0.5 turns into 0 and yields the
  // default.
  const given = typeof value === 'number' && Number.isFinite(value) ? Math.floor(value) : 0
  return Math.min(given > 0 ? given : standard, ceiling)
}

export const trimmedLength = (value: unknown): number => String(value ?? '').trim().length

export function formatCount(value: number): string {
  // NaN and negative values show as 0, and 12345.6 as 12,345.
  return Math.max(0, Math.floor(Number(value) || 0)).toLocaleString('zh-CN')
}

/**
 * slice counts UTF-16 units, so a character outside the basic plane, such as many emoji, takes two
 * of the 128.
 */
export const clampDisplayName = (value: string): string => value.slice(0, DISPLAY_NAME_MAX_LENGTH)
