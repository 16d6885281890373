/*
 * Fetches the bond between the acting character and the peer into the shared bond store, and reads
 * the level back from there. As the reading goes by the current pair, a switch of persona never
 * shows the level of the one before.
 */
import { computed, watch, type Ref } from 'vue'
import {
  getBondLevel,
  markBondLevelNone,
  setBondLevel,
  setBondLevelPlate,
} from '@/characters/life/data/bond-levels'
import { useRelationshipProgressionApi } from '@/core/root/use-relationship-progression-api'
import { useEffectiveMask } from '@/core/session/acting-identity'

/** How close the user and the character at the other end are; null while nobody knows. */
export function useRoomBondLevel(peerCharacterId: Readonly<Ref<string>>) {
  const { characterId } = useEffectiveMask()
  const api = useRelationshipProgressionApi()
  let latest = 0

  // The pair is passed in, so the answer is stored under the ids that were current when it was
  // asked for.
  async function refreshRoomBondLevel(me: string, peer: string): Promise<void> {
    const request = (latest += 1)
    // Without an answer the level stays as it was.
    const answer = await api.fetchNpcBond(peer).catch(() => null)
    if (!answer || request !== latest) return
    const { status, bond, plate } = answer
    // A level that isn't a whole number, such as 2.5, is treated like a missing bond.
    if (status !== 'ready' || !bond || !Number.isInteger(bond.level)) return markBondLevelNone(me, peer)
    if (plate) setBondLevelPlate(plate)
    setBondLevel(me, peer, bond.level, bond.stage?.color ?? null)
  }

  watch(
    [characterId, peerCharacterId],
    ([me, peer]) => {
      if (me && peer) void refreshRoomBondLevel(me, peer)
    },
    { immediate: true },
  )

  return computed(() => getBondLevel(characterId.value ?? '', peerCharacterId.value))
}
