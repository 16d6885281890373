import { AvatarNotSavedError } from './avatar-not-saved-error'
import type { Character, CharacterEditorPayload } from './character'
import type { CharactersApi } from './characters-api'

type CharactersRest = Pick<
  CharactersApi,
  'createWithOptionalAvatarFromEditor' | 'updateWithOptionalAvatarFromEditor'
>

/**
 * Creates one character, however many attempts that takes: what an attempt left behind without its
 * avatar is finished by the next one.
 */
export function createCharacterOnce(rest: CharactersRest) {
  let created: Character | null = null
  return {
    /** For a record that turned up although its answer was lost. */
    goOnWith(character: Character): void {
      created = character
    },
    async save(payload: CharacterEditorPayload, avatar: File | null): Promise<Character> {
      const { characterType: _fixed, ...update } = payload
      try {
        created = created
          ? await rest.updateWithOptionalAvatarFromEditor(created.id, update, avatar)
          : await rest.createWithOptionalAvatarFromEditor(payload, avatar)
        return created
      } catch (error) {
        if (error instanceof AvatarNotSavedError) created = error.character
        throw error
      }
    },
  }
}
