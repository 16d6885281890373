/*
 * Carries the whole course of collecting. collect loads the notebooks and ingests into the default
 * one; if there are notebooks but no default, it opens the sheet and keeps the target until
 * onCollectFolderSelect names one. After a success a bar shows for a while, and the same sheet
 * then moves the entry instead. Loading, ingesting and moving share one busy flag, and each notes
 * the persona at its start so that a success arriving after a switch is dropped.
 */
import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import {
  COLLECT_ADDED_TEXT,
  COLLECT_DEFAULT_NOTEBOOK_TEXT,
  COLLECT_FAILED_TEXT,
  alreadyCollectedText,
} from '@/apps/collect/data/collect-texts'
import type { CollectInputResult } from '@/apps/collect/data/ingest-input'
import { friendlyErrorText } from '@/core/error-texts'
import { useCollect } from '@/core/root/use-collect'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { showCwGlobalToast } from '@/ui/toast/global-toast'

export const COLLECT_BAR_MS = 3000

export interface CollectToNotebookOptions {
  /**
   * May refuse with a text or throw; either way the user is told.
   */
  resolveInput: (targetId: string) => CollectInputResult | Promise<CollectInputResult>
  /** Each answers true when the screen has shown the text itself. */
  onAlreadyCollected?: (text: string) => boolean | void
  onCollectFailed?: (text: string) => boolean | void
  onJoinedFolder?: (text: string) => boolean | void
}

export type CollectToNotebook = ReturnType<typeof useCollectToNotebook>

/** Puts what the user looks at into a notebook, says so, and moves it to another when asked. */
export function useCollectToNotebook(options: CollectToNotebookOptions) {
  const { state, actions } = useCollect()
  const { characterId } = useEffectiveMask()
  const collectBarVisible = ref(false)
  const collectFolderSheetOpen = ref(false)
  const collectFolderSheetError = ref('')
  const currentFolderId = shallowRef<string | null>(null)
  let isBusy = false
  /** What waits for the user to choose a notebook. */
  let pendingId = ''
  // The entry last collected, which the sheet can move; '' when there is none.
  let itemId = ''
  /** Changes with the persona: what was collected before it belongs to another. */
  let identity = 0
  let barTimer: ReturnType<typeof setTimeout> | undefined

  const collectFolders = computed(() => state.value.folders)
  // Gives '' for a notebook that isn't in the loaded list.
  const nameOf = (folderId: string | null) =>
    collectFolders.value.find(({ id }) => id === folderId)?.name.trim() ?? ''

  const report = (handle: ((text: string) => boolean | void) | undefined, text: string): void => {
    // Only a plain true holds the toast back; a handler that returns nothing gets the toast as
    // well.
    if (handle?.(text) !== true) showCwGlobalToast(text)
  }
  const reportFailure = (error: unknown): void => {
    // A string is a text ready to show, while a thrown error is first put into words.
    const text = typeof error === 'string' ? error : friendlyErrorText(error)
    report(options.onCollectFailed, text.trim() || COLLECT_FAILED_TEXT)
  }

  function hideCollectBar(): void {
    clearTimeout(barTimer)
    collectBarVisible.value = false
  }

  function openSheet(): void {
    hideCollectBar()
    collectFolderSheetError.value = ''
    collectFolderSheetOpen.value = true
  }

  async function ingest(targetId: string, folderId?: string): Promise<void> {
    if (isBusy) return
    isBusy = true
    const own = identity
    try {
      const resolved = await options.resolveInput(targetId)
      if (!resolved.ok) return reportFailure(resolved.error)
      // folderId is left out, not sent empty, when no notebook is known.
      const ack = await actions.ingest({ ...resolved.input, ...(folderId && { folderId }) })
      if (own !== identity) return
      if (!ack.collectionItemId) return reportFailure(COLLECT_FAILED_TEXT)
      itemId = ack.collectionItemId
      // The answer goes before the request, since an entry collected earlier may lie in another
      // notebook.
      currentFolderId.value = ack.collectionFolderId ?? folderId ?? null
      // Also stops the timer of an earlier bar, which would hide the new one too soon.
      hideCollectBar()
      if (ack.alreadyCollected) {
        return report(options.onAlreadyCollected, alreadyCollectedText(nameOf(currentFolderId.value)))
      }
      collectBarVisible.value = true
      barTimer = setTimeout(hideCollectBar, COLLECT_BAR_MS)
    } catch (error) {
      reportFailure(error)
    } finally {
      // Runs on the early returns too, so a refusal doesn't block the next try.
      isBusy = false
    }
  }

  async function collect(targetId: string | null | undefined): Promise<void> {
    if (!targetId || isBusy) return
    hideCollectBar()
    collectFolderSheetOpen.value = false
    collectFolderSheetError.value = ''
    pendingId = ''
    isBusy = true
    const own = identity
    try {
      await actions.loadFolders()
    } catch (error) {
      return reportFailure(error)
    } finally {
      // Must be released before ingest is called below, because ingest returns at once while the
      // flag is set.
      isBusy = false
    }
    if (own !== identity) return
    const folders = collectFolders.value
    const home = folders.find(({ isDefault }) => isDefault)
    // With no notebooks at all there is nothing to choose from, so the ingest goes ahead without a
    // folder.
    if (home || !folders.length) return ingest(targetId, home?.id)
    currentFolderId.value = null
    openSheet()
    // Set only now, since closing the sheet at the start of collect clears it.
    pendingId = targetId
  }

  async function onCollectFolderSelect(folderId: string): Promise<void> {
    collectFolderSheetError.value = ''
    // Copied first: closing the sheet below clears pendingId at once through the synchronous
    // watcher.
    const targetId = pendingId
    // A waiting target goes before moving an earlier entry. With neither, the sheet just closes.
    if (targetId || !itemId) {
      collectFolderSheetOpen.value = false
      return targetId ? ingest(targetId, folderId) : undefined
    }
    // The entry is already there, so nothing is sent and no toast is shown; only the handler hears
    // of it.
    if (folderId === currentFolderId.value) {
      collectFolderSheetOpen.value = false
      hideCollectBar()
      options.onJoinedFolder?.(COLLECT_ADDED_TEXT)
      return
    }
    if (isBusy) return
    isBusy = true
    const own = identity
    try {
      await actions.moveItem(itemId, folderId, currentFolderId.value)
      if (own !== identity) return
      currentFolderId.value = folderId
      collectFolderSheetOpen.value = false
      hideCollectBar()
      report(options.onJoinedFolder, COLLECT_ADDED_TEXT)
    } catch (error) {
      // A failed move keeps the sheet open and shows the error inside it, so the user can choose
      // again.
      if (own === identity) collectFolderSheetError.value = friendlyErrorText(error)
    } finally {
      isBusy = false
    }
  }

  // Whoever closes the sheet, the waiting target is forgotten. The synchronous flush does it
  // before the next statement runs, so it can't wipe a target set later.
  watch(
    collectFolderSheetOpen,
    (isOpen) => {
      if (isOpen) return
      pendingId = ''
      collectFolderSheetError.value = ''
    },
    { flush: 'sync' },
  )
  watch(characterId, () => {
    // Outdates the calls still under way, which compare the number they noted with this one.
    identity++
    hideCollectBar()
    collectFolderSheetOpen.value = false
    itemId = ''
    currentFolderId.value = null
  })
  // Otherwise the timer would still fire after the owner is gone.
  onScopeDispose(hideCollectBar)

  return {
    collectBarVisible,
    collectFolders,
    collectFolderSheetOpen,
    collectFolderSheetError,
    collectCurrentFolderId: currentFolderId,
    collectBarFolderName: computed(() =>
      currentFolderId.value ? nameOf(currentFolderId.value) || COLLECT_DEFAULT_NOTEBOOK_TEXT : '',
    ),
    collect,
    hideCollectBar,
    // Opens only when there is an entry to move.
    openCollectFolderPicker: () => void (itemId && openSheet()),
    onCollectFolderSelect,
  }
}
