/*
 * Uploads a wish's reference pictures together and returns their object keys, or deletes uploaded
 * pictures by key. A failed upload leads from the first function into the second.
 */
import { uploadImage } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import type { WishComposerImage } from './wish-composer-draft'

/** The pictures' object keys. When one can't be uploaded, none stays on the server. */
export async function uploadWishImages(images: readonly WishComposerImage[]): Promise<string[]> {
  // Waits for every upload to end. `Promise.all` would reject at the first failure, while a slower
  // upload could still finish and never be deleted.
  const uploads = await Promise.allSettled(
    images.map(({ file }) => uploadImage(file, 'tuijian-wish-reference')),
  )
  const keys = uploads.flatMap((upload) => (upload.status === 'fulfilled' ? [upload.value.objectKey] : []))
  const failure = uploads.find((upload) => upload.status === 'rejected')
  if (!failure) return keys
  await deleteWishImages(keys)
  throw failure.reason
}

export async function deleteWishImages(keys: readonly string[]): Promise<void> {
  // A failed deletion is ignored, so the caller still gets the upload's own error.
  await Promise.allSettled(keys.map((key) => deleteUploadedMedia(key)))
}
