import { nextTick, ref, shallowRef, watch, type Ref } from 'vue'
import type { RoomConversation } from '../contracts'
import { composerBaseAboveAccessory } from './accessory-geometry'
import { composerPanelHeight } from './panel-heights'

/** What the room asks of the panel that shows in place of the plus items. */
export interface SmallCommandPanel {
  hasPendingContent(): boolean
  flushDraftNow(): void
  reset(): void
  dismissKeyboard(): void
}

export interface PlusDrawerOptions {
  stackRef: Readonly<Ref<HTMLElement | null>>
  effectiveKeyboardInset: Readonly<Ref<number>>
  plusPanelOpen: Readonly<Ref<boolean>>
  /** The panel has made the composer taller or lower. */
  onHeightChange(): void
}

/** The plus panel shows its items, or the small commands. */
export function usePlusDrawer(room: RoomConversation, options: PlusDrawerOptions) {
  const { stackRef, effectiveKeyboardInset, plusPanelOpen } = options
  const mode = ref<'grid' | 'panel'>('grid')
  const smallCommandPanelRef = shallowRef<SmallCommandPanel | null>(null)
  const contentHeight = ref<number | null>(null)
  const panelHeight = ref<number | null>(null)

  function heightNow(): number | null {
    const content = contentHeight.value
    const stack = stackRef.value
    if (content === null || mode.value !== 'panel' || !plusPanelOpen.value) return null
    if (!stack) return content
    return composerPanelHeight({
      measuredContentPx: content,
      keyboardInsetPx: effectiveKeyboardInset.value,
      viewportHeightPx: window.innerHeight,
      composerTopPx: stack.getBoundingClientRect().top,
      composerBaseAboveAccessoryPx: composerBaseAboveAccessory(stack),
    })
  }

  watch([contentHeight, effectiveKeyboardInset, mode, plusPanelOpen], async () => {
    panelHeight.value = heightNow()
    if (panelHeight.value === null) return
    await nextTick()
    options.onHeightChange()
  })

  function showGrid(): void {
    mode.value = 'grid'
    contentHeight.value = null
    smallCommandPanelRef.value?.reset()
  }

  watch(room.conversationId, showGrid)

  return {
    plusDrawerMode: mode,
    smallCommandPanelRef,
    smallCommandPanelHeight: panelHeight,
    onSmallCommandLayoutHeight: (px: number) => void (contentHeight.value = px),
    /** What was typed into a command is kept for the next time. */
    onPlusClosed(): void {
      const panel = smallCommandPanelRef.value
      if (panel?.hasPendingContent()) panel.flushDraftNow()
      showGrid()
    },
  }
}
