/*
 * Uploads the pictures of one save attempt and decides, when that attempt fails, whether they are
 * deleted or held for a retry. add records each picture and returns the input for creating its
 * sticker; dropAfter takes the error of the failed attempt. Only the kept map outlives an attempt,
 * and it is keyed by the File object, so a retry must pass the very same File to reuse its
 * picture.
 */
import { callOutcome } from '@/platform/call-outcome'
import { uploadImage } from '@/ui/media/upload-image'
import { deleteUploadedMedia, type UploadedMedia } from '@/ui/media/upload-media'
import type { PickedSticker } from './crop/normalize-picked-sticker'
import { clipStickerText } from './data/sticker-limits'
import type { NewStickerInput } from './data/sticker-records'

/** Their sticker may exist though the answer was lost: sent again it has the same picture, and is made once. */
const kept = new WeakMap<File, UploadedMedia>()

/** The pictures of one attempt to save stickers. */
export function createStickerUploads() {
  const uploaded = new Map<File, UploadedMedia>()
  let isUploading = false
  return {
    async add(
      { file, width, height, isAnimated }: PickedSticker,
      caption: string,
      fallbackName: string,
    ): Promise<NewStickerInput> {
      // Stays true when uploadImage throws, so that dropAfter does not mistake an unanswered
      // upload for an unanswered save.
      isUploading = true
      const media = kept.get(file) ?? (await uploadImage(file, fallbackName))
      isUploading = false
      uploaded.set(file, media)
      return {
        semanticText: clipStickerText(caption),
        imageUrl: media.url,
        objectKey: media.objectKey,
        mimeType: file.type || 'image/jpeg',
        width,
        height,
        fileSize: file.size,
        isAnimated,
      }
    },
    async dropAfter(failure: unknown): Promise<void> {
      const isLost = !isUploading && callOutcome(failure) === 'unanswered'
      for (const [file, media] of uploaded) {
        // Runs before the first await, so kept is settled before a retry can look into it.
        if (isLost) kept.set(file, media)
        else kept.delete(file)
      }
      if (isLost) return
      const keys = [...uploaded.values()].map(({ objectKey }) => objectKey)
      // A failed deletion is swallowed, so it can't replace the save error that the caller is
      // handling.
      await Promise.all(keys.map((key) => deleteUploadedMedia(key).catch(() => undefined)))
    },
  }
}
