/*
 * Builds the summary card of a character from one of two sources: a finished draft or the live
 * state of the editor. Both paths end in the same card shape and share the voice and bond labels,
 * but they differ in their defaults for portrait and bond. The detail blocks are worked out from
 * the profile by cardDetailBlocks, and missing values become null, an empty text or a label, so
 * the card has no undefined fields of its own.
 */
import type { StructuredProfile } from './character'
import type { EditorTemplate } from './editor-template'
import { cardDetailBlocks, type ProfileReadoutBlock } from './readout-blocks'

export type Pronoun = '他' | '她' | 'Ta'

/** The summary of a character who is being made or changed. */
export interface ProfileReadoutCard<Portrait = unknown> {
  displayName: string
  pronoun: Pronoun
  portrait: Portrait | null
  avatar: string
  hasPhoto: boolean
  profile: StructuredProfile
  ttsVoiceId: string | null
  voiceLabel: string
  bondLabel: string
  detailBlocks: ProfileReadoutBlock[]
}

export interface ReadoutDraft<Portrait> {
  displayName: string
  portrait?: Portrait | null
  avatar?: string | null
  profile: StructuredProfile
  ttsVoiceId?: string | null
  bondModeEnabled?: boolean | null
}

/**
 * An empty voice id counts as none: it gives null and the label 未设置.
 */
const voiceFields = (ttsVoiceId?: string | null) => ({
  ttsVoiceId: ttsVoiceId || null,
  voiceLabel: ttsVoiceId ? '已设置' : '未设置',
})
const bondLabelOf = (isOn: boolean) => (isOn ? '已开启' : '未开启')

/** Of a template, or of somebody just generated. */
export function buildProfileReadoutCard<Portrait>(
  draft: ReadoutDraft<Portrait>,
  pronoun: Pronoun,
  hasPhoto = Boolean(draft.portrait),
): ProfileReadoutCard<Portrait> {
  const { displayName, portrait, avatar, profile, ttsVoiceId, bondModeEnabled } = draft
  // The bond has three states here: on, off, and 未设置 when the draft says nothing. The profile is
  // copied one level deep, so nested values are still shared with the draft.
  return {
    displayName,
    pronoun,
    portrait: portrait ?? null,
    avatar: avatar ?? '',
    hasPhoto,
    profile: { ...profile },
    ...voiceFields(ttsVoiceId),
    bondLabel: typeof bondModeEnabled === 'boolean' ? bondLabelOf(bondModeEnabled) : '未设置',
    detailBlocks: cardDetailBlocks(profile),
  }
}

export interface ReadoutEditorState<Portrait> {
  displayName: string
  pronoun: Pronoun
  portraitSrc?: Portrait | null
  profile: StructuredProfile
  /** Worked out from the birthday. */
  zodiac?: string | null
  ttsVoiceId?: string | null
  template?: EditorTemplate | null
}

export interface EditorReadoutOptions<Portrait> {
  /** Stands for the editor's own, also when it is none. */
  portrait?: Portrait | null
  avatar?: string | null
  hasPhoto?: boolean
  bondModeEnabled?: boolean
}

/** Of the character in the editor. */
export function buildEditorReadoutCard<Portrait>(
  state: ReadoutEditorState<Portrait>,
  options: EditorReadoutOptions<Portrait> = {},
): ProfileReadoutCard<Portrait> {
  // The test is for the key and not for a value, so passing null or undefined hides the editor's
  // portrait instead of falling back to it.
  const portrait = 'portrait' in options ? options.portrait : state.portraitSrc
  // A known zodiac replaces the one in the profile, and without it the profile's own stays. The
  // spread keeps the editor's state unchanged.
  const profile = state.zodiac ? { ...state.profile, zodiac: state.zodiac } : { ...state.profile }
  // The catalogue for the detail blocks hangs on the role_summary field. Without a template or
  // that field, undefined is passed on.
  const summary = state.template?.fields.find(({ key }) => key === 'role_summary')
  // Unlike a draft, the editor gives no third state for the bond: anything but true reads 未开启. The
  // name is trimmed here as well, since it may still be in the middle of typing.
  return {
    displayName: state.displayName.trim(),
    pronoun: state.pronoun,
    portrait: portrait ?? null,
    avatar: options.avatar ?? '',
    hasPhoto: options.hasPhoto ?? Boolean(portrait),
    profile,
    ...voiceFields(state.ttsVoiceId),
    bondLabel: bondLabelOf(options.bondModeEnabled === true),
    detailBlocks: cardDetailBlocks(profile, summary?.ui.detailedSettingCatalog),
  }
}
