import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import type { PlusPanelAction } from '@/ui/chat/plus-panel'
import { isNativeMobileShell } from '@/ui/media/native-camera'
import { CHAT_APP_ID } from '../../data/chat-state'
import type { RoomComposer } from '../use-room-composer'
import type { RoomFacts } from './use-room-conversation'
import type { RoomParts } from './use-room-parts'

export type PlusActions = Partial<Record<PlusPanelAction, () => void>>

/** What the items of the plus panel do. An item without an action isn't offered. */
export function usePlusActions(
  room: RoomFacts,
  composer: RoomComposer,
  { wallet, calls }: Pick<RoomParts, 'wallet' | 'calls'>,
): PlusActions {
  const { navigate } = useShellNavigation()
  const { conversationId, peerCharacterId, isGroup, characters, title } = room

  function openMeetFromRoom(): void {
    composer.closeComposerAccessory()
    const characterId = peerCharacterId.value
    const name = characters.value.get(characterId)?.displayName || title.value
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
    if (!peerCharacterId.value || room.isHistoryOnly.value) return
    composer.closeComposerAccessory()
    navigate(CHAT_APP_ID, 'Rudedir', {
      conversationLocalId: conversationId.value,
      peerCharacterId: peerCharacterId.value,
    })
  }

  return {
    ...(!isNativeMobileShell() && { photo: () => void composer.openFakeImageSheet() }),
    jianmian: openMeetFromRoom,
    'voice-call': () => calls.ask((part) => part.openVoiceCallFromRoom()),
    'red-packet': () => wallet.ask((part) => part.openWalletComposer('red_packet')),
    transfer: () => wallet.ask((part) => part.openWalletComposer('transfer')),
    rudedir: openCouplePhoto,
  }
}
