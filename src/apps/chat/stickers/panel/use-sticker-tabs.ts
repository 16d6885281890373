import { computed, ref, watch, type Ref } from 'vue'
import { playHaptic } from '@/platform/haptics'
import type { StickerPack } from '../data/sticker-records'
import { STANDALONE_TAB } from '../data/sticker-state'
import { neighbourStickerTab, stickerTabOrder } from './sticker-tabs'

/** Which tab is shown, and how far down the user was in each. */
export function useStickerTabs(packs: () => readonly StickerPack[], scroller: Ref<HTMLElement | null>) {
  const activeTab = ref(STANDALONE_TAB)
  /** Where the shown tab came from. */
  const side = ref<'left' | 'right'>('right')
  const scrolled = new Map<string, number>()
  const order = computed(() => stickerTabOrder(packs().map(({ id }) => id)))
  const activePack = computed(() => packs().find(({ id }) => id === activeTab.value) ?? null)

  function choose(tabKey: string): void {
    const next = order.value.includes(tabKey) ? tabKey : STANDALONE_TAB
    side.value = order.value.indexOf(next) < order.value.indexOf(activeTab.value) ? 'left' : 'right'
    activeTab.value = next
  }

  watch(order, () => choose(activeTab.value))
  // Each tab, and each load that is shown, builds the grid anew.
  watch(scroller, (grid) => {
    if (grid) grid.scrollTop = scrolled.get(activeTab.value) ?? 0
  })

  return {
    activeTab,
    activePack,
    side,
    choose,
    noteScroll: () => void scrolled.set(activeTab.value, scroller.value?.scrollTop ?? 0),
    turn(direction: 'left' | 'right'): void {
      const next = neighbourStickerTab(order.value, activeTab.value, direction)
      if (next === activeTab.value) return
      choose(next)
      void playHaptic('selection')
    },
  }
}
