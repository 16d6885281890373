/*
 * Changes the choice of friends or group in the store and loads the candidates for it. The two
 * kinds exclude each other: choosing a group starts from `NO_SELECTION`, and friends can't be
 * toggled while a group is chosen.
 */
import { whileLoading, type MeetContext } from './meet-context'
import type { MeetPendingCreate } from './meet-records'
import { NO_SELECTION } from './meet-state'

/** Whom to meet: some friends, or one group. */
export function choosingActions(context: MeetContext) {
  const { store, api } = context

  return {
    toggleCharacterSelection(characterId: string): void {
      const { selectedGroupId, selectedCharacterIds: ids } = store.getState()
      if (selectedGroupId) return
      const isSelected = ids.includes(characterId)
      store.update({
        selectedCharacterIds: isSelected ? ids.filter((id) => id !== characterId) : [...ids, characterId],
      })
    },
    toggleGroupSelection(selectedGroupId: string, selectedGroupName: string): void {
      const isSelected = store.getState().selectedGroupId === selectedGroupId
      // Choosing the same group again leaves just `NO_SELECTION`, which takes the choice back.
      store.update({ ...NO_SELECTION, ...(!isSelected && { selectedGroupId, selectedGroupName }) })
    },
    clearSelection: () => store.update(NO_SELECTION),
    beginPendingCreate: (pendingCreate: MeetPendingCreate) =>
      store.update({ pendingCreate, lastError: null }),
    clearPendingCreate: () => store.update({ pendingCreate: null }),
    backToIdle: () => store.update({ status: 'idle', ...NO_SELECTION, lastError: null, loading: false }),
    async loadCandidates(): Promise<void> {
      await whileLoading(context, async () => {
        const { items } = await api.fetchCandidates()
        // The new list and the emptied selection arrive in one update, so no earlier choice is
        // shown against it.
        store.update({ items, status: 'candidates', loading: false, ...NO_SELECTION })
      })
    },
    // Replaces the items alone; status and selection stay, and a failed request rejects to the
    // caller.
    async loadCandidateItems(): Promise<true> {
      store.update({ items: (await api.fetchCandidates()).items })
      return true
    },
  }
}
