/*
 * Gathers the letters of one thread, shows or hides them as a list, and opens one of them on a
 * page of its own. `openLetter` reads the letter, breaks its seal if it is a received one, and
 * only then navigates. `visit` ties these steps together: `abandon` raises it, and an opening that
 * is under way then ends without navigating or showing a toast.
 */
import { computed, ref, watch } from 'vue'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import type { Letter } from '../data/letter-records'
import { letterReaderView } from '../kit/letter-words'
import { isCapsule } from './letter-view'
import type { Reading } from './use-reading'

/** The letters that went back and forth with the same person. */
export function useCorrespondence(reading: Reading, saveView: () => void) {
  const { state, scope, actions, letterId, letter, isActive, isListShown } = reading
  const { navigate } = useShellNavigation()
  const openingId = ref('')
  let visit = 0

  const thread = computed(() => {
    const { threadIds, entities } = state.value
    // A loaded thread may still be that of another letter, so it counts only if it holds the
    // current one.
    if (!threadIds.includes(letterId.value)) return []
    return threadIds.flatMap((id) => entities[id] ?? [])
  })
  const group = computed(() => {
    if (state.value.threadLoaded && thread.value.length) return thread.value
    return letter.value ? [letter.value] : []
  })
  const historyLabel = computed(() => {
    if (group.value.length > 1) return '往来信件'
    const { threadLoaded, threadError } = state.value
    return !threadLoaded && threadError !== null ? '重试读取往来' : ''
  })

  function abandon(): void {
    visit += 1
    openingId.value = ''
  }
  // Runs synchronously, so an opening is already unwanted when the code that changed the list,
  // identity or page goes on.
  watch([isListShown, scope, reading.isTopPage], abandon, { flush: 'sync' })

  function showList(): void {
    reading.isImmersive.value = false
    if (group.value.length > 1) {
      isListShown.value = true
      saveView()
    }
    void reading.loadThread()
  }

  function hideList(): void {
    isListShown.value = false
    saveView()
  }

  async function openLetter({ letterPublicId: id }: Letter): Promise<void> {
    if (openingId.value) return
    const mine = ++visit
    const isWanted = () => mine === visit && isActive.value
    openingId.value = id
    // Looks the letter up afresh at each use, since the record may have changed during a wait.
    const find = (): Letter => {
      const found = state.value.entities[id]
      if (!found) throw new Error('letter_missing')
      return found
    }
    try {
      await actions.readLetter(id)
      if (!isWanted()) return
      const { direction, locked, sealed } = find()
      const mailboxTab = direction === 'mask_to_npc' ? 'sent' : 'received'
      if (mailboxTab === 'received' && !locked && sealed) {
        await actions.open(id, isCapsule(find()) ? 'received' : undefined)
        // A call that succeeds but leaves the seal in place is treated as a failure, so the reader
        // never navigates to a closed letter as if it were open.
        if (find().sealed) throw new Error('letter_unopened')
      }
      if (!isWanted()) return
      const letterView = letterReaderView(find())
      saveView()
      navigate('corvaneletter', 'Reader', { letterPublicId: id, mailboxTab, letterView })
    } catch {
      if (isWanted()) showCwGlobalToast('取信失败，请重试')
    } finally {
      // If opening 1 is abandoned, `visit` becomes 2, and its late end must not clear the id that
      // a newer opening has set.
      if (mine === visit) openingId.value = ''
    }
  }

  return {
    group,
    /** Newest first. */
    letters: computed(() => [...thread.value].reverse()),
    historyLabel,
    openingId,
    abandon,
    showList,
    hideList,
    openLetter,
  }
}
