/*
 * Turns a stored profile and the form's fields into the strings that screens show: one summary
 * line, a few short tags, and rows of label and value. The summary and the rows share
 * formatProfileFieldValue, which picks the option's label and adds a unit. Tags come from separate
 * helpers for tag fields, personality and preset fields; collectProfileTags merges them in an
 * order that depends on the mode, and the exported tag functions cut that list short. Nothing is
 * kept between calls, and a missing profile is allowed.
 */
import type { StructuredProfile } from '@/characters/data/character'
import { fieldHint, type EditorOption, type EditorTemplateField } from '@/characters/data/editor-template'
import { normalizeGenderValue } from '@/characters/data/gender-options'
import { picksFromPersonalityText } from '@/characters/data/personality-presets'
import { tagEntries } from '@/characters/data/tag-list'

const SUMMARY_KEYS = ['gender', 'age', 'zodiac', 'mbti', 'height']
const TAG_FIELDS = ['personality_tags', 'speaking_style', 'habit_tags']
const PRESET_FIELDS = ['occupation', 'hobbies', 'relationship']
const MOST_TAGS = 4
/**
 * Just these words are shown differently from how they are stored; another relationship passes
 * through as it is.
 */
const RELATIONSHIP_LABELS: Record<string, string> = { 暧昧: '暧昧对象', 对手: '死对头' }

type Fields = readonly EditorTemplateField[]
type Profile = StructuredProfile | null | undefined

export interface ProfileTag {
  /** The field from which it comes. */
  key: string
  label: string
}

export interface ProfileDisplayRow {
  key: string
  label: string
  value: string
  multiline: boolean
  chips: string[]
}

const fieldOf = (fields: Fields, key: string) => fields.find((field) => field.key === key)
const optionLabel = ({ label, value }: EditorOption): string => label.trim() || value

export function relationshipDisplayLabel(relationship: string): string {
  const text = relationship.trim()
  return RELATIONSHIP_LABELS[text] ?? text
}

/** A list as the labels of its options; what is no option stands for itself. */
function optionTagLabels(value: unknown, options: EditorOption[]): string[] {
  const labels = tagEntries(value).map(
    (item) => options.find((option) => option.value === item)?.label.trim() || item,
  )
  // Duplicates go after the translation to labels, so two values with the same label also give
  // one: ['a', '慢热', 'a'] with a labelled 温柔 becomes 温柔, 慢热.
  return [...new Set(labels)]
}

/** What a screen shows for a value; '' when there is nothing to show. */
export function formatProfileFieldValue(value: unknown, field?: EditorTemplateField): string {
  if (field?.inputType === 'tags') return optionTagLabels(value, field.options).join('、')
  const text = typeof value === 'string' ? value.trim() : ''
  // Returns before the option lookup, so an option's label can't replace the mbti text.
  if (!text || field?.key === 'mbti') return text
  if (field?.key === 'gender') return normalizeGenderValue(text)
  const option = field?.options.find((each) => each.value === text)
  const label = option ? optionLabel(option) : text
  // A unit goes only behind bare digits: '18' becomes '18岁', while '170cm' stays as it is and
  // doesn't get its unit twice.
  if (!field || !/^\d+$/.test(label)) return label
  const suffix = field.key === 'age' ? '岁' : String(fieldHint(field, 'suffix') ?? '').trim()
  return `${label}${suffix}`
}

const displayOf = (profile: Profile, fields: Fields, key: string): string => {
  const field = fieldOf(fields, key)
  const value = formatProfileFieldValue(profile?.[key], field)
  // Without a gender field the formatter returns the text unchanged, so it is normalized here;
  // with one, that has already happened.
  return !field && key === 'gender' ? normalizeGenderValue(value) : value
}

/**
 * The order is that of SUMMARY_KEYS, not of the form, and empty values leave no separator behind:
 * '18岁 · INTJ · 170cm'.
 */
export function profileSummaryLine(profile: Profile, fields: Fields): string {
  return SUMMARY_KEYS.map((key) => displayOf(profile, fields, key))
    .filter(Boolean)
    .join(' · ')
}

function personalityTags(profile: Profile, fields: Fields): string[] {
  const field = fieldOf(fields, 'personality')
  const text = typeof profile?.personality === 'string' ? profile.personality.trim() : ''
  if (!field || !text) return []
  // A pick that isn't among the field's options falls out here, because flatMap flattens the empty
  // list away.
  const picks = picksFromPersonalityText(field, text).flatMap(
    (pick) => field.options.find(({ value }) => value === pick) ?? [],
  )
  // Used when no pick was found: the whole text may itself be one option's value or label.
  const same = field.options.filter(({ value, label }) => value === text || label.trim() === text).slice(0, 1)
  return (picks.length ? picks : same).map(optionLabel)
}

function tagFieldTags(profile: Profile, fields: Fields, key: string): string[] {
  const value = profile?.[key]
  const field = fieldOf(fields, key)
  // What isn't a list gives a single tag; an empty one is dropped later by add.
  if (!Array.isArray(value)) return [formatProfileFieldValue(value, field)]
  return field?.inputType === 'tags' ? optionTagLabels(value, field.options) : tagEntries(value)
}

/** Only what is one of the field's options. */
function presetFieldTags(profile: Profile, fields: Fields, key: string): string[] {
  const value = profile?.[key]
  const { options = [] } = fieldOf(fields, key) ?? {}
  // Hobbies count only when stored as a list. The other preset fields may be text: '画家、店员' gives
  // 画家 alone if 店员 is no option.
  const items = key === 'hobbies' && !Array.isArray(value) ? [] : tagEntries(value)
  return items.flatMap((item) => {
    const option = options.find((each) => each.value === item || each.label.trim() === item)
    if (!option) return []
    return key === 'relationship' ? relationshipDisplayLabel(option.value) : optionLabel(option)
  })
}

/** Every tag of a profile, the most telling first. `full` begins with the summary's values. */
export function collectProfileTags(
  profile: Profile,
  fields: Fields,
  mode: 'list' | 'full' = 'list',
): ProfileTag[] {
  // Keyed by label, so a label found in two fields keeps the key of the first, and insertion order
  // becomes the order of the result.
  const tags = new Map<string, ProfileTag>()
  const add = (key: string, labels: string[]) => {
    for (const label of labels.map((each) => each.trim())) {
      if (label && !tags.has(label)) tags.set(label, { key, label })
    }
  }
  const addPersonality = () => add('personality', personalityTags(profile, fields))
  const addTagFields = () => TAG_FIELDS.forEach((key) => add(key, tagFieldTags(profile, fields, key)))
  if (mode === 'full') {
    for (const key of SUMMARY_KEYS) add(key, [displayOf(profile, fields, key)])
    addPersonality()
    addTagFields()
  } else {
    // The order decides what survives the cut to MOST_TAGS: here tag fields come before
    // personality.
    addTagFields()
    addPersonality()
  }
  for (const key of PRESET_FIELDS) add(key, presetFieldTags(profile, fields, key))
  return [...tags.values()]
}

export const profileListTagLabels = (profile: Profile, fields: Fields): string[] =>
  collectProfileTags(profile, fields)
    .slice(0, MOST_TAGS)
    .map(({ label }) => label)

export const profileFullTags = (profile: Profile, fields: Fields): ProfileTag[] =>
  collectProfileTags(profile, fields, 'full').slice(0, MOST_TAGS)

/**
 * Rows follow the order of the form, and a field with nothing to show gets no row. For a tag
 * field, value holds the joined labels and chips the same labels one by one.
 */
export function profileDisplayRows(profile: Profile, fields: Fields): ProfileDisplayRow[] {
  return fields
    .map((field) => {
      const { key, label, inputType, options } = field
      return {
        key,
        label,
        value: formatProfileFieldValue(profile?.[key], field),
        multiline: inputType === 'textarea' || key === 'role_summary',
        chips: inputType === 'tags' ? optionTagLabels(profile?.[key], options) : [],
      }
    })
    .filter(({ value }) => value)
}
