import { computed, onScopeDispose, ref } from 'vue'
import { friendlyErrorText } from '@/core/error-texts'
import { assertTextsSendable } from '@/core/guard/save-guards'
import { useCollect } from '@/core/root/use-collect'
import { defaultNotebookName } from '../cover/notebook-texts'
import { formOfFolder, newNotebookForm, notebookFormSnapshot } from './notebook-form'
import { saveNotebookWithCoverPhotos } from './save-notebook'
import { releasePhotos } from './use-cover-composer'

/** A notebook while it is being made or changed. */
export function useNotebookEditor(folderId: string | undefined) {
  const { state, actions } = useCollect()
  const nextName = () => defaultNotebookName(state.value.folders.map(({ name }) => name))
  const form = ref(newNotebookForm(folderId ? '' : nextName()))
  const isLoading = ref(Boolean(folderId))
  const isSaving = ref(false)
  const errorText = ref('')
  const nameNotice = ref('')
  const baseline = ref<string | null>(null)
  const name = computed(() => form.value.name.trim())
  const takeBaseline = () => (baseline.value = notebookFormSnapshot(form.value))

  async function startNew(): Promise<void> {
    takeBaseline()
    if (state.value.folders.length) return
    const given = form.value.name
    await actions.loadFolders().catch(() => undefined)
    if (form.value.name !== given) return
    form.value.name = nextName()
    takeBaseline()
  }

  async function loadExisting(id: string): Promise<void> {
    const find = () => state.value.folderMetaById[id] ?? state.value.folders.find((each) => each.id === id)
    try {
      if (!find()) await Promise.all([actions.loadFolders(), actions.loadFolderItems(id)])
      const folder = find()
      if (!folder) throw new Error('collection_folder_not_found')
      form.value = formOfFolder(folder)
      takeBaseline()
    } catch (error) {
      errorText.value = friendlyErrorText(error, { fallback: '手帐加载失败' })
    } finally {
      isLoading.value = false
    }
  }
  const ready = folderId ? loadExisting(folderId) : startNew()
  onScopeDispose(() => releasePhotos(form.value.layout, []))

  /** The name is there, and may be sent. */
  function checkName(): boolean {
    nameNotice.value = ''
    try {
      assertTextsSendable(name.value)
    } catch (error) {
      nameNotice.value = friendlyErrorText(error)
    }
    return name.value !== '' && !nameNotice.value
  }

  return {
    form,
    name,
    isLoading,
    isSaving,
    errorText,
    nameNotice,
    ready,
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
