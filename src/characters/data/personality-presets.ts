/*
 * Links the personality options that a user picks with the one text that is stored for them, in
 * both directions. Picks are cleaned, cut to a limit and sorted into a key, under which the
 * template may hold a combined text; a single pick uses its option's own text. The way back
 * compares the stored text with those same texts. The filter functions decide which options and
 * custom entries a tab shows, and togglePersonalityPick applies one tap to the picks and the text
 * together.
 */
import { isDictionary, listOf } from '@/platform/read-values'
import {
  fieldHint,
  positiveWhole,
  type EditorOption,
  type EditorTemplateField,
  type PersonalityFilter,
} from './editor-template'

export const PERSONALITY_DEFAULT_FILTERS: readonly PersonalityFilter[] = [
  { key: 'all', label: '全部' },
  { key: 'preset', label: '预设' },
  { key: 'custom', label: '自定义' },
  { key: 'selected', label: '已选' },
]

const DEFAULT_MAX_SELECTIONS = 2

export function personalityMaxSelections(field: EditorTemplateField): number {
  return positiveWhole(fieldHint(field, 'maxSelections')) ?? DEFAULT_MAX_SELECTIONS
}

/** What is stored for several personalities together, by `personalityComboKey`. */
export function personalityComboTexts(field: EditorTemplateField): Record<string, unknown> {
  const texts = fieldHint(field, 'comboTexts')
  return isDictionary(texts) ? texts : {}
}

const optionOf = ({ options }: EditorTemplateField, value: string) =>
  options.find((option) => option.value === value)

/**
 * Falls back from the description to the label and then to the value itself, so an unknown value
 * is returned unchanged.
 */
export function personalityOptionText(field: EditorTemplateField, value: string): string {
  return optionOf(field, value)?.description?.trim() || personalityOptionLabel(field, value)
}

export function personalityOptionLabel(field: EditorTemplateField, value: string): string {
  return optionOf(field, value)?.label.trim() || value
}

export function personalityFilters({ filters = [] }: EditorTemplateField): readonly PersonalityFilter[] {
  const byKey = new Map<string, PersonalityFilter>()
  for (const filter of filters) {
    const key = filter.key.trim()
    const label = filter.label.trim()
    // The first of several filters with one key wins, and the Map keeps the order of the template.
    if (key && label && !byKey.has(key)) byKey.set(key, { key, label })
  }
  return byKey.size ? [...byKey.values()] : PERSONALITY_DEFAULT_FILTERS
}

export function filterPersonalityOptions(
  options: EditorOption[],
  filterKey: string,
  picks: readonly string[],
): EditorOption[] {
  // The user's own entries aren't options, so this tab has none to list.
  if (filterKey === 'custom') return []
  if (filterKey === 'all' || filterKey === 'preset') return options
  if (filterKey === 'selected') return options.filter(({ value }) => picks.includes(value))
  // Any other key is taken for the name of a group.
  return options.filter(({ group }) => group === filterKey)
}

/** The options that begin a new group, and so stand under its heading. */
export function personalityGroupStarts(options: EditorOption[]): Set<string> {
  const groupAt = (at: number) => options[at]?.group?.trim() ?? ''
  // For the groups a, a, b, none, a the first, third and fifth options are starts. Index -1 reads
  // as no group, which lets the first option open one. A group that resumes later gets its heading
  // again.
  const starts = options.filter((_, at) => groupAt(at) && groupAt(at) !== groupAt(at - 1))
  return new Set(starts.map(({ value }) => value))
}

export const showsPersonalityPresets = (filterKey: string): boolean =>
  ['all', 'preset', 'selected'].includes(filterKey)

export const showsPersonalityCustomEntries = (filterKey: string): boolean =>
  ['all', 'custom', 'selected'].includes(filterKey)

export function personalityFilterHasPicks(
  options: EditorOption[],
  filterKey: string,
  picks: readonly string[],
  customSelected: boolean,
): boolean {
  // These two tabs report no picks of their own, even when something is picked.
  if (filterKey === 'all' || filterKey === 'selected') return false
  if (filterKey === 'custom') return customSelected
  return filterPersonalityOptions(options, filterKey, picks).some(({ value }) => picks.includes(value))
}

/** Sorted, so that the order of tapping doesn't matter. */
export function normalizePersonalityPicks(values: unknown, limit = DEFAULT_MAX_SELECTIONS): string[] {
  // The cut comes before the sort, so the limit keeps what was picked first: c, a, b with a limit
  // of 2 gives a, c. The sort works on a fresh array and leaves the caller's list alone.
  return cleanPicks(values, limit).sort((a, b) => a.localeCompare(b, 'zh-CN'))
}

function cleanPicks(values: unknown, limit: number): string[] {
  // Whatever isn't a string becomes an empty text, which the next step removes.
  const texts = listOf(values).flatMap((value) => (typeof value === 'string' ? value.trim() : ''))
  const unique = [...new Set(texts.filter(Boolean))]
  // An infinite, zero or negative limit means no cut; personalityComboKey relies on this to keep
  // every value.
  return Number.isFinite(limit) && limit > 0 ? unique.slice(0, limit) : unique
}

/**
 * Both b, a and a, b give 'a|b'. The template's keys must follow the same zh-CN order, or the
 * lookup misses them.
 */
export function personalityComboKey(values: readonly string[]): string {
  return normalizePersonalityPicks(values, Infinity).join('|')
}

export function personalityTextForPicks(
  field: EditorTemplateField,
  picks: readonly string[],
  limit = personalityMaxSelections(field),
  fallbackToLabels = false,
): string {
  const values = normalizePersonalityPicks(picks, limit)
  const [only] = values
  if (only === undefined) return ''
  if (values.length === 1) return personalityOptionText(field, only)
  const combined = personalityComboTexts(field)[personalityComboKey(values)]
  if (typeof combined === 'string' && combined.trim()) return combined.trim()
  // The empty text tells togglePersonalityPick that this combination has no text.
  return fallbackToLabels ? values.map((value) => personalityOptionLabel(field, value)).join('、') : ''
}

/** Which options a stored text stands for; none for a text of the user's own. */
export function picksFromPersonalityText(field: EditorTemplateField, text: string): string[] {
  const wanted = text.trim()
  if (!wanted) return []
  // The options come before the combinations, so a text that fits both is read as a single pick.
  const single = field.options.find(({ value }) => personalityOptionText(field, value) === wanted)
  if (single) return [single.value]
  const combined = Object.entries(personalityComboTexts(field)).find(
    ([, combo]) => typeof combo === 'string' && combo.trim() === wanted,
  )
  // The parts of the key are returned without a look at the options; isPresetPersonalityText does
  // that check itself.
  if (combined) return splitTrimmed(combined[0], '|')
  // Undoes the label fallback of personalityTextForPicks, which joins with the same '、'.
  return picksFromLabels(field, splitTrimmed(wanted, '、'))
}

function picksFromLabels({ options }: EditorTemplateField, labels: string[]): string[] {
  // A part without a matching option adds nothing, so the lengths compared below differ and the
  // whole text is refused.
  const picks = labels.flatMap(
    (part) => options.find(({ value, label }) => [label.trim(), value].includes(part))?.value ?? [],
  )
  // Two parts or more are needed: a lone label isn't read as a pick here. Two parts that lead to
  // the same option are refused as well.
  const complete = labels.length >= 2 && picks.length === labels.length
  return complete && new Set(picks).size === picks.length ? picks : []
}

const splitTrimmed = (text: string, separator: string) =>
  text.split(separator).flatMap((part) => part.trim() || [])

/** Whether the text comes from the options alone, and so needs no place in the user's own library. */
export function isPresetPersonalityText(field: EditorTemplateField, text: string): boolean {
  const picks = picksFromPersonalityText(field, text)
  return [1, 2].includes(picks.length) && picks.every((value) => optionOf(field, value))
}

export interface PersonalityToggleResult {
  picks: string[]
  /** Null leaves the stored text as it was. */
  text: string | null
  /** These personalities have no text together. */
  missingCombo: boolean
}

export function togglePersonalityPick(
  field: EditorTemplateField,
  picks: readonly string[],
  value: string,
  options: { maxSelections?: number; fallbackToLabels?: boolean } = {},
): PersonalityToggleResult {
  const limit = options.maxSelections ?? personalityMaxSelections(field)
  // Cleaned but not sorted, so the picks handed back keep the order of tapping.
  const current = cleanPicks(picks, limit)
  const unchanged = { picks: current, text: null, missingCombo: false }
  const picked = value.trim()
  if (!picked) return unchanged
  const textOf = (values: string[]) => personalityTextForPicks(field, values, limit, options.fallbackToLabels)

  if (current.includes(picked)) {
    const rest = current.filter((each) => each !== picked)
    // Removing the last pick clears the stored text with ''. If the remaining picks have no text
    // together, null keeps the old one, though the pick is gone all the same.
    return { picks: rest, text: rest.length ? textOf(rest) || null : '', missingCombo: false }
  }
  // With the limit reached, another tap changes nothing; it doesn't replace an earlier pick.
  if (current.length >= limit) return unchanged
  const next = [...current, picked]
  const text = textOf(next)
  // Without a text the new pick is refused and the earlier picks stay. When fallbackToLabels is
  // set, joined labels fill the gap and the pick goes through.
  return text ? { picks: next, text, missingCombo: false } : { ...unchanged, missingCombo: next.length > 1 }
}
