/*
 * Asks the server for the wizard's questions and for the state of a draft, and turns the loosely
 * shaped answers into typed values. Wrong or missing parts become defaults instead of errors,
 * while a failed request rejects to the caller. Nothing is kept between calls, so whoever waits
 * for a draft has to ask again.
 */
import type { StructuredProfile } from '@/characters/data/character'
import { readEditorTemplate, type EditorTemplateField } from '@/characters/data/editor-template'
import { signedInRequest } from '@/characters/data/signed-in-request'
import { insertBondModeField } from '@/characters/life/data/bond-mode'
import { fieldsOf, isDictionary, listOf, textOf, trimmedText } from '@/platform/read-values'

/** One question. What it asks for is a field of the profile, or the name. */
export interface AiWizardStep extends EditorTemplateField {
  title: string
}

export interface AiWizardConfig {
  steps: AiWizardStep[]
  /** Of the characters that are made here. */
  editorTemplateKey: string
  /** Null where none is told. */
  generationBatteryCost: number | null
}

export interface AiCharacterDraft {
  id: string
  /** Anything else than these two: somebody is still being written. */
  status: 'generated' | 'failed' | 'processing'
  displayName: string
  structuredProfile: StructuredProfile
}

const BASE = '/v1/tuijian/ai-character'

/**
 * Returns a list so that `flatMap` can drop a question: a field that the template reader leaves
 * out or that is marked `profileOnly` gives [].
 */
function readStep(raw: unknown): AiWizardStep[] {
  const title = trimmedText(fieldsOf(raw).title)
  return readEditorTemplate({ fields: [raw] })
    .fields.filter(({ ui }) => ui.profileOnly !== true)
    .map((field) => ({ ...field, title: title || field.label }))
}

export async function fetchAiCharacterWizard(): Promise<AiWizardConfig> {
  const answer = fieldsOf(await signedInRequest(`${BASE}/wizard`))
  // A cost of 2.9 becomes 2. Text that isn't a number becomes NaN and, like zero and negative
  // numbers, ends up as null below.
  const cost = Math.trunc(Number(answer.generationBatteryCost))
  // The title stands before the spread, so a step's own title wins and the label fills in for a
  // step that has none, such as one put in by `insertBondModeField`.
  return {
    steps: insertBondModeField(listOf(answer.steps).flatMap(readStep)).map((step) => ({
      title: step.label,
      ...step,
    })),
    editorTemplateKey: trimmedText(answer.editorTemplateKey),
    generationBatteryCost: Number.isFinite(cost) && cost > 0 ? cost : null,
  }
}

export async function fetchAiCharacterDraft(draftId: string): Promise<AiCharacterDraft> {
  // The id is encoded because it becomes one segment of the path; a slash in it would otherwise
  // change the route.
  const answer = await signedInRequest(`${BASE}/drafts/${encodeURIComponent(draftId)}`)
  const draft = fieldsOf(fieldsOf(answer).draft)
  const { status, structuredProfile } = draft
  // Falls back on the id that was asked for, so a caller can go on asking with the result's id
  // even if the answer leaves it out.
  return {
    id: textOf(draft.id) || draftId,
    status: status === 'generated' || status === 'failed' ? status : 'processing',
    displayName: textOf(draft.displayName),
    structuredProfile: isDictionary(structuredProfile) ? structuredProfile : {},
  }
}
