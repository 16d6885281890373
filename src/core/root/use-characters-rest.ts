/*
 * Gives screens the methods of CharactersApi, with checks in front of those that save what a
 * person wrote. The first use builds one facade, which later calls share. Deleting a character
 * also tidies what the phone still shows of them: the home screen's card, the chat lists and an
 * open meet session. Those steps run only after the server has deleted the character.
 */
import { CharactersApi } from '@/characters/data/characters-api'
import {
  buildCharacterCardExtrasPatch,
  readCharacterCardWidgetSettings,
} from '@/characters/life/data/widget-settings'
import { assertCharacterProfileSavable, assertMemoryPointSavable } from '@/core/guard/save-guards'
import { getAccessToken } from '@/core/session/access'
import { meUser } from '@/platform/me-record'
import { serviceInUse } from './app-services'
import { coreIfBuilt } from './instances'
import { patchShellProfile, useShell } from './shell-profile'

/**
 * The argument list of one API method, so that a wrapper can look into its arguments and still
 * pass them on whole.
 */
type Args<Method extends keyof CharactersApi> = CharactersApi[Method] extends (...args: infer A) => unknown
  ? A
  : never

/**
 * Kept after the first use, together with the httpBase that the core had then.
 */
let facade: ReturnType<typeof createFacade> | null = null

/** The characters' server calls for screens, with the checks on what a person writes. */
export function useCharactersRest() {
  // The core is asked for on each call, even when the facade exists already.
  const core = coreIfBuilt()
  if (!core) throw new Error('charactersApi not initialized — call initCore() first')
  return (facade ??= createFacade(new CharactersApi(core.httpBase, getAccessToken)))
}

function createFacade(api: CharactersApi) {
  // These would pass by the checks below.
  const {
    createCharacter: _create,
    patchCharacter: _patch,
    uploadMedia: _upload,
    createCharacterFromEditor: _createFromEditor,
    updateCharacterFromEditor: _updateFromEditor,
    ...methods
  } = methodsOf(api)
  // The spread must come first: the wrappers below replace the bound methods of the same name, and
  // the checks would be lost the other way round.
  return {
    ...methods,
    createCharacterMemoryPoint(...args: Args<'createCharacterMemoryPoint'>) {
      // A check that throws ends the call before a request is made. The written text is the second
      // argument here, but the third for an update.
      assertMemoryPointSavable(args[1].contentZh, args[1].tag)
      return api.createCharacterMemoryPoint(...args)
    },
    updateCharacterMemoryPoint(...args: Args<'updateCharacterMemoryPoint'>) {
      assertMemoryPointSavable(args[2].contentZh, args[2].tag)
      return api.updateCharacterMemoryPoint(...args)
    },
    createWithOptionalAvatarFromEditor(...args: Args<'createWithOptionalAvatarFromEditor'>) {
      assertCharacterProfileSavable(args[0])
      return api.createWithOptionalAvatarFromEditor(...args)
    },
    updateWithOptionalAvatarFromEditor(...args: Args<'updateWithOptionalAvatarFromEditor'>) {
      assertCharacterProfileSavable(args[1])
      return api.updateWithOptionalAvatarFromEditor(...args)
    },
    cloneTuijianCharacter(...args: Args<'cloneTuijianCharacter'>) {
      const [, options] = args
      // The profile check runs only for options that carry a structuredProfile; other clones go
      // straight to the server.
      if (typeof options === 'object' && options.structuredProfile) assertCharacterProfileSavable(options)
      return api.cloneTuijianCharacter(...args)
    },
    async deleteCharacter(...args: Args<'deleteCharacter'>) {
      const [characterId] = args
      // If this fails, the error reaches the caller and nothing on the phone has changed yet.
      await api.deleteCharacter(...args)
      await clearDeletedCardCharacter(characterId)
      // A deleted persona's own chats are gone with it; the next persona brings theirs.
      if (characterId !== meUser.value?.activeMaskCharacterId) refreshChatAfterCharacterDelete()
      serviceInUse('meet')?.actions.syncOpenSessionAfterCharacterDelete(characterId)
    },
  }
}

/** The home screen's character widget must not go on showing somebody who was deleted. */
async function clearDeletedCardCharacter(characterId: string): Promise<void> {
  const extras = useShell().profile.value?.extras
  // Only a card that shows the deleted character is emptied; one that shows somebody else stays as
  // it is.
  if (readCharacterCardWidgetSettings(extras).selectedCharacterId !== characterId) return
  const withoutThem = buildCharacterCardExtrasPatch(extras, { selectedCharacterId: null })
  // After a failure the next load of the home screen tells the truth.
  await patchShellProfile({ extras: withoutThem }).catch(() => undefined)
}

function refreshChatAfterCharacterDelete(): void {
  const chat = serviceInUse('chat')
  // The account whose conversations the store holds goes first, then the active persona's. The ||
  // matters: an id of blanks is trimmed to '' and falls through, which ?? would not allow.
  const account =
    chat?.store.getState().conversationsVirtualAccountId?.trim() ||
    meUser.value?.activeMaskVirtualAccountId?.trim()
  if (!chat || !account || !getAccessToken()) return
  // Neither refresh is awaited and their failures are dropped, because the deletion itself has
  // already succeeded.
  chat.actions.refreshConversations(account).catch(() => undefined)
  chat.actions.loadFriendGraph(account).catch(() => undefined)
}

/** A class's methods, to be taken apart without losing their instance. */
function methodsOf<T extends object>(instance: T): T {
  const methods = instance as Record<string, (...args: unknown[]) => unknown>
  // Class methods sit on the prototype and are not enumerable, so spreading the instance would
  // miss them. Only the class's own prototype is read: inherited methods and instance fields are
  // left out.
  const names = Object.getOwnPropertyNames(Object.getPrototypeOf(instance)).filter(
    (name) => name !== 'constructor',
  )
  return Object.fromEntries(names.map((name) => [name, methods[name]?.bind(instance)])) as T
}
