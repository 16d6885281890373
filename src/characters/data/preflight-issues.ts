/*
 * Looks through a character before it is saved and lists what stands in the way, by stage and
 * field. The stage being left decides which stages are examined. The name and the template's
 * fields are then turned into plain texts and tested for blocked words, and the role summary for
 * standalone pronouns too. The issues come back without repeats and sorted, ready to be reduced to
 * labels.
 */
import { hasBlockedText } from '@/core/guard/classify-sensitive-input'
import { extractCheckableRoleSummary } from '@/creator/data/role-summary-parts'
import { writerStageOfField } from '@/creator/data/writer-fields'
import type { StructuredProfile } from './character'
import type { EditorTemplateField } from './editor-template'
import { hasStandalonePronoun } from './pronoun-hits'

/** What a host is about to save. */
export interface CharacterSubmission {
  displayName: string
  structuredProfile: StructuredProfile
}

export interface PreflightIssue {
  kind: 'pronoun' | 'sensitive'
  stageIndex: number
  /** `displayName` for the name. */
  fieldKey: string
  label: string
}

/** Null means all stages. */
export type StageFilter = readonly number[] | null

const STAGE_TITLES: Record<number, string> = {
  0: '角色档案',
  1: '详细设定',
  2: '语言和声音',
  4: '关系和羁绊',
}

export const passesFilter = (stages: StageFilter, stage: number): boolean =>
  stages === null || stages.includes(stage)

/** What is checked when a stage is left. */
export function preflightStagesFor(stage: number): StageFilter {
  // Null and an empty list are opposites here: leaving stage 4 examines everything, while leaving
  // stage 2 or 3 examines nothing. What was typed there is therefore first examined at stage 4.
  if (stage === 4) return null
  return stage === 0 || stage === 1 ? [stage] : []
}

export function findPreflightIssues(
  { displayName, structuredProfile }: CharacterSubmission,
  fields: readonly EditorTemplateField[],
  stages: StageFilter,
): PreflightIssue[] {
  const issues = new Map<string, PreflightIssue>()
  const add = (issue: PreflightIssue) => {
    // The kind is part of the id, so one field can report both a pronoun and a sensitive word, but
    // each only once.
    const id = `${issue.kind} ${issue.fieldKey}`
    if (!issues.has(id)) issues.set(id, issue)
  }
  if (passesFilter(stages, 0) && hasBlockedText([displayName])) {
    add({ kind: 'sensitive', stageIndex: 0, fieldKey: 'displayName', label: '名字' })
  }
  for (const field of fields) {
    const stageIndex = writerStageOfField(field)
    const texts = passesFilter(stages, stageIndex) ? textsOf(field, structuredProfile[field.key]) : []
    const found = { stageIndex, fieldKey: field.key, label: field.label }
    if (hasBlockedText(texts)) add({ kind: 'sensitive', ...found })
    const isExamined = field.key === 'role_summary'
    // Only the part that extractCheckableRoleSummary returns is searched for pronouns, whereas the
    // blocked words above are sought in the whole text.
    if (isExamined && hasStandalonePronoun(extractCheckableRoleSummary(texts.join('\n')))) {
      add({ kind: 'pronoun', ...found })
    }
  }
  // Within a stage, pronoun issues come before sensitive ones, because false counts as 0; the
  // field key settles the rest.
  return [...issues.values()].sort(
    (a, b) =>
      a.stageIndex - b.stageIndex ||
      Number(a.kind === 'sensitive') - Number(b.kind === 'sensitive') ||
      a.fieldKey.localeCompare(b.fieldKey),
  )
}

function textsOf({ inputType }: EditorTemplateField, value: unknown): string[] {
  const isSplit = inputType === 'tags' && typeof value === 'string'
  // Tags held as one string are split at line breaks and at both kinds of comma, so '猫，狗,' gives 猫
  // and 狗. The empty rest is filtered out below.
  const items: unknown[] = isSplit ? value.split(/[\n,，]/) : Array.isArray(value) ? value : [value]
  return items.map((item) => String(item ?? '').trim()).filter(Boolean)
}

/** The parts of the profile that the issues lie in, each once. */
export function affectedLabels(issues: readonly PreflightIssue[]): string[] {
  // Pronoun issues add no label. Two sensitive fields of stage 0 give 角色档案 once, and a stage
  // without a title gives the field's own label.
  const sensitive = issues.filter(({ kind }) => kind === 'sensitive')
  return [...new Set(sensitive.map(({ stageIndex, label }) => STAGE_TITLES[stageIndex] ?? label))]
}
