import { ref, shallowRef } from 'vue'
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplate } from '@/characters/data/editor-template'
import { EMPTY_PERSONALITY_DRAFTS, type PersonalityDrafts } from '../data/personality-drafts'
import { profileText } from '../data/profile-text'

export type PortraitPhase = 'outline' | 'schematic' | 'upload'

/** What a creation holds. The profile is never changed in place. */
export function createFlowValues() {
  const profile = shallowRef<StructuredProfile>({})
  const patchProfile = (patch: StructuredProfile): void => {
    profile.value = { ...profile.value, ...patch }
  }
  return {
    template: shallowRef<EditorTemplate | null>(null),
    phase: ref(0),
    finished: ref(false),
    profile,
    personalityDrafts: shallowRef<PersonalityDrafts>(EMPTY_PERSONALITY_DRAFTS),
    displayName: ref(''),
    ttsVoiceId: ref<string | null>(null),
    /** No choice yet, a style, or an own photo. */
    portraitPhase: ref<PortraitPhase>('outline'),
    previewUrl: ref(''),
    /** For a moment after the name was given. */
    namedMoment: ref(false),
    text: (key: string): string => profileText(profile.value, key),
    patchProfile,
    setField: (key: string, value: unknown): void => patchProfile({ [key]: value }),
  }
}

export type FlowValues = ReturnType<typeof createFlowValues>
