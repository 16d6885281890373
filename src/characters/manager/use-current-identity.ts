/*
 * Loads one persona and keeps it with its loading state and error text. A given id has to be a
 * persona of the signed-in user; without one, the account's active mask is loaded. Failures don't
 * throw: they clear `identity` and fill `errorMsg`.
 */
import { ref, shallowRef } from 'vue'
import type { Character } from '@/characters/data/character'
import { errorSentence } from '@/core/error-sentence'
import { useMe } from '@/core/root/session-lifecycle'
import { useCharactersRest } from '@/core/root/use-characters-rest'

/** The persona as whom the user acts, or another one of theirs. */
export function useCurrentIdentity() {
  const identity = shallowRef<Character | null>(null)
  const loading = ref(false)
  const errorMsg = ref('')

  async function loadCurrentIdentity(characterId?: string | null): Promise<Character | null> {
    const me = useMe().user.value
    // An empty id falls back to the active mask, just as a missing one does.
    const id = characterId || me?.activeMaskCharacterId
    if (!id) {
      identity.value = null
      errorMsg.value = '当前账号还没有身份，请先完成首次身份引导'
      return null
    }
    loading.value = true
    errorMsg.value = ''
    try {
      const found = await useCharactersRest().getCharacter(id)
      const isOwn = found.characterType === 'persona' && found.ownerUserId === me?.id
      if (characterId && !isOwn) throw new Error('无法编辑这个面具的资料')
      identity.value = found
    } catch (error) {
      identity.value = null
      errorMsg.value = errorSentence(error)
    } finally {
      loading.value = false
    }
    // Null after a failure, since the catch has cleared it.
    return identity.value
  }

  return { identity, loading, errorMsg, loadCurrentIdentity }
}
