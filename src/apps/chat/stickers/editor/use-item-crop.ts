/*
 * Opens a picked picture for cutting and puts the result back on its item. `open` sets `crop` with
 * an address made just for the cutter, and `take` and `close` both end by releasing it. Items are
 * found by `clientId` and not held across the opening, since one may be removed while the picture
 * is decoded.
 */
import { shallowRef, type Ref } from 'vue'
import { decodeImage } from '@/ui/media/decode-image'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { normalizePickedSticker } from '../crop/normalize-picked-sticker'
import { captureInputs } from './capture-inputs'
import { pickedFields, type StickerPackEditorItem } from './pack-items'
import type { ObjectUrls } from './use-object-urls'

interface OpenCrop {
  clientId: string
  file: File
  url: string
  width: number
  height: number
}

/** Cuts one of the new stickers, always out of the picture as it was picked. */
export function useItemCrop(
  items: Ref<StickerPackEditorItem[]>,
  urls: ObjectUrls,
  isSaving: () => boolean,
  say: (text: string) => void,
) {
  const crop = shallowRef<OpenCrop | null>(null)
  // Covers the waits before `crop` is set; otherwise a second tap could open another crop and the
  // first address would be overwritten unreleased.
  let isOpening = false

  const find = (clientId: string | undefined) => items.value.find((item) => item.clientId === clientId)

  function close(): void {
    urls.release(crop.value?.url)
    crop.value = null
  }

  async function open(clientId: string): Promise<void> {
    if (isSaving() || crop.value || isOpening) return
    isOpening = true
    await captureInputs()
    const item = find(clientId)
    const file = item?.rawFile ?? item?.file
    if (file && !item?.isAnimated) {
      say('')
      try {
        const { width, height, release } = await decodeImage(file)
        // Just the size was needed; the cutter shows the file through its own address.
        release()
        if (!urls.isGone() && find(clientId)) {
          crop.value = { clientId, file, url: urls.make(file), width, height }
        }
      } catch {
        say('图片无法裁切，请移除后重新添加')
      }
    }
    isOpening = false
  }

  async function take(cut: File): Promise<void> {
    const item = find(crop.value?.clientId)
    try {
      const sticker = item && (await normalizePickedSticker(cut))
      if (!sticker || urls.isGone()) return
      // Released only once the new sticker is ready, so a failed cut leaves the old preview
      // working.
      urls.release(item.blobUrl)
      Object.assign(item, pickedFields(sticker, urls.make(sticker.file)))
      say('')
    } catch (error) {
      say(imagePickErrorText(error, '裁切失败，请重试'))
    } finally {
      close()
    }
  }

  return { crop, open, take, close }
}
