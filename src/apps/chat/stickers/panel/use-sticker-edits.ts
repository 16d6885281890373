/*
 * Runs the writes of the sticker panel and holds what its view shows of them: an error text, busy
 * flags, and the sticker or pack picked for deletion. The writes go through succeeds, which turns
 * a rejection into errorLine and a boolean, so callers act on the outcome without a try of their
 * own. A call is dropped while another of its kind runs; moving and deleting a sticker share one
 * flag.
 */
import { computed, ref, shallowRef } from 'vue'
import { readableErrorText } from '@/characters/data/readable-error-text'
import type { StickerPack, StickerPackItem } from '../data/sticker-records'

export interface StickerOperations {
  deleteUserPack: (packId: string) => Promise<unknown>
  deleteUserSticker: (stickerId: string) => Promise<unknown>
  moveStandaloneStickerToFront: (stickerId: string) => Promise<unknown>
  movePackStickerToFront: (packId: string, stickerId: string) => Promise<unknown>
  /**
   * Optional: without it setEnabled does nothing.
   */
  setStickerPackEnabled?: (packId: string, enabled: boolean) => Promise<unknown>
}

/** What the user changes inside the panel, one thing of a kind at a time. */
export function useStickerEdits(operations: StickerOperations, onPackDeleted: (packId: string) => void) {
  const errorLine = ref('')
  const isStickerBusy = ref(false)
  const isDeletingPack = ref(false)
  const switchingPackId = ref<string | null>(null)
  const doomedSticker = shallowRef<StickerPackItem | null>(null)
  const doomedPack = shallowRef<StickerPack | null>(null)

  async function succeeds(work: Promise<unknown>, failure: string): Promise<boolean> {
    // All writes share this line, so starting one clears what an earlier one of another kind
    // reported.
    errorLine.value = ''
    try {
      await work
      return true
    } catch (error) {
      // The failure text is applied a second time in case the readable text comes out empty, which
      // would hide the failure.
      errorLine.value = readableErrorText(error, { fallback: failure }) || failure
      return false
    }
  }

  async function setEnabled({ id, enabled }: StickerPack, wanted: boolean): Promise<void> {
    // One id guards the whole list: while pack A is being switched, a switch of pack B is ignored
    // too.
    if (!operations.setStickerPackEnabled || switchingPackId.value || wanted === enabled) return
    switchingPackId.value = id
    await succeeds(operations.setStickerPackEnabled(id, wanted), '操作失败，请重试')
    switchingPackId.value = null
  }

  /** In its pack, or among the favourites. True when it is there now. */
  async function moveToFront({ stickerId }: StickerPackItem, pack: StickerPack | null): Promise<boolean> {
    if (isStickerBusy.value) return false
    isStickerBusy.value = true
    const moving = pack
      ? operations.movePackStickerToFront(pack.id, stickerId)
      : operations.moveStandaloneStickerToFront(stickerId)
    const isDone = await succeeds(moving, '操作失败，请重试')
    isStickerBusy.value = false
    return isDone
  }

  async function deleteSticker(): Promise<void> {
    if (!doomedSticker.value || isStickerBusy.value) return
    isStickerBusy.value = true
    const deleting = operations.deleteUserSticker(doomedSticker.value.stickerId)
    // After a failure the sticker stays set, so the same deletion can be tried again.
    if (await succeeds(deleting, '删除失败，请重试')) doomedSticker.value = null
    isStickerBusy.value = false
  }

  async function deletePack(): Promise<void> {
    // Read once before the wait: dropQuestions may clear doomedPack meanwhile, and onPackDeleted
    // still needs the id.
    const pack = doomedPack.value
    if (!pack || isDeletingPack.value) return
    isDeletingPack.value = true
    if (await succeeds(operations.deleteUserPack(pack.id), '删除失败，请重试')) {
      doomedPack.value = null
      onPackDeleted(pack.id)
    }
    isDeletingPack.value = false
  }

  return {
    dropQuestions(): void {
      doomedSticker.value = doomedPack.value = null
    },
    errorLine: computed(() => errorLine.value),
    isStickerBusy,
    isDeletingPack,
    switchingPackId,
    doomedSticker,
    doomedPack,
    setEnabled,
    moveToFront,
    deleteSticker,
    deletePack,
  }
}
