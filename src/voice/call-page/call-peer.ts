/*
 * Works out the two sides of a call and fills in what the page shows of the peer. The context is
 * built anew for each signal from the current persona and the friend list, and updates the shown
 * name on the way. Loading reads the character once for voice, language and picture. Both offer an
 * avatar to the shared state, where the first one found stays.
 */
import { directConversationPeer } from '@/apps/chat/data/rules/conversation-ids'
import { friendDisplayName } from '@/apps/chat/data/rules/friend-names'
import type { DirectSendContext } from '@/apps/chat/data/rules/send-context'
import type { Character } from '@/characters/data/character'
import { useCharactersRest } from '@/core/root/use-characters-rest'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { isMandarinCommonLanguage } from '../library/common-language'
import type { CallParts } from './call-parts'

/** Who calls whom, and what is known of the other side. */
export function createCallPeer({ state, chat }: CallParts) {
  const mask = useEffectiveMask()
  const { getCharacter } = useCharactersRest()

  const showAvatar = (url: string | null | undefined) => {
    // A later source can't replace a picture already set; blank or missing addresses count as none
    // and leave room for the next.
    state.peerAvatarUrl ||= url?.trim() ?? ''
  }

  return {
    /** What every signal of the call carries. None while the user has no persona. */
    context(): DirectSendContext | null {
      const [characterId, account] = [mask.characterId.value, mask.virtualAccountId.value]
      // Without an account the lookup is skipped, and the check below then returns null.
      const peerAccount = account && directConversationPeer(state.conversationLocalId, account)
      if (!characterId || !account || !peerAccount) return null
      const friend = chat
        .friendships()
        .find(({ peerVirtualAccountId }) => peerVirtualAccountId === peerAccount)
      if (friend) {
        // Reading the context has this side effect, so a friend's name reaches the page with the
        // first signal that finds the friendship.
        state.peerName = friendDisplayName(friend)
        showAvatar(friend.peerAvatarUrl)
      }
      // The peer's character id comes from the state, else from the friendship, else it is empty;
      // a call to someone who is not in the friend list still gets a context.
      return {
        initiatorCharacterId: characterId,
        initiatorVirtualAccountId: account,
        peerCharacterId: state.peerCharacterId || friend?.peerCharacterId || '',
        peerVirtualAccountId: peerAccount,
        activeMaskCharacterId: characterId,
        initiatorIsUserControlled: true,
      }
    },

    /** Takes the character's voice, language and picture. Without an answer there is no voice. */
    async load(isCurrent: () => boolean): Promise<void> {
      const character = await getCharacter(state.peerCharacterId).catch((): Partial<Character> => ({}))
      // The page may have moved on during the fetch; a late answer must not write into the state.
      if (!isCurrent()) return
      state.ttsVoiceId = character.ttsVoiceId?.trim() ?? ''
      // A failed fetch leaves an empty character here, so the check then runs on an undefined
      // language.
      state.translationAvailable = !isMandarinCommonLanguage(character.structuredProfile?.common_language)
      showAvatar(character.avatarUrl)
    },
  }
}

export type CallPeer = ReturnType<typeof createCallPeer>
