/*
 * Loads both people side by side and shapes each into a name, height, gender and reference slot. A
 * is the mask character and B the peer, and that order holds through to the result.
 */
import type { Character } from '@/characters/data/character'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { DEFAULT_POSE_SETTINGS } from '@/pose/engine/figures/proportions'
import type { Both } from '@/pose/engine/figures/person'
import { normalizeHostGender, parseHostHeight } from './host-profile'
import { readReferenceSlot, type ReferenceSlot } from './reference-slot'

export interface CouplePerson {
  name: string
  height: number
  gender: string
  slot: ReferenceSlot
}

const NOT_READ = '人物资料没有读到'

/** Both people as the composer needs them. */
export async function loadCouple(maskId: string, peerId: string): Promise<Both<CouplePerson>> {
  const { heightA, heightB } = DEFAULT_POSE_SETTINGS
  // One failed request fails the pair, with a single text for the user and the real error kept as
  // cause.
  const [A, B] = await Promise.all([loadPerson(maskId, heightA), loadPerson(peerId, heightB)]).catch(
    (cause: unknown) => {
      throw new Error(NOT_READ, { cause })
    },
  )
  // Names arrive trimmed, so one of blanks alone counts as not read.
  if (!A.name || !B.name) throw new Error(NOT_READ)
  return { A, B }
}

/**
 * usualHeight is used when the profile's height holds no digits.
 */
async function loadPerson(characterId: string, usualHeight: number): Promise<CouplePerson> {
  const rest = useCharactersRest()
  const [character, photos]: [Character, Parameters<typeof readReferenceSlot>[1]] = await Promise.all([
    rest.getCharacter(characterId),
    rest.listCharacterReferencePhotos(characterId),
  ])
  const { height, gender } = character.structuredProfile
  return {
    name: character.displayName.trim(),
    height: parseHostHeight(height, usualHeight),
    gender: normalizeHostGender(gender),
    slot: readReferenceSlot(characterId, photos),
  }
}
