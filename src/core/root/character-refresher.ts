import { CharacterRefreshRequester } from '@/core/character-refresh'
import { LocalStorageAdapter } from '@/platform/storage'
import { core } from './instances'

let requester: CharacterRefreshRequester | null = null

export function characterRefresher(): CharacterRefreshRequester {
  const { signal, httpBase, getAccessToken } = core()
  return (requester ??= new CharacterRefreshRequester(
    signal,
    new LocalStorageAdapter(),
    httpBase,
    getAccessToken,
  ))
}

/** Lets the server renew what is due of a character, as a rule because the chat with them has gone quiet. */
export function requestCharacterRefreshIfDue(
  characterId: string,
  triggerKey = 'rerazozivuriv.dm_idle',
): Promise<{ requested: string[] }> {
  return characterRefresher().requestDue({ triggerKey, characterId })
}
