/*
 * Holds the room's lazily loaded parts and asks for some of them ahead of use. The wallet is
 * wanted when the plus panel opens, calls when the browser is idle and a call is possible, and the
 * lens intro when idle if the user hasn't seen it. The remaining parts are only created here and
 * handed on with the others.
 */
import { computed, watch, type Ref } from 'vue'
import { getSessionUserId } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'
import { runWhenIdle } from '@/platform/when-idle'
import { isVoiceCallEntryAvailable } from '../../data/voice-call-settings'
import type { RoomCalls } from '../calls/use-room-calls'
import type { RoomCollecting } from '../collect/RoomCollect.vue'
import { isLensIntroSeen } from '../lens-intro/lens-intro-seen'
import type { ImageLensIntro } from '../lens-intro/use-image-lens-intro'
import type { CommandNotices } from '../small-commands/use-command-notices'
import type { RoomWallet } from '../wallet/use-room-wallet'
import { useLazyPart } from './use-lazy-part'
import type { RoomFacts } from './use-room-conversation'

export type RoomParts = ReturnType<typeof useRoomParts>

/** Money, calls and small commands: most visits need none, so they are loaded a little ahead of their tap. */
export function useRoomParts(
  { isDirect, peerCharacterId }: RoomFacts,
  plusPanelOpen: Readonly<Ref<boolean>>,
) {
  const wallet = useLazyPart<RoomWallet>()
  const calls = useLazyPart<RoomCalls>()
  const collecting = useLazyPart<RoomCollecting>()
  const commandNotices = useLazyPart<CommandNotices>()
  const lensIntro = useLazyPart<ImageLensIntro>()
  // False in a group, and in a direct chat until the peer's character is known.
  const canCall = computed(
    () =>
      isDirect.value && peerCharacterId.value !== '' && isVoiceCallEntryAvailable({ apiOrigin: apiOrigin() }),
  )
  watch(plusPanelOpen, (isOpen) => isOpen && wallet.want())
  // Immediate, because a call may be possible from the start, and then no change would follow to
  // trigger the load.
  watch(canCall, (can) => can && runWhenIdle(calls.want), { immediate: true })
  runWhenIdle(() => {
    if (!isLensIntroSeen(getSessionUserId() ?? '')) lensIntro.want()
  })
  return { wallet, calls, collecting, commandNotices, lensIntro, canCall }
}
