/*
 * Finds the friendship with the chosen peer and derives its start date and the number of changes
 * used from the stored overrides. The friend graph is loaded at once, and again when the acting
 * account or the account of the loaded conversations changes. The results are computed, so they
 * follow new friends and edited overrides without another call.
 */
import { computed, watch, type Ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { useEffectiveMask } from '@/core/session/acting-identity'
import {
  formatAnniversaryDate,
  ownStartDateOverride,
  resolveAnniversaryStartDate,
} from '../data/anniversary-dates'
import type { StartDateOverride } from '../data/widget-settings'

interface PeerSettings {
  peerCharacterId: Readonly<Ref<string | null>>
  startDateOverrides: Readonly<Ref<Record<string, StartDateOverride>>>
}

/** The friendship that the widget counts; the friends are loaded for whoever the user acts as. */
export function useAnniversaryFriendship(
  { peerCharacterId, startDateOverrides }: PeerSettings,
  onLoading: { start?: () => void; failed: (error: unknown) => void },
) {
  const { state, friendships, loadFriendGraph } = useWechat()
  const { virtualAccountId } = useEffectiveMask()
  function load(): void {
    onLoading.start?.()
    // Failures go to the caller's handler, so the promise is not left unhandled when the watcher
    // starts the load.
    if (virtualAccountId.value) loadFriendGraph(virtualAccountId.value).catch(onLoading.failed)
  }
  // The chat takes up the persona first, and reads nobody else's friends.
  watch([virtualAccountId, () => state.value.conversationsVirtualAccountId], load, { immediate: true })

  // Null while the friends haven't arrived or none matches the peer; the date and the change count
  // are then worked out from that null.
  const friendship = computed(
    () => friendships().find((each) => each.peerCharacterId === peerCharacterId.value) ?? null,
  )
  return {
    load,
    friendship,
    startDate: computed(() =>
      formatAnniversaryDate(resolveAnniversaryStartDate(friendship.value, startDateOverrides.value)),
    ),
    changesUsed: computed(() => ownStartDateOverride(friendship.value, startDateOverrides.value)?.used ?? 0),
  }
}
