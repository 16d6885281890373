/*
 * Holds the actions by which the stages change a creation: starting over, editing fields, choosing
 * a photo and moving to the next phase. They write to the shared flow values and read derived
 * facts, such as the current picks and the pronoun, from the views. Profile changes go through
 * patches that replace the whole object, since the profile is a shallow ref and wouldn't notice a
 * change in place. The object URL of the photo and the timer of the naming moment are owned here
 * and released with the surrounding scope.
 */
import { onScopeDispose } from 'vue'
import type { StructuredProfile } from '@/characters/data/character'
import { togglePersonalityPick } from '@/characters/data/personality-presets'
import { clampDisplayName } from '@/characters/data/profile-limits'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { firstLegacyMissingField } from '../data/legacy-missing-fields'
import { EMPTY_PERSONALITY_DRAFTS, type PersonalityDrafts } from '../data/personality-drafts'
import { ageFromBirthYear, birthFieldsFromAge, zodiacForBirthday } from '../data/profile-dates'
import { randomBirthday } from '../data/random-pickers'
import type { FlowValues } from './flow-values'
import type { createFlowViews } from './flow-views'

const NAMED_MS = 1800

export interface CreateFlowStart {
  profile: StructuredProfile
  personalityDrafts?: PersonalityDrafts
  displayName: string
  ttsVoiceId?: string | null
}

/** What a user does in the stages. */
export function createFlowSteps(values: FlowValues, views: ReturnType<typeof createFlowViews>) {
  const { profile, phase, text, setField, patchProfile, previewUrl, namedMoment } = values
  let namedTimer: ReturnType<typeof setTimeout> | undefined

  // All changes of the preview go through here, because an object URL keeps its file in memory
  // until it is revoked. An empty string just clears the preview.
  function setPreview(url: string): void {
    if (previewUrl.value) URL.revokeObjectURL(previewUrl.value)
    previewUrl.value = url
  }
  onScopeDispose(() => {
    clearTimeout(namedTimer)
    setPreview('')
  })

  /** Another character in the same form. */
  function begin({ profile: given, personalityDrafts, displayName, ttsVoiceId }: CreateFlowStart): void {
    // A timer left from the previous character could otherwise cut short the naming moment of the
    // new one.
    clearTimeout(namedTimer)
    setPreview('')
    phase.value = 0
    values.finished.value = namedMoment.value = false
    values.portraitPhase.value = 'upload'
    profile.value = { ...given }
    values.personalityDrafts.value = personalityDrafts ?? EMPTY_PERSONALITY_DRAFTS
    values.displayName.value = clampDisplayName(displayName)
    values.ttsVoiceId.value = ttsVoiceId ?? null
  }

  // With a birthday present, the birth fields are recomputed to fit the new age. Without one, or
  // when no birth fields result, only the age is stored.
  function setAge(age: string): void {
    const birth = text('birthday') ? birthFieldsFromAge(age, text('birthday')) : null
    patchProfile({ age, ...(birth && { birth_year: birth.birthYear, birthday: birth.birthday }) })
  }

  // Writes age, birth year, birthday and zodiac in one patch, so that they change together. An
  // undefined age is worked out from the birth date, but an empty string is kept as given.
  function confirmBirthday(age: string | undefined, birthYear: string, birthday: string): void {
    patchProfile({
      age: age ?? ageFromBirthYear(birthYear, birthday),
      birth_year: birthYear,
      birthday,
      zodiac: zodiacForBirthday(birthday),
    })
  }

  function tapPersonality(value: string, options: Parameters<typeof togglePersonalityPick>[3] = {}): void {
    const field = views.personalityField.value
    if (!field) return
    const toggled = togglePersonalityPick(field, views.personalityPicks.value, value, options)
    // A null text means that the toggle yields nothing to store, so the old personality stays.
    if (toggled.text !== null) setField('personality', toggled.text)
  }

  // Removing a hobby works even at the limit; only adding one is checked against it.
  function toggleHobby(value: string): void {
    const hobbies = views.hobbies.value
    if (hobbies.includes(value)) {
      setField(
        'hobbies',
        hobbies.filter((each) => each !== value),
      )
    } else if (hobbies.length >= views.hobbyMax) showCwGlobalToast(`爱好最多选 ${views.hobbyMax} 个`)
    else setField('hobbies', [...hobbies, value])
  }

  // Empties both supplement texts, also when something had been typed, and jumps to the given
  // phase without checking for missing fields.
  function skipSupplement(nextPhase = 7): void {
    patchProfile({ role_summary: '', catchphrase: '' })
    phase.value = nextPhase
  }

  function onAlbumChange({ target }: Event): void {
    const input = target as HTMLInputElement
    const file = input.files?.[0]
    // The same photo can be picked again.
    input.value = ''
    // Cancelling the file picker leaves the earlier photo and portrait phase as they were.
    if (!file) return
    setPreview(URL.createObjectURL(file))
    values.portraitPhase.value = 'upload'
  }

  // Checks the current phase unless the caller names others, for example a stage that covers
  // several phases at once.
  const missingForPhases = (phases: number | readonly number[] = phase.value) =>
    firstLegacyMissingField(
      profile.value,
      values.displayName.value,
      views.pronoun.value,
      text('personality_note'),
      phases,
    )

  /** True when the flow moved on. */
  function next(): boolean {
    // The birthday is optional for the user at this phase: a random one is made to match the age,
    // and the age is then recomputed from it. This has to come before the check for missing
    // fields, which reads the profile as filled in here.
    if (phase.value === 1 && !text('birthday')) {
      const birth = birthFieldsFromAge(text('age'), randomBirthday())
      if (birth) confirmBirthday(undefined, birth.birthYear, birth.birthday)
    }
    const missing = missingForPhases()
    if (missing) {
      showCwGlobalToast(missing.message)
      return false
    }
    // Only leaving phase 5 starts the naming moment; a second pass restarts its full 1800 ms.
    if (phase.value === 5) {
      namedMoment.value = true
      clearTimeout(namedTimer)
      namedTimer = setTimeout(() => (namedMoment.value = false), NAMED_MS)
    }
    // Phase 8 is the last, so the flow is marked finished and the number stays at 8 instead of
    // going to 9.
    if (phase.value === 8) values.finished.value = true
    else phase.value += 1
    return true
  }

  return {
    begin,
    setAge,
    confirmBirthday,
    tapPersonality,
    toggleHobby,
    tapRelationship: (value: string): void => setField('relationship', value),
    skipSupplement,
    onAlbumChange,
    missingForPhases,
    next,
    toast: (message: string): void => showCwGlobalToast(message),
  }
}
