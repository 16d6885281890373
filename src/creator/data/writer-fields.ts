import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { trimmedText } from '@/platform/read-values'
import type { SplitDecision } from './detailed-blocks'

/** Of the profile: whether a long description with headings was to become several blocks. */
export const DETAILED_SPLIT_KEY = 'detailed_setting_split'

const STAGES: Record<string, number> = {
  role_summary: 1,
  catchphrase: 1,
  common_language: 2,
  relationship: 4,
}

/** Which stage of the writer's flow edits a field, from 0 to 4. */
export function writerStageOfField({ key, ui }: EditorTemplateField): number {
  const stage = ui.writerStage
  if (typeof stage === 'number' && Number.isInteger(stage) && stage >= 0 && stage <= 4) return stage
  return STAGES[key] ?? 0
}

export const writerTitleOfField = (field: EditorTemplateField, fallback = ''): string =>
  trimmedText(field.ui.writerTitle) || field.label.trim() || fallback

export function profileSplitDecision(profile: StructuredProfile): SplitDecision | '' {
  const decision = profile[DETAILED_SPLIT_KEY]
  return decision === 'keep' || decision === 'split' ? decision : ''
}

/** Which of the profile's two fields holds how somebody speaks; '' when it has neither. */
export function speakingStyleFieldKey(
  profile: StructuredProfile,
): 'speaking_style' | 'expression_style' | '' {
  const keys = ['speaking_style', 'expression_style'] as const
  return keys.find((key) => trimmedText(profile[key])) ?? keys.find((key) => key in profile) ?? ''
}

export const joinSpeakingStyleTexts = (profile: StructuredProfile): string =>
  [profile.expression_style, profile.speaking_style].map(trimmedText).filter(Boolean).join('\n')
