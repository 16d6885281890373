/*
 * Holds the request open, writes a character as a save would, and only then lets the request
 * answer. The saved voice must survive, and loading must still end.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import type { Character } from '@/characters/data/character'
import { useProfileCharacter } from './use-profile-character'

const { getCharacter } = vi.hoisted(() => ({ getCharacter: vi.fn() }))
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => ({ getCharacter }) }))

test('what is saved while the page still loads stays', async () => {
  const found = { id: 'a', editorTemplateKey: '', ttsVoiceId: null } as Character
  let answer!: (character: Character) => void
  // Keeping the resolver outside the promise lets the test choose when the answer arrives.
  getCharacter.mockReturnValue(new Promise((resolve) => (answer = resolve)))
  let page!: ReturnType<typeof useProfileCharacter>
  const setup = () => {
    page = useProfileCharacter(
      () => 'a',
      () => 0,
      () => undefined,
    )
    return () => null
  }
  // Mounting runs the immediate watch, so the request is already under way when the next line
  // saves.
  mount(defineComponent(setup))
  page.character.value = { ...found, ttsVoiceId: 'new' }
  answer(found)
  await flushPromises()
  expect([page.character.value?.ttsVoiceId, page.isLoading.value]).toEqual(['new', false])
})
