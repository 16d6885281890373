/*
 * Leads the user through the wizard's steps one at a time. The draft holds both the position and
 * the answers, so the computed values are read from it and the actions write into it. setAnswer
 * stores a value; next, skip and jump each decide whether a move is allowed and leave the move
 * itself to goTo, which also clears the message.
 */
import { computed, type Ref } from 'vue'
import { clampInteger } from '@/characters/data/number-text'
import { cutText } from '@/characters/editor/typed-text'
import { useBondModeSwitch } from '@/characters/editor/use-bond-mode-switch'
import {
  BOND_MODE_DEFAULT_RELATIONSHIP,
  BOND_MODE_FIELD_KEY,
  isBondModeEnabled,
  showToastText,
} from '@/characters/life/data/bond-mode'
import { dismissKeyboardIn } from '@/ui/input/use-keyboard-dismiss-on-tap'
import type { AiCreateDraft } from './ai-create-draft'
import { controlOf, isStepAnswered, textLimitOf, type AiAnswer } from './ai-step'
import type { AiWizardStep } from './ai-wizard-api'

/** One question after the other. */
export function useAiQuestions(
  draft: AiCreateDraft,
  steps: () => readonly AiWizardStep[],
  message: Ref<string>,
) {
  const step = computed(() => steps()[draft.stepIndex])
  const isDone = (each: AiWizardStep) => isStepAnswered(each, draft.answers[each.key])
  const isStepDone = computed(() => step.value !== undefined && isDone(step.value))
  const store = (key: string, value: string | string[]) => void (draft.answers[key] = value)

  // The getters let the switch read the draft's present values whenever it runs, not those from
  // the time of setup.
  const switchBondMode = useBondModeSwitch(
    {
      get cultivationType() {
        return draft.cultivationType
      },
      get structuredProfile() {
        return draft.answers
      },
    },
    {
      setType: (type) => (draft.cultivationType = type),
      setRelationship: (relationship) => store('relationship', relationship),
      toast: showToastText,
    },
  )

  function goTo(index: number): void {
    message.value = ''
    // With no steps the upper bound is 0, not -1. With five steps, next() on index 4 asks for 5
    // and stays at 4.
    draft.stepIndex = clampInteger(index, 0, Math.max(0, steps().length - 1))
  }

  return {
    step,
    answer: computed((): AiAnswer => step.value && draft.answers[step.value.key]),
    isStepDone,
    areAllDone: computed(() => steps().length > 0 && steps().every(isDone)),
    isLast: computed(() => draft.stepIndex >= steps().length - 1),
    switchBondMode,
    setAnswer(asked: AiWizardStep, value: string | string[]): void {
      store(asked.key, typeof value === 'string' ? cutText(value, textLimitOf(asked)) : value)
    },
    next(): void {
      if (!isStepDone.value) return
      dismissKeyboardIn()
      goTo(draft.stepIndex + 1)
    },
    skip(): void {
      const skipped = step.value
      if (!skipped) return
      // Goes through the switch, not a plain store, because the switch can also set the type and
      // the relationship.
      if (skipped.key === BOND_MODE_FIELD_KEY) switchBondMode(false)
      else if (skipped.key === 'relationship' && isBondModeEnabled(draft.cultivationType)) {
        store('relationship', BOND_MODE_DEFAULT_RELATIONSHIP)
      } else store(skipped.key, controlOf(skipped) === 'option_multi' ? [] : '')
      goTo(draft.stepIndex + 1)
    },
    jump(index: number): void {
      // Going back is free; going forward needs an answer to the current step.
      if (index !== draft.stepIndex && (index < draft.stepIndex || isStepDone.value)) goTo(index)
    },
  }
}
