/*
 * Turns one archive row into display text. A ready displayValue goes first, then the row's kind
 * decides where the value is read and how it is put into words.
 */
import { formatNumberWithSuffix } from '@/characters/data/number-text'
import { formatBirthSummary, type ArchiveRow } from '../../data/archive-rows'
import type { CreateFlowState } from '../../flow/create-flow-state'
import { readTexts } from './pickers/custom-options'

/** What a row says of the character, in the words of the form. */
export function archiveRowText(row: ArchiveRow, rp: CreateFlowState): string {
  const { kind, key, field } = row
  // A value without an option, such as one in the user's own words, is shown as it is.
  const labelOf = (value: string) => field.options.find((option) => option.value === value)?.label ?? value
  const listed = (values: readonly string[]) => values.map(labelOf).join('、')

  if (row.displayValue !== undefined) return row.displayValue
  if (kind === 'birth') return formatBirthSummary(row.birthFields ?? [], rp.profile)
  if (kind === 'personality') {
    // The set drops a repetition: the note "冷静" with the label "冷静" gives it once, while "话少" with
    // "冷静" gives "话少 · 冷静".
    const texts = [rp.text('personality_note'), rp.personalityLabel.trim()].filter(Boolean)
    return [...new Set(texts)].join(' · ')
  }
  if (kind === 'hobbies') return listed(rp.hobbies)
  if (kind === 'occupation') return listed(rp.occupationValues)
  if (kind === 'tags') return listed(readTexts(rp.profile[key]))
  if (kind === 'single-select') return labelOf(rp.text(key))
  if (kind !== 'number') return rp.text(key)
  const { suffix } = field.ui.editor ?? {}
  return formatNumberWithSuffix(rp.profile[key], typeof suffix === 'string' ? suffix : '')
}
