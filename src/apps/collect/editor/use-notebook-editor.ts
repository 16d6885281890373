/*
 * Holds the form of a notebook from its first values to the save. With a folder id, the folder is
 * looked up in the shared state, loaded if it isn't there, and turned into the form; without one,
 * the form starts with a suggested name. Once the form is filled, a snapshot of it becomes the
 * baseline that later edits are compared with. A save has to pass the name check, then creates or
 * updates the folder together with its cover photos and loads the folders again.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { assertTextsSendable } from '@/core/guard/save-guards'
import { useCollect } from '@/core/root/use-collect'
import { useLoad } from '@/ui/loading/use-load'
import { defaultNotebookName } from '../cover/notebook-texts'
import type { CollectFolder } from '../data/collect-records'
import { formOfFolder, newNotebookForm, notebookFormSnapshot } from './notebook-form'
import { saveNotebookWithCoverPhotos } from './save-notebook'
import { releasePhotos } from './use-cover-composer'

/** A notebook while it is being made or changed. */
export function useNotebookEditor(folderId: string | undefined) {
  const { state, actions } = useCollect()
  const nextName = () => defaultNotebookName(state.value.folders.map(({ name }) => name))
  const form = ref(newNotebookForm(folderId ? '' : nextName()))
  const isSaving = ref(false)
  const errorText = ref('')
  const nameNotice = ref('')
  // Null until a new notebook starts or a stored one has loaded. For that long isDirty answers
  // false, so a form that still waits for its folder doesn't count as changed.
  const baseline = ref<string | null>(null)
  const name = computed(() => form.value.name.trim())
  const takeBaseline = () => (baseline.value = notebookFormSnapshot(form.value))

  async function startNew(): Promise<void> {
    takeBaseline()
    if (state.value.folders.length) return
    const given = form.value.name
    // A failed load is swallowed: the name is then suggested from whatever folders the state
    // holds.
    await actions.loadFolders().catch(() => undefined)
    // A name typed during the load wins over the new suggestion, and the older baseline stays, so
    // the form counts as changed.
    if (form.value.name !== given) return
    form.value.name = nextName()
    takeBaseline()
  }

  async function loadExisting(id: string): Promise<CollectFolder> {
    const find = () => state.value.folderMetaById[id] ?? state.value.folders.find((each) => each.id === id)
    if (!find()) await Promise.all([actions.loadFolders(), actions.loadFolderItems(id)])
    const folder = find()
    if (!folder) throw new Error('collection_folder_not_found')
    form.value = formOfFolder(folder)
    takeBaseline()
    return folder
  }
  /** A new notebook needs nothing from the server; one that exists is only changed once it is here. */
  const stored = useLoad<object>(async () => (folderId ? loadExisting(folderId) : form.value), {
    failedText: '手帐加载失败',
  })
  if (!folderId) void startNew()
  // The layout is read when the scope ends, not now, so it is the last one the form had.
  onScopeDispose(() => releasePhotos(form.value.layout, []))

  /** The name is there, and may be sent. */
  function checkName(): boolean {
    nameNotice.value = ''
    try {
      assertTextsSendable(name.value)
    } catch (error) {
      nameNotice.value = friendlyErrorText(error)
    }
    // An empty name, or one of blanks only, fails without a notice; only a name that was refused
    // sets one.
    return name.value !== '' && !nameNotice.value
  }

  return {
    form,
    name,
    stored,
    isSaving,
    errorText,
    nameNotice,
    checkName,
    isDirty: () => baseline.value !== null && baseline.value !== notebookFormSnapshot(form.value),
    /** True when the notebook is saved. */
    async save(): Promise<boolean> {
      if (isSaving.value || !checkName()) return false
      isSaving.value = true
      errorText.value = ''
      try {
        await saveNotebookWithCoverPhotos(form.value, (input) =>
          folderId ? actions.updateFolder(folderId, input) : actions.createFolder(input),
        )
        // The notebook is saved, whether or not it can be read back right now.
        await Promise.allSettled([actions.loadFolders(), folderId && actions.loadFolderItems(folderId)])
        // Reached even when the reload fails, because allSettled doesn't reject. Without a folder
        // id its second entry is undefined, which counts as settled.
        return true
      } catch (error) {
        errorText.value = friendlyErrorText(error)
        return false
      } finally {
        isSaving.value = false
      }
    },
  }
}
