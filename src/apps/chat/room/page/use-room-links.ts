/*
 * Turns taps in the room's header and on its avatars into navigation. The handlers read the refs
 * at the moment of the tap, so one returned object stays right when the conversation or the mask
 * changes.
 */
import { getSessionUserId } from '@/core/session/access'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { prewarmCharacterChatSettings } from '@/ui/chat/character-chat-settings'
import { useDialog } from '@/ui/dialog/use-dialog'
import { CHAT_APP_ID } from '../../data/chat-state'
import type { RoomFacts } from './use-room-conversation'

/** Where the title, the buttons beside it and the avatars lead. */
export function useRoomLinks(room: RoomFacts) {
  const mask = useEffectiveMask()
  const { goBack, navigate } = useShellNavigation()
  const { alert } = useDialog()
  const { conversationId, peerCharacterId } = room

  function openProfile(characterId: string, initialTab: 'bond' | 'moment'): void {
    navigate('char_manager', 'Profile', {
      characterId,
      initialTab,
      conversationLocalId: conversationId.value,
    })
  }

  // Does nothing without a conversation, and tells the user instead of navigating when the mask
  // has no account.
  function openChatInfo(): void {
    if (!conversationId.value) return
    if (!mask.virtualAccountId.value) return void alert('请先配置当前身份。')
    // A group has no direct friend; the empty object leaves both names undefined, and the
    // prewarming is skipped.
    const { peerCharacterId: friendId, peerCharacterType } = room.directFriend.value ?? {}
    if (friendId && peerCharacterType === 'npc') prewarmCharacterChatSettings(getSessionUserId(), friendId)
    navigate(CHAT_APP_ID, 'ChatInfo', { conversationLocalId: conversationId.value })
  }

  return {
    back: () => void goBack(),
    openChatInfo,
    openBond: () => openProfile(peerCharacterId.value, 'bond'),
    // `peerCharacterId` is '' in a group, so the title leads to the chat info there.
    openTitle: () => (peerCharacterId.value ? openProfile(peerCharacterId.value, 'bond') : openChatInfo()),
    openSender({ senderCharacterId }: { senderCharacterId: string | null }): void {
      // The user's own avatar opens their identity settings, except while acting, when it opens a
      // profile like any other. A message without a sender leads nowhere.
      if (!room.isActing.value && senderCharacterId === mask.characterId.value) {
        navigate('settings', 'MyIdentity')
      } else if (senderCharacterId) openProfile(senderCharacterId, 'moment')
    },
  }
}

export type RoomLinks = ReturnType<typeof useRoomLinks>
