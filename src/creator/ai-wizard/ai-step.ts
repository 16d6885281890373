/*
 * Derives from a wizard step what the page has to show and accept: the control, the text limit,
 * whether the answer will do, the options and the wheel. The functions are pure; a step and the
 * current answer go in, and a new value comes out. The choice of control comes first, since the
 * limit, the layout of the options and the way a tap is handled follow from it. Hints from the
 * step's `ui.wizard` are unknown values and are checked or converted before use.
 */
import { positiveWhole, type EditorOption } from '@/characters/data/editor-template'
import { genderFieldOptions, isBinaryGenderField } from '@/characters/data/gender-options'
import { clampInteger } from '@/characters/data/number-text'
import {
  ROLE_SUMMARY_NPC_DEFAULT,
  customValueMaxLength,
  templateFieldMaxLength,
} from '@/characters/data/profile-limits'
import { BOND_MODE_FIELD_KEY } from '@/characters/life/data/bond-mode'
import { textOf } from '@/platform/read-values'
import type { AiWizardStep } from './ai-wizard-api'

/**
 * Serves both as the source of the type and as the list a hint is checked against at run time, so
 * a control added here is accepted in both places.
 */
const CONTROLS = [
  'text',
  'textarea',
  'option_single',
  'option_multi',
  'preset_generate',
  'number_wheel',
] as const
export type AiStepControl = (typeof CONTROLS)[number] | 'bond_mode' | 'relationship_identity'
export type AiAnswer = string | string[] | undefined

const DISPLAY_NAME_MAX = 128
const LONG_TEXTS = ['catchphrase', 'expression_style']
const FEW_OPTIONS = 4
const CONTROL_OF_INPUT = {
  text: 'text',
  textarea: 'textarea',
  tags: 'option_multi',
  single_select: 'option_single',
} as const

/**
 * Returns unknown because hints come from outside; undefined when the step has no wizard section.
 */
const wizardHint = (step: AiWizardStep, name: string): unknown => step.ui.wizard?.[name]

export function controlOf(step: AiWizardStep): AiStepControl {
  const wanted = wizardHint(step, 'control')
  // The fixed keys are tested before the hint counts, so 'relationship' with a hint of 'text'
  // still gets its own control.
  if (step.key === BOND_MODE_FIELD_KEY || wanted === 'bond_mode') return 'bond_mode'
  if (step.key === 'relationship') return 'relationship_identity'
  if (step.key === 'displayName') return 'text'
  // An unknown or missing hint matches nothing and falls back on the input type, for example
  // 'tags' to 'option_multi'.
  return CONTROLS.find((control) => control === wanted) ?? CONTROL_OF_INPUT[step.inputType]
}

/** How long the answer's text may be; undefined for any length. */
export function textLimitOf(step: AiWizardStep): number | undefined {
  if (step.key === 'displayName') return DISPLAY_NAME_MAX
  // Comes before the look at the control, because these keep a limit even when they are shown as
  // options: catchphrase as 'option_single' is still limited.
  if (LONG_TEXTS.includes(step.key)) return templateFieldMaxLength(step)
  const control = controlOf(step)
  if (control !== 'text' && control !== 'textarea') return undefined
  // The template's own maximum is passed over here, in step with the check in `isStepAnswered`.
  if (control === 'textarea' && step.key === 'role_summary') return ROLE_SUMMARY_NPC_DEFAULT
  const limit = templateFieldMaxLength(step)
  // The template's limit wins over the wizard's `max`, which counts for one-line text alone. A
  // textarea without a template limit has none.
  return limit ?? (control === 'text' ? positiveWhole(wizardHint(step, 'max')) : undefined)
}

export function isStepAnswered(step: AiWizardStep, answer: AiAnswer): boolean {
  const text = textOf(answer).trim()
  // Too long a summary is turned down even where the step is optional, so this has to come before
  // the look at `required`.
  if (step.key === 'role_summary' && text.length > ROLE_SUMMARY_NPC_DEFAULT) return false
  // A list counts by its length, so [] leaves a required step unanswered; text counts after
  // trimming, so ' ' does too.
  return !step.required || (Array.isArray(answer) ? answer.length > 0 : text !== '')
}

/** The words under the question. What the whole page says already isn't said again. */
export function stepHint(step: AiWizardStep): string {
  const hint = textOf(wizardHint(step, 'hint')) || (step.helpText ?? '')
  return hint.includes('来到这个世界') ? '' : hint
}

export interface StepOptions {
  visible: EditorOption[]
  /** Answers in the user's own words. */
  own: string[]
  /** Short ones side by side, a few one below the other. */
  asPills: boolean
  allowsOwn: boolean
  isGender: boolean
  ownMax: number | undefined
}

/**
 * Brings the three shapes of an answer to one list: undefined gives [], 'a' gives ['a'], and ['a',
 * ''] gives ['a'], since empty strings are dropped.
 */
export const selectedValues = (answer: AiAnswer): string[] => [answer ?? []].flat().filter(Boolean)

/**
 * Whatever is selected but not among the visible options is taken for the user's own words. With
 * 男, 女 and 无性别 visible, an answer of 狐狸 ends up in `own`.
 */
export function stepOptions(step: AiWizardStep, answer: AiAnswer): StepOptions {
  const visible = genderFieldOptions(step)
  const isGender = isBinaryGenderField(step)
  return {
    visible,
    own: selectedValues(answer).filter((value) => !visible.some((option) => option.value === value)),
    asPills: controlOf(step) === 'option_multi' || visible.length > FEW_OPTIONS,
    allowsOwn: isGender || wizardHint(step, 'allowCustom') === true,
    isGender,
    ownMax: customValueMaxLength(step),
  }
}

/** The answer after a tap on a value, or after one in the user's own words. */
export function toggledAnswer(step: AiWizardStep, answer: AiAnswer, value: string): string | string[] {
  const selected = selectedValues(answer)
  const isSelected = selected.includes(value)
  // With a single choice the new value replaces the old one, and a second tap clears it. Gender is
  // the exception and keeps its value.
  if (controlOf(step) !== 'option_multi') return isSelected && !isBinaryGenderField(step) ? '' : value
  if (isSelected) return selected.filter((each) => each !== value)
  // A missing hint becomes NaN, and NaN > 0 is false, so without a positive maximum the list may
  // grow freely. A full list comes back unchanged, but values can still be taken out of it, as
  // that case has returned above.
  const max = Number(wizardHint(step, 'maxSelections'))
  return max > 0 && selected.length >= max ? selected : [...selected, value]
}

/** The numbers to choose from, and the one where the wheel stands. */
export function stepWheel(step: AiWizardStep, answer: AiAnswer) {
  // Fractions are cut off, so 22.9 becomes 22; what isn't a finite number gives way to the usual
  // value.
  const numberOf = (name: string, usual: number) => {
    const given = wizardHint(step, name) ?? usual
    return Number.isFinite(Number(given)) ? Math.trunc(Number(given)) : usual
  }
  const min = numberOf('min', 18)
  // Keeps the range from turning over: with a minimum of 90 and the usual 80 the maximum becomes
  // 90, and the wheel has one number instead of a negative length.
  const max = Math.max(min, numberOf('max', 80))
  const text = textOf(answer).trim()
  // Zero and NaN are falsy and pass the choice on. An answer of 'abc' goes to the default, and
  // without a default to the minimum.
  const wanted = (text && Number(text)) || numberOf('defaultValue', 0) || min
  return {
    options: Array.from({ length: max - min + 1 }, (_, at) => String(min + at)),
    current: String(clampInteger(wanted, min, max)),
    suffix: textOf(wizardHint(step, 'suffix')),
  }
}
