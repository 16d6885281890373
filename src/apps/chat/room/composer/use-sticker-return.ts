/*
 * Leads the user back to the sticker panel when sticker pages leave the chat page stack. Both
 * watchers compare how many pages of certain names are open, then claim a pending return before
 * they open the panel. The panel is reached through the returned ref, so the tick after opening
 * gives it time to mount.
 */
import { nextTick, shallowRef, watch } from 'vue'
import { chatPageStack } from '@/shell/navigation/chat-page-stack'
import {
  consumeStickerPanelStandaloneReturn,
  takeStickerPackReturnTarget,
} from '../../data/sticker-panel-return'
import type { TailScroll } from '../contracts'

/** What the room asks of the panel with the stickers. */
export interface StickerPanel {
  focusStandaloneTab(): void
  focusPackTab(packId: string): void
  reloadPacks(): Promise<void>
}

const PACK_EDITORS = ['CreateStickerPack', 'EditStickerPack']

/** Who comes back from making a sticker finds it in the panel. */
export function useStickerReturn(openPanel: () => Promise<void>, tail: TailScroll) {
  const stickerPanelRef = shallowRef<StickerPanel | null>(null)

  const countOf = (...names: string[]) =>
    chatPageStack.value.filter(({ pageName }) => names.includes(pageName)).length

  watch(
    () => countOf('AddStandaloneSticker'),
    async (count, before) => {
      // The count is tested first, so opening the page never claims the return.
      if (count >= before || !consumeStickerPanelStandaloneReturn()) return
      await openPanel()
      await nextTick()
      stickerPanelRef.value?.focusStandaloneTab()
      tail.requestTailScroll('standalone-add:return', true)
    },
  )
  watch(
    () => countOf(...PACK_EDITORS),
    async (count, before) => {
      // Going from 2 open editors to 1 does nothing; the target is taken only when the last one
      // has gone.
      const packId = count === 0 && before > 0 && takeStickerPackReturnTarget()
      if (!packId) return
      await openPanel()
      // A failed reload still lets the tab be focused.
      await stickerPanelRef.value?.reloadPacks().catch(() => undefined)
      await nextTick()
      stickerPanelRef.value?.focusPackTab(packId)
      tail.requestTailScroll('sticker-pack-editor:return', true)
    },
  )

  return stickerPanelRef
}
