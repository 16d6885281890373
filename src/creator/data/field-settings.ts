/*
 * Turns the loosely typed hints of a template field into values that an input can rely on: number
 * bounds, a limit for typed numbers, a limit for selections and a starting text. A missing field
 * gives defaults instead of an error. customNumberMax builds on the bounds, and writerDefaultValue
 * asks allowsCustomValue before it refuses a text that isn't among the options.
 */
import { fieldHint, positiveWhole, type EditorTemplateField } from '@/characters/data/editor-template'
import { clampInteger } from '@/characters/data/number-text'

type Field = EditorTemplateField | null | undefined

export interface NumberBounds {
  min: number
  max: number
  defaultValue: number
  suffix: string
}

/** Templates hold numbers as such and as text. */
function wholeOr(value: unknown, otherwise: number): number {
  // Blank text stays text and so ends as the fallback; Number would make 0 of it.
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? Math.round(number) : otherwise
}

export function numberFieldBounds(field: Field): NumberBounds {
  const hints = field?.ui.editor ?? {}
  const min = wholeOr(hints.min, 0)
  // A max below min is raised to min, so the range can't be reversed: 10 and 5 give 10 to 10, and
  // min 10 alone gives 10 to 110.
  const max = Math.max(min, wholeOr(hints.max, min + 100))
  const defaultValue = clampInteger(wholeOr(hints.defaultValue, min), min, max)
  return { min, max, defaultValue, suffix: typeof hints.suffix === 'string' ? hints.suffix : '' }
}

/** The highest number that may be typed. */
export function customNumberMax(field: Field, fallback?: number): number | undefined {
  const most = positiveWhole(field?.ui.editor?.customMax) ?? fallback
  // Typing must reach whatever the bounds allow: customMax 50 with max 100 gives 100.
  return field && most !== undefined ? Math.max(most, numberFieldBounds(field).max) : most
}

export const allowsCustomValue = (field: Field): boolean =>
  field?.ui.editor?.allowCustom === true || field?.ui.wizard?.allowCustom === true

export const maxSelectionsOf = (field: Field): number | undefined =>
  field ? positiveWhole(fieldHint(field, 'maxSelections')) : undefined

/** What a new character starts with; '' for a value that the field couldn't hold. */
export function writerDefaultValue(field: Field): string {
  if (!field) return ''
  const { writerDefaultValue: given, editor, wizard } = field.ui
  const texts = [given, editor?.defaultValue, wizard?.defaultValue]
  // The first text that isn't blank is the only candidate: if the options refuse it, the answer is
  // '' and not the next text.
  const value = texts.map((text) => (typeof text === 'string' ? text.trim() : '')).find(Boolean) ?? ''
  const isOffered = !field.options.length || field.options.some((option) => option.value === value)
  return isOffered || allowsCustomValue(field) ? value : ''
}
