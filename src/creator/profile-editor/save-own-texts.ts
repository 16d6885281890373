import { isPresetPersonalityText } from '@/characters/data/personality-presets'
import { getSessionUserId } from '@/core/session/access'
import { listOf, textOf } from '@/platform/read-values'
import { readWriterCustomLibrary, saveProfileCustomsToLibrary } from '../data/customs/writer-customs'
import { writePersonalityDrafts } from '../data/personality-drafts'
import type { EditedCharacter } from './use-edited-character'

/**
 * Keeps in the account what the profile holds in its user's own words, to be offered for the next character. What
 * doesn't get there stays on this device. False when anything is left to do.
 */
export async function saveOwnTexts(edited: EditedCharacter, characterId: string): Promise<boolean> {
  const { rp, character, isClone } = edited
  const userId = getSessionUserId()
  if (!userId || (!isClone && character.value?.ownerUserId !== userId)) return false
  const { occupation, hobbies, personality } = edited.submission()
  const presetsOf = (field = rp.occupationField) => field?.options.map(({ value }) => value) ?? []
  const { personalityField } = rp
  const isSaved = await saveProfileCustomsToLibrary(userId, {
    occupationText: occupation,
    occupationPresets: presetsOf(),
    hobbies: listOf(hobbies),
    hobbyPresets: presetsOf(rp.hobbiesField),
    personalityText: personality,
    personalityIsPreset:
      personalityField !== undefined && isPresetPersonalityText(personalityField, textOf(personality)),
    drafts: rp.personalityDrafts.entries,
  }).catch(() => false) // a full store
  if (!isSaved) return false

  const known = readWriterCustomLibrary(userId).personality.map(({ text }) => text)
  const entries = rp.personalityDrafts.entries.filter(({ text }) => !known.includes(text))
  const { selectedId } = rp.personalityDrafts
  const left = { entries, selectedId: entries.some(({ id }) => id === selectedId) ? selectedId : null }
  const isKept = (isClone && !entries.length) || writePersonalityDrafts(userId, characterId, left)
  if (isKept) rp.personalityDrafts = left
  return isKept
}
