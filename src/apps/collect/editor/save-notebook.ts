import { uploadImage } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import type { CollectFolderInput } from '../data/change-inputs'
import type { CollectCoverItem } from '../data/collect-records'
import type { EditedItem, NotebookEditorForm } from './notebook-form'

/** Uploads the cover's new photos and saves the notebook with them; when that fails, none of them stays behind. */
export async function saveNotebookWithCoverPhotos(
  form: NotebookEditorForm,
  save: (input: CollectFolderInput) => Promise<unknown>,
): Promise<void> {
  const uploaded: string[] = []
  const { name, coverStyle, coverColorHex, pageStyle, pageColorHex } = form
  // All of them end before anything is taken back.
  const results = await Promise.allSettled(form.layout.map((item) => sentItem(item, uploaded)))
  try {
    const coverLayout = results.map((result) => {
      if (result.status === 'rejected') throw result.reason
      return result.value
    })
    await save({ name: name.trim(), coverStyle, coverColorHex, coverLayout, pageStyle, pageColorHex })
  } catch (error) {
    await Promise.allSettled(uploaded.map(deleteUploadedMedia))
    throw error
  }
}

async function sentItem(item: EditedItem, uploaded: string[]): Promise<CollectCoverItem> {
  if (item.kind !== 'photo') return item
  const { id, kind, slot, rotation, cropX, cropY, file } = item
  let { objectKey } = item
  if (file) {
    objectKey = (await uploadImage(file, 'notebook-cover-photo')).objectKey
    uploaded.push(objectKey)
  }
  return { id, kind, slot, rotation, objectKey, cropX, cropY } as CollectCoverItem
}
