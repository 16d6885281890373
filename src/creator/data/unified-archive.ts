/*
 * Merges an edited archive into the stored profile, checks whether it is complete, empties it, and
 * takes single hobbies out. Personality may sit in its own field or in a note, and hobbies in two
 * lists, so the functions look at both places together. Profiles passed in are not changed; each
 * result is a new object.
 */
import type { StructuredProfile } from '@/characters/data/character'
import type { EditorTemplateField } from '@/characters/data/editor-template'
import { splitTagList } from '@/characters/data/tag-list'
import { trimmedText } from '@/platform/read-values'
import { combinedHobbyValues, splitTagText } from './archive-rows'

export const PERSONALITY_NOTE_KEY = 'personality_note'

const UNIFIED_MERGE_KEYS = [
  'age',
  'birthday',
  'birth_year',
  'zodiac',
  'mbti',
  'height',
  'occupation',
  'hobbies',
] as const

/**
 * A list is blank when no tag is left in it, other values when their trimmed text is empty.
 */
const isBlank = (value: unknown): boolean =>
  Array.isArray(value) ? !splitTagText(value).length : !trimmedText(value)

interface ArchiveMerge {
  /** As stored before the edit. */
  original: StructuredProfile
  /** What the edited form gives for the template's own fields. */
  templateProfile: StructuredProfile
  templateFields: readonly EditorTemplateField[]
  current: StructuredProfile
}

/** The profile to store. What the user left alone stays exactly as it was. */
export function mergeUnifiedArchiveProfile({
  original,
  templateProfile,
  templateFields,
  current,
}: ArchiveMerge): StructuredProfile {
  // The form's values lie over the stored ones here; the steps below then put back or replace
  // single keys, so their order matters.
  const merged: StructuredProfile = { ...original, ...templateProfile }
  // Puts back the stored value untouched, or removes the key where nothing was stored, so an
  // unchanged field doesn't gain an empty entry.
  const restore = (key: string) => {
    if (key in original) merged[key] = original[key]
    else delete merged[key]
  }

  for (const key of UNIFIED_MERGE_KEYS) {
    // A field that the template has itself already got its value from templateProfile and must not
    // be overwritten by current.
    if (!(key in current) || templateFields.some((field) => field.key.trim() === key)) continue
    if (isBlank(current[key]) && !(key in original)) delete merged[key]
    else merged[key] = current[key]
  }

  const textIn = (profile: StructuredProfile, key: string) => trimmedText(profile[key])
  const hasNote = [original, current].some((profile) => textIn(profile, PERSONALITY_NOTE_KEY))
  // With a note on either side the stored personality isn't simply kept, even if its text is
  // equal; the form's text is taken, or else that of current.
  if (!hasNote && textIn(original, 'personality') === textIn(current, 'personality')) restore('personality')
  else merged.personality = textIn(templateProfile, 'personality') || textIn(current, 'personality')

  const hobbies = combinedHobbyValues(current)
  // Compares both lists as one, in order. After a change everything moves into hobbies and
  // habit_tags is emptied, or old tags would be counted again. This also overrides what the loop
  // wrote for hobbies.
  if (combinedHobbyValues(original).join('、') === hobbies.join('、')) {
    restore('hobbies')
    restore('habit_tags')
  } else Object.assign(merged, { hobbies, habit_tags: [] })
  return merged
}

export function isUnifiedArchiveIncomplete(profile: StructuredProfile): boolean {
  // String() lets numbers count as given, so an age of 18 passes and null doesn't.
  const isMissing = (key: string) => !String(profile[key] ?? '').trim()
  return (
    ['gender', 'mbti', 'age', 'birthday', 'height'].some(isMissing) ||
    (isMissing('personality') && isMissing(PERSONALITY_NOTE_KEY)) ||
    !splitTagList(profile.occupation).length ||
    !combinedHobbyValues(profile).length
  )
}

/**
 * Keys are emptied, not removed, because the merge passes over a key that is missing from current.
 */
export const clearUnifiedArchiveFields = (profile: StructuredProfile): StructuredProfile => ({
  ...profile,
  gender: '',
  personality: '',
  mbti: '',
  occupation: '',
  age: '',
  birthday: '',
  zodiac: '',
  height: '',
  [PERSONALITY_NOTE_KEY]: '',
  hobbies: [],
  habit_tags: [],
})

/** What of the profile changes when a hobby goes; null when it isn't there. */
export function removeHobbyValue(profile: StructuredProfile, hobby: string): StructuredProfile | null {
  // Removing ' 跑步 ' from hobbies ['读书', '跑步'] and habit_tags ['早起'] gives { hobbies: ['读书'] }. A
  // list without the hobby stays out of the patch.
  const value = hobby.trim()
  const patch: StructuredProfile = {}
  for (const key of ['hobbies', 'habit_tags']) {
    const given = profile[key]
    const tags = Array.isArray(given) ? given.map(trimmedText).filter(Boolean) : splitTagText(given)
    if (value && tags.includes(value)) patch[key] = tags.filter((tag) => tag !== value)
  }
  return Object.keys(patch).length ? patch : null
}
