/*
 * Moves the user through the stages of a creation form and holds them back where something is
 * missing. `next` checks the open stage, on finishing a whole form also the others, may ask
 * `beforeLeaveStage`, and then goes on through `goTo` or calls `finish`. `jump` and `skip` end in
 * `goTo` as well, which keeps the stage index, the furthest stage and `rp.phase` in step. What
 * holds the user up is put in `message` and `target`, and the next move or edit clears both.
 */
import { computed, nextTick, onBeforeUnmount, ref, watch, type Ref } from 'vue'
import { clampInteger } from '@/characters/data/number-text'
import type { DetailedSettingCatalog } from '../data/detailed-setting-catalog'
import { firstWriterMissingField } from '../data/writer-missing-fields'
import type { CreateFlowState } from './create-flow-state'
import { LEGACY_STAGES, legacyStageOfField, WRITER_STAGES } from './create-stages'
import { focusCreateField } from './focus-create-field'

/** Whether a stage may be left; if not, perhaps where something has to be mended. */
export interface StageLeaveAnswer {
  ok: boolean
  stageIndex?: number | null
  fieldKey?: string | null
}

export interface StageWalkProps {
  flow: 'legacy' | 'writer'
  initialStage: number
  editOnly: boolean
  saveOnFinish: boolean
  submitting: boolean
  hasPrefill: boolean
  beforeLeaveStage: ((stageIndex: number) => Promise<StageLeaveAnswer>) | null
}

interface StageWalkParts {
  rp: CreateFlowState
  host: Ref<HTMLElement | null>
  props: () => StageWalkProps
  /** The last stage is done, or an edited one. */
  finish: (reason: 'complete' | 'submit' | 'result') => void
}

interface Missing {
  fieldKey: string
  message: string
  stageIndex: number
}

/** The user's way through the stages: where they are, how far they may go, and what holds them up. */
export function useStageWalk({ rp, host, props, finish }: StageWalkParts) {
  // Read once at setup, so the flow and its stage list stay fixed. `next` calls `props()` again
  // for what may change meanwhile.
  const { flow, initialStage, saveOnFinish, hasPrefill } = props()
  const isWriter = flow === 'writer'
  const stages = isWriter ? WRITER_STAGES : LEGACY_STAGES
  const last = stages.length - 1

  const current = ref(clampInteger(initialStage, 0, last))
  // A form that is prefilled, saved on finishing or opened past the first stage has its whole
  // progress open; otherwise stage 0 alone is.
  const highest = ref(saveOnFinish || initialStage > 0 || hasPrefill ? last : 0)
  const longOpen = ref(false)
  const message = ref('')
  const target = ref('')
  let isLeaving = false
  let stopFocusing = () => {}
  onBeforeUnmount(() => stopFocusing())

  function clearValidation(): void {
    message.value = target.value = ''
  }

  /** Cleared first, so that the same message is shown again. */
  async function showMissing({ message: text, fieldKey }: Missing): Promise<void> {
    clearValidation()
    await nextTick()
    message.value = text
    target.value = fieldKey
  }

  function goTo(index: number): void {
    current.value = clampInteger(index, 0, last)
    // Never shrinks: going back from stage 3 to stage 1 leaves 3 within reach of `jump`.
    highest.value = Math.max(highest.value, current.value)
    rp.phase = stages[current.value]!.entryPhase
    clearValidation()
  }

  function findMissing(indexes: readonly number[]): Missing | null {
    if (isWriter) {
      const fields = rp.template?.fields ?? []
      const catalog = fields.find(({ key }) => key === 'role_summary')?.ui.detailedSettingCatalog
      return firstWriterMissingField({
        fields,
        detailedSettingCatalog: Array.isArray(catalog) ? (catalog as DetailedSettingCatalog) : [],
        profile: rp.profile,
        displayName: rp.displayName,
        stages: indexes,
      })
    }
    const phases = indexes.flatMap((index) => stages[index]!.validationPhases)
    const missing = rp.missingForPhases(phases)
    return missing && { ...missing, stageIndex: legacyStageOfField(missing.fieldKey) }
  }

  function leadTo({ stageIndex, fieldKey }: StageLeaveAnswer): void {
    // A type test and not a truth test, since stage 0 is a place to lead to as well.
    if (typeof stageIndex !== 'number') return
    goTo(stageIndex)
    // The earlier focusing is stopped before its stop function is overwritten, as nothing could
    // end it afterwards.
    stopFocusing()
    if (host.value && fieldKey) stopFocusing = focusCreateField(host.value, stageIndex, fieldKey)
  }

  async function next(): Promise<void> {
    const { editOnly, saveOnFinish: saves, submitting, beforeLeaveStage } = props()
    // `isLeaving` covers the wait for `beforeLeaveStage`, so a second tap can't move two stages
    // ahead.
    if (isLeaving || submitting) return
    const missing = findMissing([current.value])
    if (missing) return showMissing(missing)
    clearValidation()

    const isSaving = editOnly && isWriter && saves
    // An edit that isn't saved here is done once its own stage is complete; neither the other
    // stages nor `beforeLeaveStage` are asked.
    if (editOnly && !isSaving) return finish('complete')
    const isFinishing = isSaving || current.value === last
    // The whole form is checked at the end, because a stage passed earlier may have been emptied
    // since. A saved edit answers for its own stage alone.
    const left = isFinishing && !isSaving ? findMissing([...stages.keys()]) : null
    if (left) {
      // Has to come before `showMissing`, as `goTo` clears the message.
      goTo(left.stageIndex)
      return showMissing(left)
    }
    if (isWriter && beforeLeaveStage) {
      isLeaving = true
      // `finally` lifts the lock on a rejection too, which then reaches the caller of `next` and
      // leaves the stage as it is.
      const answer = await beforeLeaveStage(current.value).finally(() => (isLeaving = false))
      if (!answer.ok) return leadTo(answer)
    }
    if (!isFinishing) goTo(current.value + 1)
    else finish(isWriter && saves ? 'submit' : 'result')
  }

  /** Of the progress: only where the user has been. */
  function jump(step: number): void {
    // Steps count from 1 and stages from 0: step 3 is index 2.
    const index = step - 1
    if (index < 0 || index > highest.value || index === current.value) return
    longOpen.value = false
    goTo(index)
  }

  function skip(): void {
    // Gives -1 when the open stage names no `skipTo`, and then nothing is skipped.
    const index = stages.findIndex(({ key }) => key === stages[current.value]?.skipTo)
    if (index < 0) return
    rp.skipSupplement(stages[index]!.entryPhase)
    goTo(index)
  }

  watch(() => [rp.profile, rp.displayName], clearValidation)

  return {
    stages,
    current,
    highest: computed(() => (props().editOnly ? current.value : highest.value)),
    longOpen,
    message,
    target,
    clearValidation,
    goTo,
    next,
    jump,
    skip,
  }
}
