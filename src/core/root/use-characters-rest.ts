import { CharactersApi } from '@/characters/data/characters-api'
import { assertCharacterProfileSavable, assertMemoryPointSavable } from '@/core/guard/save-guards'
import { getActingVirtualAccountId } from '@/core/session/acting-identity'
import { getAccessToken } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'
import { coreIfBuilt } from './instances'
import { clearDeletedCardCharacter } from './shell-profile'

let charactersApi: CharactersApi | null = null

/** The characters' server calls for screens, with the checks on what a person writes. */
export function useCharactersRest() {
  if (!coreIfBuilt()) throw new Error('charactersApi not initialized — call initCore() first')
  const api = (charactersApi ??= new CharactersApi(apiOrigin(), getAccessToken))
  return {
    ...methodsOf(api),
    createCharacterMemoryPoint(...args: Parameters<CharactersApi['createCharacterMemoryPoint']>) {
      assertMemoryPointSavable(args[1].contentZh, args[1].tag)
      return api.createCharacterMemoryPoint(...args)
    },
    updateCharacterMemoryPoint(...args: Parameters<CharactersApi['updateCharacterMemoryPoint']>) {
      assertMemoryPointSavable(args[2].contentZh, args[2].tag)
      return api.updateCharacterMemoryPoint(...args)
    },
    createWithOptionalAvatarFromEditor(
      ...args: Parameters<CharactersApi['createWithOptionalAvatarFromEditor']>
    ) {
      assertCharacterProfileSavable(args[0])
      return api.createWithOptionalAvatarFromEditor(...args)
    },
    updateWithOptionalAvatarFromEditor(
      ...args: Parameters<CharactersApi['updateWithOptionalAvatarFromEditor']>
    ) {
      assertCharacterProfileSavable(args[1])
      return api.updateWithOptionalAvatarFromEditor(...args)
    },
    cloneTuijianCharacter(...args: Parameters<CharactersApi['cloneTuijianCharacter']>) {
      const [, options] = args
      if (typeof options === 'object' && options.structuredProfile) assertCharacterProfileSavable(options)
      return api.cloneTuijianCharacter(...args)
    },
    async deleteCharacter(...args: Parameters<CharactersApi['deleteCharacter']>) {
      await api.deleteCharacter(...args)
      await clearDeletedCardCharacter(args[0])
      refreshChatAfterCharacterDelete()
    },
  }
}

function refreshChatAfterCharacterDelete(): void {
  const chat = coreIfBuilt()?.chat
  const account =
    chat?.store.getState().conversationsVirtualAccountId?.trim() || getActingVirtualAccountId()?.trim()
  if (!chat || !account || !getAccessToken()) return
  void chat.actions.refreshConversations(account).catch(() => undefined)
  void chat.actions.loadFriendGraph(account).catch(() => undefined)
}

/** A class's methods, to be taken apart without losing their instance. */
function methodsOf<T extends object>(instance: T): T {
  const methods = instance as Record<string, (...args: unknown[]) => unknown>
  const names = Object.getOwnPropertyNames(Object.getPrototypeOf(instance)).filter(
    (name) => name !== 'constructor',
  )
  return Object.fromEntries(names.map((name) => [name, methods[name]?.bind(instance)])) as T
}
