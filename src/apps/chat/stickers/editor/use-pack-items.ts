/*
 * Keeps the ordered stickers of the pack editor and adds newly picked pictures to them. Picking
 * asks for no more pictures than the pack has room for, prepares them together and adds them in
 * one step. Items own the addresses of their previews, so removing or resetting releases these as
 * well.
 */
import { ref } from 'vue'
import { newClientId } from '@/platform/client-ids'
import { imagePickErrorText } from '@/ui/media/image-pick-error-text'
import { pickImages } from '@/ui/media/pick-images'
import { normalizePickedSticker } from '../crop/normalize-picked-sticker'
import { PACK_STICKER_LIMIT } from '../data/sticker-limits'
import { captureInputs } from './capture-inputs'
import { pickedFields, type StickerPackEditorItem } from './pack-items'
import type { ObjectUrls } from './use-object-urls'

const ACCEPT = 'image/jpeg,image/png,image/webp,image/gif'

/** The stickers of the pack that is edited, in their order. */
export function usePackItems(urls: ObjectUrls, isSaving: () => boolean, say: (text: string) => void) {
  const items = ref<StickerPackEditorItem[]>([])
  const isPicking = ref(false)

  async function pick(): Promise<void> {
    if (isPicking.value || isSaving()) return
    await captureInputs()
    // With 12 stickers of 14 there is room for 2; with 14 the picker does not open.
    const limit = PACK_STICKER_LIMIT - items.value.length
    if (limit <= 0) return
    isPicking.value = true
    say('')
    try {
      const rawFiles = await pickImages({ accept: ACCEPT, limit, preserveAnimatedGifs: true })
      // One unreadable picture rejects the whole batch, so none is added. The results keep the
      // order of `rawFiles`, which the index below relies on.
      const picked = await Promise.all(rawFiles.map(normalizePickedSticker))
      // The page has already revoked its addresses, so one made now would never be released.
      if (urls.isGone()) return
      const added = picked.map((sticker, at) => ({
        clientId: newClientId(),
        rawFile: rawFiles[at],
        semanticText: '',
        ...pickedFields(sticker, urls.make(sticker.file)),
      }))
      items.value.push(...added)
    } catch (error) {
      say(imagePickErrorText(error, '图片选择失败，请换一张图片'))
    } finally {
      isPicking.value = false
    }
  }

  return {
    items,
    isPicking,
    pick,
    remove(clientId: string): void {
      // Must come before the filter, while the item can still be found. Stickers from the server
      // have no `blobUrl`, and `release` ignores that.
      urls.release(items.value.find((item) => item.clientId === clientId)?.blobUrl)
      items.value = items.value.filter((item) => item.clientId !== clientId)
    },
    reset(next: StickerPackEditorItem[]): void {
      urls.releaseAll()
      items.value = next
    },
  }
}
