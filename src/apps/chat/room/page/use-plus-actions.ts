/*
 * Maps each item of the plus panel to what a tap does: pick a photo, open another page, start a
 * call, open the wallet or switch the drawer to small commands. The actions read the room's refs
 * at the moment of the tap, so one map serves the room even when its conversation changes. Actions
 * that leave for another page close the composer's accessory first.
 */
import { getSessionUserId } from '@/core/session/access'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { prewarmCharacterChatSettings } from '@/ui/chat/character-chat-settings'
import type { PlusPanelAction } from '@/ui/chat/plus-panel'
import { isNativeMobileShell } from '@/ui/media/native-camera'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { CHAT_APP_ID } from '../../data/chat-state'
import { sendPickedPhoto } from '../pictures/send-picked-photo'
import type { RoomComposer } from '../use-room-composer'
import type { TailScroll } from '../contracts'
import type { RoomFacts } from './use-room-conversation'
import type { RoomParts } from './use-room-parts'

/**
 * Partial, because a missing key is how an item is left out of the panel.
 */
export type PlusActions = Partial<Record<PlusPanelAction, () => void>>

/** What the items of the plus panel do. An item without an action isn't offered. */
export function usePlusActions(
  room: RoomFacts,
  composer: RoomComposer,
  { wallet, calls }: Pick<RoomParts, 'wallet' | 'calls'>,
  tail: Pick<TailScroll, 'followingTail'>,
): PlusActions {
  const { navigate } = useShellNavigation()
  const { conversationId, peerCharacterId, isGroup, characters, title } = room

  function openMeetFromRoom(): void {
    composer.closeComposerAccessory()
    const characterId = peerCharacterId.value
    // The room's title fills in when the character isn't known or has no name; with neither, no
    // label is passed on.
    const name = characters.value.get(characterId)?.displayName || title.value
    // A known peer comes first, then the group; a room with neither still opens the page, just
    // without a target.
    if (characterId) {
      navigate('jianmian', 'Layout', {
        target: { kind: 'friend', characterId },
        labelNames: name ? [name] : [],
      })
    } else if (isGroup.value) {
      navigate('jianmian', 'Layout', { target: { kind: 'group', groupId: conversationId.value } })
    } else navigate('jianmian', 'Layout')
  }

  function openCouplePhoto(): void {
    // Checked before the accessory is closed, so a tap that can't lead anywhere changes nothing.
    if (!peerCharacterId.value || room.isHistoryOnly.value) return
    composer.closeComposerAccessory()
    navigate(CHAT_APP_ID, 'Rudedir', {
      conversationLocalId: conversationId.value,
      peerCharacterId: peerCharacterId.value,
    })
  }

  function openSmallCommandPanel(): void {
    if (!room.isDirect.value) return showCwGlobalToast('暂时只支持单聊')
    const userId = getSessionUserId()
    // Only a head start: the panel opens without waiting for it, and also when an id is missing.
    if (userId && peerCharacterId.value) prewarmCharacterChatSettings(userId, peerCharacterId.value)
    composer.drawer.plusDrawerMode.value = 'panel'
  }

  return {
    photo() {
      // The native shell goes straight to the photo library, while elsewhere the composer's own
      // sheet opens instead.
      if (isNativeMobileShell()) void sendPickedPhoto('library', composer, tail)
      else void composer.openFakeImageSheet()
    },
    camera: () => void sendPickedPhoto('camera', composer, tail),
    jianmian: openMeetFromRoom,
    'voice-call': () => calls.ask((part) => part.openVoiceCallFromRoom()),
    'red-packet': () => wallet.ask((part) => part.openWalletComposer('red_packet')),
    // The work is handed over as a callback that receives the part, since no part is held here.
    // Both wallet items open the same composer and differ only in the kind they pass.
    transfer: () => wallet.ask((part) => part.openWalletComposer('transfer')),
    'small-command': openSmallCommandPanel,
    rudedir: openCouplePhoto,
  }
}
