/*
 * Tells which questions of an archive are still unanswered. isBlank judges one of the known keys
 * and isOptionFieldBlank a further field with ready answers; archiveHasBlanks joins both with the
 * name, the number rows and, for a unified archive, its own check.
 */
import type { EditorTemplateField } from '@/characters/data/editor-template'
import type { ArchiveRow } from '../../data/archive-rows'
import { templateRowFields } from '../../data/archive-template-rows'
import { isUnifiedArchiveIncomplete } from '../../data/unified-archive'
import type { CreateFlowState } from '../../flow/create-flow-state'
import { readTexts } from './pickers/custom-options'

/** An archive as the stage shows it. */
export interface ArchiveView {
  rp: CreateFlowState
  rows: readonly ArchiveRow[]
  unified: boolean
}

const ASKED_KEYS = ['gender', 'age', 'birthday', 'personality', 'mbti', 'occupation', 'hobbies']
/**
 * Keeps these keys out of optionFieldsOf, as they are dealt with by name elsewhere. Birth year and
 * zodiac aren't among the asked keys, so archiveHasBlanks doesn't test them through isBlank.
 */
const OWN_KEYS = [...ASKED_KEYS, 'birth_year', 'zodiac']

export const fieldsOf = ({ template }: CreateFlowState): EditorTemplateField[] => template?.fields ?? []

export function isBlank(rp: CreateFlowState, key: string): boolean {
  // Free words alone are an answer too, so both texts have to be empty.
  if (key === 'personality') return !rp.text(key) && !rp.text('personality_note')
  if (key === 'occupation') return !rp.occupationValues.length
  if (key === 'hobbies') return !readTexts(rp.hobbies).length
  return !rp.text(key)
}

/** The form's further questions with ready answers. */
export const optionFieldsOf = (rp: CreateFlowState): EditorTemplateField[] =>
  templateRowFields(fieldsOf(rp)).filter(
    ({ key, inputType, ui }) =>
      !OWN_KEYS.includes(key.trim()) &&
      ui.editor?.control !== 'number_picker' &&
      (inputType === 'tags' || inputType === 'single_select'),
  )

export const isOptionFieldBlank = (
  { profile, text }: CreateFlowState,
  field: EditorTemplateField,
): boolean => (field.inputType === 'tags' ? !readTexts(profile[field.key]).length : !text(field.key))

export function archiveHasBlanks({ rp, rows, unified }: ArchiveView): boolean {
  return (
    !rp.displayName.trim() ||
    fieldsOf(rp).some(({ key }) => ASKED_KEYS.includes(key) && isBlank(rp, key)) ||
    optionFieldsOf(rp).some((field) => isOptionFieldBlank(rp, field)) ||
    rows.some(({ kind, key }) => kind === 'number' && !rp.text(key)) ||
    (unified && isUnifiedArchiveIncomplete(rp.profile))
  )
}
