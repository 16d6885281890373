import { callOutcome } from '@/platform/call-outcome'
import { uploadImage } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import type { CollectFolderInput } from '../data/change-inputs'
import type { CollectCoverItem } from '../data/collect-records'
import type { EditedItem, NotebookEditorForm } from './notebook-form'

/** Uploaded for a save that had no answer: sent again with the same keys, the notebook is made only once. */
const keptKeys = new WeakMap<File, string>()

/** Uploads the cover's new photos and saves the notebook with them; when that is refused, none of them stays behind. */
export async function saveNotebookWithCoverPhotos(
  form: NotebookEditorForm,
  save: (input: CollectFolderInput) => Promise<unknown>,
): Promise<void> {
  const uploaded = new Map<File, string>()
  let isSent = false
  const { name, coverStyle, coverColorHex, pageStyle, pageColorHex } = form
  // All of them end before anything is taken back.
  const results = await Promise.allSettled(form.layout.map((item) => sentItem(item, uploaded)))
  try {
    const coverLayout = results.map((result) => {
      if (result.status === 'rejected') throw result.reason
      return result.value
    })
    isSent = true
    await save({ name: name.trim(), coverStyle, coverColorHex, coverLayout, pageStyle, pageColorHex })
  } catch (error) {
    const mayBeThere = isSent && callOutcome(error) === 'unanswered'
    for (const [file, key] of uploaded) {
      if (mayBeThere) keptKeys.set(file, key)
      else keptKeys.delete(file)
    }
    if (!mayBeThere) await Promise.allSettled([...uploaded.values()].map(deleteUploadedMedia))
    throw error
  }
}

async function sentItem(item: EditedItem, uploaded: Map<File, string>): Promise<CollectCoverItem> {
  if (item.kind !== 'photo') return item
  const { id, kind, slot, rotation, cropX, cropY, file } = item
  let { objectKey } = item
  if (file) {
    objectKey = keptKeys.get(file) ?? (await uploadImage(file, 'notebook-cover-photo')).objectKey
    uploaded.set(file, objectKey)
  }
  return { id, kind, slot, rotation, objectKey, cropX, cropY } as CollectCoverItem
}
