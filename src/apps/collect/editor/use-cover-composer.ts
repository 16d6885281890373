/*
 * Handles the editing of a notebook cover: choosing a slot and then placing, recolouring, turning,
 * moving or removing what lies there. The layout belongs to the caller; it is read through a
 * function and replaced through a callback, with a new array for each change. Only the selection
 * and the state of the photo picker are kept here. Changes pass through one step that also frees
 * the pictures no longer in use.
 */
import { computed, onScopeDispose, ref } from 'vue'
import { newClientId } from '@/platform/client-ids'
import { pickImage } from '@/ui/media/pick-image'
import { moveCoverItem, firstFreeCoverSlot, placeCoverItem } from '../cover/cover-layout'
import { coverItemAtSlot } from '../cover/cover-slots'
import type { CollectStickerAssetId, CoverSlot, TitleVariant } from '../data/collect-records'
import { normalizeCollectHexColor } from '../data/hex-color'
import type { EditedItem } from './notebook-form'

export type ContentKind = EditedItem['kind']

const PHOTO_LIMITS = { targetBytes: 1_500_000, maxEdge: 1600 }

/** What is done to the cover. It never changes the layout that it was given. */
export function useCoverComposer(layout: () => EditedItem[], change: (layout: EditedItem[]) => void) {
  const selectedSlot = ref<CoverSlot>(firstFreeCoverSlot(layout()))
  // The kind of content being worked on, or null. It can differ from what lies in the slot, for
  // instance while a photo is being picked.
  const contentKind = ref<ContentKind | null>(null)
  const isPicking = ref(false)
  const photoError = ref('')
  const target = computed(() => coverItemAtSlot(layout(), selectedSlot.value) as EditedItem | undefined)

  function apply(next: EditedItem[]): void {
    // This has to come before change, while layout() still returns the old items.
    releasePhotos(layout(), next)
    change(next)
  }
  const place = (item: EditedItem) =>
    apply(placeCoverItem(layout(), selectedSlot.value, item) as EditedItem[])
  const replace = (item: EditedItem) => apply(layout().map((each) => (each.id === item.id ? item : each)))
  // 'top-left' leans by -3; every other slot, the centre ones included, by 3.
  const tiltOf = (slot: CoverSlot) => (slot.endsWith('left') ? -3 : 3)
  // A new sticker or photo takes over the id of one of the same kind in the slot; otherwise it
  // gets a fresh id.
  const idFor = (kind: 'sticker' | 'photo') =>
    target.value?.kind === kind ? target.value.id : `${kind}-${newClientId()}`

  function chooseTitle(variant: TitleVariant): void {
    // With the title already in the slot only its variant changes. A title from elsewhere hands on
    // its id, tilt and colour to the one placed here.
    if (target.value?.kind === 'title') return replace({ ...target.value, variant })
    const title = layout().find(({ kind }) => kind === 'title')
    place({
      id: title?.id ?? 'title',
      kind: 'title',
      slot: selectedSlot.value,
      rotation: title?.rotation ?? 0,
      colorHex: title?.kind === 'title' ? title.colorHex : null,
      variant,
    })
  }

  function chooseSticker(assetId: CollectStickerAssetId): void {
    // The colour of a replaced sticker is carried over, but its tilt is set anew from the slot.
    const old = target.value?.kind === 'sticker' ? target.value : null
    place({
      id: idFor('sticker'),
      kind: 'sticker',
      slot: selectedSlot.value,
      rotation: tiltOf(selectedSlot.value),
      colorHex: old?.colorHex ?? null,
      assetId,
    })
  }

  function recolor(color: string | null): void {
    const item = target.value
    if (!item || item.kind === 'photo' || item.kind !== contentKind.value) return
    // null stays null and clears the colour, while an unreadable one becomes '' and is ignored
    // below.
    const colorHex = color && normalizeCollectHexColor(color, '')
    if (colorHex !== '' && colorHex !== item.colorHex) replace({ ...item, colorHex })
  }

  async function choosePhoto(): Promise<void> {
    // Only one picker may be open at a time.
    if (isPicking.value) return
    const before = contentKind.value
    contentKind.value = 'photo'
    isPicking.value = true
    photoError.value = ''
    try {
      const file = await pickImage({ source: 'library', ...PHOTO_LIMITS })
      // The editor may have closed while the picker was open; a picture address made now would
      // have nobody left to free it.
      if (isGone) return
      if (!file) {
        // Closing the picker without a choice is no error and brings back the earlier kind.
        contentKind.value = before
        return
      }
      // Worked out after the wait, so the photo goes into the slot that is selected now, not the
      // one from when the picker opened.
      const id = idFor('photo')
      // The key is only a local placeholder; saving uploads the file and sends the real key
      // instead.
      place({
        id,
        kind: 'photo',
        slot: selectedSlot.value,
        rotation: tiltOf(selectedSlot.value),
        objectKey: `local:${id}`,
        url: URL.createObjectURL(file),
        cropX: 0.5,
        cropY: 0.5,
        file,
      })
    } catch {
      contentKind.value = before
      photoError.value = '照片处理失败，请重试'
    } finally {
      isPicking.value = false
    }
  }

  let isGone = false
  onScopeDispose(() => (isGone = true))

  return {
    selectedSlot,
    contentKind,
    isPicking,
    photoError,
    target,
    /** The item that carries the handles. */
    selectedItemId: computed(() =>
      target.value && target.value.kind === contentKind.value ? target.value.id : null,
    ),
    // Pressing an empty slot passes no item, so the slot is selected and the kind becomes null.
    press({ slot, itemId }: { slot: CoverSlot; itemId: string | null }): void {
      selectedSlot.value = slot
      contentKind.value = layout().find(({ id }) => id === itemId)?.kind ?? null
    },
    chooseTitle,
    chooseSticker,
    choosePhoto,
    recolor,
    remove(itemId: string): void {
      apply(layout().filter(({ id }) => id !== itemId))
      contentKind.value = null
    },
    // An unchanged angle or an unknown id causes no change.
    rotate(itemId: string, rotation: number): void {
      const item = layout().find(({ id }) => id === itemId)
      if (item && item.rotation !== rotation) replace({ ...item, rotation })
    },
    move(itemId: string, slot: CoverSlot): void {
      const before = layout()
      const next = moveCoverItem(before, itemId, slot) as EditedItem[]
      // Getting the same array back is taken to mean that nothing moved, so the selection stays
      // too.
      if (next === before) return
      apply(next)
      // The selection follows the item to its new slot.
      selectedSlot.value = slot
      contentKind.value = next.find(({ id }) => id === itemId)?.kind ?? null
    },
  }
}

/** Frees the pictures that were picked and are no longer on the cover. */
export function releasePhotos(before: readonly EditedItem[], after: readonly EditedItem[]): void {
  // Compared by url and not by id, because a photo that replaces another in its slot keeps the id
  // and only the url tells them apart.
  const kept = new Set(after.flatMap((item) => (item.kind === 'photo' ? [item.url] : [])))
  for (const item of before) {
    // Only photos with a file have an address that was made here; those already stored are left
    // alone.
    if (item.kind === 'photo' && item.file && item.url && !kept.has(item.url)) URL.revokeObjectURL(item.url)
  }
}
