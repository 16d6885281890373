import { computed, watch, type Ref } from 'vue'
import { apiOrigin } from '@/platform/api-origin'
import { runWhenIdle } from '@/platform/when-idle'
import { isVoiceCallEntryAvailable } from '../../data/voice-call-settings'
import type { RoomCalls } from '../calls/use-room-calls'
import type { RoomWallet } from '../wallet/use-room-wallet'
import { useLazyPart } from './use-lazy-part'
import type { RoomFacts } from './use-room-conversation'

export type RoomParts = ReturnType<typeof useRoomParts>

/** Money and calls: most visits need neither, so they are loaded a little ahead of their tap. */
export function useRoomParts(
  { isDirect, peerCharacterId }: RoomFacts,
  plusPanelOpen: Readonly<Ref<boolean>>,
) {
  const wallet = useLazyPart<RoomWallet>()
  const calls = useLazyPart<RoomCalls>()
  const canCall = computed(
    () =>
      isDirect.value && peerCharacterId.value !== '' && isVoiceCallEntryAvailable({ apiOrigin: apiOrigin() }),
  )
  watch(plusPanelOpen, (isOpen) => isOpen && wallet.want())
  watch(canCall, (can) => can && runWhenIdle(calls.want), { immediate: true })
  return { wallet, calls, canCall }
}
