import {
  fieldHint,
  positiveWhole,
  type EditorOption,
  type EditorTemplateField,
} from '@/characters/data/editor-template'
import { joinTagList, MAX_TAGS, splitTagList, TAG_MAX_LENGTH } from '@/characters/data/tag-list'
import { listOf } from '@/platform/read-values'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { CreateFlowState } from '../../../flow/create-flow-state'

/** What a user may add to in their own words, for one character. */
export type CustomOptionKind = 'occupation' | 'hobbies' | 'relationship'

export const CUSTOM_LIST_KEYS: Record<CustomOptionKind, string> = {
  occupation: 'writer_custom_occupations',
  hobbies: 'writer_custom_hobbies',
  relationship: 'writer_custom_relationships',
}

/** Where the profile keeps the same for any other field of tags. */
export const customFieldListKey = (fieldKey: string): string => `writer_custom_profile_${fieldKey}`

export const customMaxLengthOf = (field?: EditorTemplateField | null): number | undefined =>
  field ? positiveWhole(fieldHint(field, 'customMaxLength')) : undefined

const fieldOf = (rp: CreateFlowState, kind: CustomOptionKind) => rp[`${kind}Field`]

export const presetOptionsOf = (rp: CreateFlowState, kind: CustomOptionKind): readonly EditorOption[] =>
  fieldOf(rp, kind)?.options ?? []

const isPreset = (rp: CreateFlowState, kind: CustomOptionKind, value: string) =>
  presetOptionsOf(rp, kind).some((option) => option.value === value)

export const readCustomOptions = (rp: CreateFlowState, kind: CustomOptionKind): string[] =>
  readTexts(rp.profile[CUSTOM_LIST_KEYS[kind]])

/** A list's texts, each once; its items stay whole. */
export const readTexts = (list: unknown): string[] => splitTagList(listOf(list))

function selectedValues(rp: CreateFlowState, kind: CustomOptionKind): string[] {
  if (kind === 'occupation') return rp.occupationValues
  return kind === 'hobbies' ? readTexts(rp.hobbies) : [rp.text('relationship')].filter(Boolean)
}

export const isOptionSelected = (rp: CreateFlowState, kind: CustomOptionKind, value: string): boolean =>
  selectedValues(rp, kind).includes(value)

/** The tags with the text or without it; null when there is no room for it. */
function toggled(tags: readonly string[], text: string, label: string): string[] | null {
  if (tags.includes(text)) return tags.filter((tag) => tag !== text)
  if (tags.length < MAX_TAGS) return [...tags, text]
  showCwGlobalToast(`${label}最多选 ${MAX_TAGS} 个`)
  return null
}

/** "、" parts the occupations from each other, so that one of them can't hold it. */
function isOneOccupation(text: string): boolean {
  if (!text.includes('、')) return true
  showCwGlobalToast('请分开添加')
  return false
}

export function toggleOccupationTag(rp: CreateFlowState, text: string): void {
  const tag = text.trim()
  const next = tag && isOneOccupation(tag) ? toggled(rp.occupationValues, tag, '职业') : null
  if (next) rp.setField('occupation', joinTagList(next))
}

export function toggleHobbyValue(rp: CreateFlowState, text: string): void {
  const next = text.trim() ? toggled(readTexts(rp.hobbies), text.trim(), '爱好') : null
  if (next) rp.setField('hobbies', next)
}

export function toggleOptionValue(rp: CreateFlowState, kind: CustomOptionKind, value: string): void {
  if (kind === 'occupation') toggleOccupationTag(rp, value)
  else if (kind === 'hobbies') toggleHobbyValue(rp, value)
  else rp.setField('relationship', rp.text('relationship') === value ? '' : value)
}

export function ensureOptionSelected(rp: CreateFlowState, kind: CustomOptionKind, value: string): void {
  if (!isOptionSelected(rp, kind, value)) toggleOptionValue(rp, kind, value)
}

function addToList(rp: CreateFlowState, kind: CustomOptionKind, values: readonly string[]): void {
  rp.setField(CUSTOM_LIST_KEYS[kind], [...new Set([...readCustomOptions(rp, kind), ...values])])
}

/** The value that is now offered and chosen; null when the text can't be one. */
export function addCustomOption(rp: CreateFlowState, kind: CustomOptionKind, typed: string): string | null {
  const text = typed.trim()
  if (kind === 'occupation' && !isOneOccupation(text)) return null
  const limit = kind === 'relationship' ? customMaxLengthOf(fieldOf(rp, kind)) : TAG_MAX_LENGTH
  if (!text || text.length > (limit ?? Infinity)) return null
  if (!isPreset(rp, kind, text)) addToList(rp, kind, [text])
  ensureOptionSelected(rp, kind, text)
  return text
}

export function removeCustomOption(rp: CreateFlowState, kind: CustomOptionKind, value: string): void {
  rp.setField(
    CUSTOM_LIST_KEYS[kind],
    readCustomOptions(rp, kind).filter((each) => each !== value),
  )
  if (isOptionSelected(rp, kind, value)) toggleOptionValue(rp, kind, value)
}

/** What is chosen and offered nowhere joins the own values, so that it can be seen and taken back. */
export function collectUnlistedSelections(rp: CreateFlowState, kind: CustomOptionKind): void {
  const unlisted = selectedValues(rp, kind).filter((value) => !isPreset(rp, kind, value))
  if (unlisted.length) addToList(rp, kind, unlisted)
}
