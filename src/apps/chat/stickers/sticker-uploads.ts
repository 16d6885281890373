import { uploadImage } from '@/ui/media/upload-image'
import { deleteUploadedMedia } from '@/ui/media/upload-media'
import type { PickedSticker } from './crop/normalize-picked-sticker'
import { StickerAnswerLost } from './data/sticker-api'
import { clipStickerText } from './data/sticker-limits'
import type { NewStickerInput } from './data/sticker-records'

/** The pictures of one attempt to save stickers. */
export function createStickerUploads() {
  const objectKeys: string[] = []
  return {
    async add(
      { file, width, height, isAnimated }: PickedSticker,
      caption: string,
      fallbackName: string,
    ): Promise<NewStickerInput> {
      const { objectKey, url } = await uploadImage(file, fallbackName)
      objectKeys.push(objectKey)
      return {
        semanticText: clipStickerText(caption),
        imageUrl: url,
        objectKey,
        mimeType: file.type || 'image/jpeg',
        width,
        height,
        fileSize: file.size,
        isAnimated,
      }
    },
    /** Where only the answer was lost, the server may already show them. */
    async dropAfter(failure: unknown): Promise<void> {
      if (failure instanceof StickerAnswerLost) return
      await Promise.all(objectKeys.map((key) => deleteUploadedMedia(key).catch(() => undefined)))
    },
  }
}
