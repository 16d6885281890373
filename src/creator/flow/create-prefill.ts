/*
 * Carries a character into the creation flow and out of it in one shape. Going in, the values are
 * laid over the flow's state and the pictures go to the portrait draft, if there is one. Coming
 * out, texts are read through the flow and the personality note is joined into the personality.
 */
import type { StructuredProfile } from '@/characters/data/character'
import { listOf } from '@/platform/read-values'
import { joinUniqueLines } from '../data/profile-text'
import type { PortraitDraft } from '../stages/portrait/portrait-draft'
import type { CreateFlowState } from './create-flow-state'

/** A character that is put into the flow, or that comes out of it. */
export interface CreatePrefill {
  displayName: string
  profile: StructuredProfile
  ttsVoiceId?: string | null
  portrait: string
  portraitFile?: File | null
  avatar?: string
  avatarFile?: File | null
  bondModeEnabled?: boolean
}

export function applyPrefill(rp: CreateFlowState, draft: PortraitDraft | null, prefill: CreatePrefill): void {
  // Profile keys that the prefill doesn't have keep their present value, whereas a missing voice
  // resets the old one to null.
  rp.profile = { ...rp.profile, ...prefill.profile }
  rp.displayName = prefill.displayName
  rp.ttsVoiceId = prefill.ttsVoiceId ?? null
  rp.portraitPhase = 'upload'
  draft?.setPreviewUrl('photo', prefill.portrait, prefill.portraitFile)
  // Without an avatar the draft keeps the one it has.
  if (prefill.avatar) draft?.setPreviewUrl('avatar', prefill.avatar, prefill.avatarFile)
}

/** What the older flow hands over at its end. */
export function prefillFromFlow(
  rp: CreateFlowState,
  draft: PortraitDraft | null,
  bondModeEnabled: boolean,
): CreatePrefill {
  // These are written over the copied profile, so the flow's own reading of each text wins over
  // the raw value.
  const texts = ['gender', 'age', 'mbti', 'occupation', 'relationship', 'role_summary', 'catchphrase']
  // Optional parts are spread in only when set, so an absent file or voice leaves no key behind.
  return {
    displayName: rp.displayName.trim(),
    portrait: draft?.photoPreviewUrl || rp.portraitSrc,
    ...(draft?.photoFile && { portraitFile: draft.photoFile }),
    ...(draft?.avatarPreviewUrl && { avatar: draft.avatarPreviewUrl }),
    ...(draft?.avatarFile && { avatarFile: draft.avatarFile }),
    ...(rp.ttsVoiceId && { ttsVoiceId: rp.ttsVoiceId }),
    bondModeEnabled,
    profile: {
      ...rp.profile,
      ...Object.fromEntries(texts.map((key) => [key, rp.text(key)])),
      personality: joinUniqueLines(rp.text('personality'), rp.text('personality_note')),
      hobbies: listOf(rp.profile.hobbies).map((hobby) => String(hobby ?? '')),
      common_language: rp.text('common_language') || '普通话',
    },
  }
}
