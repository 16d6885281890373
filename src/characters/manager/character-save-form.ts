/*
 * Checks the editor's form and turns it into what the server gets for a new or an edited
 * character. `saveFormProblem` is meant to run first, since the payload builders check nothing
 * themselves. Both builders share `commonFields` for trimming and add what depends on the
 * character type.
 */
import type {
  CharacterEditorPayload,
  CharacterEditorUpdate,
  CharacterType,
  StructuredProfile,
} from '@/characters/data/character'
import { roleSummaryMaxLength } from '@/characters/data/profile-limits'
import { validateProfileLimits } from '@/characters/data/validate-profile'

export interface CharacterSaveForm {
  displayName: string
  /**
   * Unknown, because it may be missing; `textOf` makes '' of null and undefined.
   */
  editorTemplateKey: unknown
  structuredProfile: StructuredProfile
  worldbookId?: string | null
  ttsVoiceId?: string | null
  cultivationType?: string | null
}

export interface CharacterSaveOptions {
  /** The template's own limit of the role summary. */
  roleSummaryTemplateMax?: number | null
  /** As last saved; what is unchanged isn't measured again. */
  previousStructuredProfile?: StructuredProfile | null
  keepStoredRelationship?: boolean
  clearAvatar?: boolean
}

export const textOf = (value: unknown): string => String(value ?? '').trim()

/**
 * Returns the first problem found, or '' when the form can be sent.
 */
export function saveFormProblem(
  characterType: CharacterType,
  form: CharacterSaveForm,
  options: CharacterSaveOptions,
): string {
  if (!form.displayName.trim()) return '名称不能为空'
  if (!textOf(form.editorTemplateKey)) return '编辑模板缺失，请刷新后重试'
  const issue = validateProfileLimits(form.structuredProfile, {
    roleSummaryMaxLength: roleSummaryMaxLength(options.roleSummaryTemplateMax, characterType),
    previousStructuredProfile: options.previousStructuredProfile,
  })
  return issue?.message ?? ''
}

/** Voice and bond mode belong to characters alone. */
export function creationPayload(
  characterType: CharacterType,
  form: CharacterSaveForm,
): CharacterEditorPayload {
  // A persona's payload has no voice or bond mode key at all, rather than null ones.
  const payload = { characterType, ...commonFields(form) }
  if (characterType === 'persona') return payload
  return { ...payload, ttsVoiceId: form.ttsVoiceId ?? null, cultivationType: bondModeOf(form) }
}

export function updatePayload(
  characterType: CharacterType,
  form: CharacterSaveForm,
  { keepStoredRelationship, clearAvatar }: CharacterSaveOptions,
): CharacterEditorUpdate {
  const isNpc = characterType === 'npc'
  // Spreading `false` adds no key, so a persona's update doesn't mention `cultivationType`, and
  // `avatarObjectKey: null` is there just when the avatar is to be cleared. The voice is always
  // sent: null for a persona or an empty choice.
  return {
    ...commonFields(form),
    ttsVoiceId: (isNpc && form.ttsVoiceId) || null,
    ...(isNpc && { cultivationType: bondModeOf(form) }),
    ...(keepStoredRelationship && { keepStoredRelationship }),
    ...(clearAvatar && { avatarObjectKey: null }),
  }
}

/**
 * Any value other than `cultivate` becomes null.
 */
const bondModeOf = ({ cultivationType }: CharacterSaveForm) =>
  cultivationType === 'cultivate' ? cultivationType : null

/**
 * A blank `worldbookId` such as ' ' becomes null, while a blank template key stays '';
 * `saveFormProblem` refuses that one.
 */
const commonFields = (form: CharacterSaveForm) => ({
  displayName: form.displayName.trim(),
  worldbookId: textOf(form.worldbookId) || null,
  editorTemplateKey: textOf(form.editorTemplateKey),
  structuredProfile: form.structuredProfile,
})
