/*
 * Keeps which panel is open and lets panel and keyboard take turns. Each change runs as a serial
 * step, because it may have to wait until the slot has closed. The shared `epoch` tells a step
 * whether its wish still holds: closing and asking for the keyboard raise it, and a step that
 * started with another number gives up. Opening doesn't raise it, so of two open requests in a row
 * both run and the later one ends up showing.
 */
import { computed, nextTick, onScopeDispose, ref, type Ref } from 'vue'
import { dismissKeyboardIn } from '@/ui/input/use-keyboard-dismiss-on-tap'
import type { AccessorySlot, RoomConversation } from '../contracts'
import { logComposerLayout } from './composer-log'
import { runSerialStep, type SerialSteps } from './serial-steps'

export type ComposerPanel = 'plus' | 'sticker'
export type ChatInputMode = 'text' | 'voice'

/** The panels below the input. They open one after the other, and the newest wish wins. */
export function useComposerPanels(
  room: RoomConversation,
  fieldRef: Readonly<Ref<HTMLElement | null>>,
  chatInputMode: Ref<ChatInputMode>,
  slot: AccessorySlot,
) {
  const panel = ref<ComposerPanel | 'none'>('none')
  const steps: SerialSteps = { current: null }
  /** Rises whenever the panels are to close; who began to open one before gives up. */
  let epoch = 0

  function closeComposerAccessory(): void {
    epoch += 1
    panel.value = 'none'
  }

  function dismissComposer(): void {
    closeComposerAccessory()
    logComposerLayout('action:dismiss', {}, { epoch })
    chatInputMode.value = 'text'
    dismissKeyboardIn()
  }

  function isOutdated(asked: number, mode: ComposerPanel, cause: string): boolean {
    if (asked === epoch) return false
    logComposerLayout('action:open-abort', {}, { mode, epoch, cause })
    return true
  }

  function openComposerAccessory(mode: ComposerPanel): Promise<void> {
    // Taken at the call and not inside the step, so that a close counts even while the step still
    // waits in line.
    const asked = epoch
    logComposerLayout('action:open', {}, { mode, epoch })
    return runSerialStep(steps, async () => {
      // Read inside the step, since the steps before it may have changed the panel.
      const isSwitch = panel.value !== 'none' && panel.value !== mode
      if (isSwitch && asked === epoch) {
        // A switch from 'plus' to 'sticker' passes through 'none', so the new panel comes only
        // after the old one has gone.
        panel.value = 'none'
        await slot.waitAccessoryClosed()
        if (isOutdated(asked, mode, 'epoch-after-close')) return
      }
      if (isOutdated(asked, mode, 'epoch-before-apply')) return
      panel.value = mode
      chatInputMode.value = 'text'
      // Only a first opening sends the keyboard away, one tick later, when the panel has been
      // rendered.
      if (!isSwitch) {
        await nextTick()
        if (isOutdated(asked, mode, 'epoch-before-dismiss')) return
        dismissKeyboardIn()
      }
      logComposerLayout('action:open-applied', {}, { mode, epoch })
    })
  }

  function showKeyboard(): Promise<void> {
    epoch += 1
    // Taken after the raise: with `epoch` at 3, a waiting open holds 3 and gives up, while this
    // step holds 4 and goes on.
    const asked = epoch
    logComposerLayout('action:keyboard', {}, { epoch })
    return runSerialStep(steps, async () => {
      const wasOpen = panel.value !== 'none'
      panel.value = 'none'
      chatInputMode.value = 'text'
      // Without an open panel there is nothing to wait for, and the field isn't focused here.
      if (!wasOpen) return
      await slot.waitAccessoryClosed()
      if (asked !== epoch) return
      await nextTick()
      if (asked === epoch) fieldRef.value?.focus()
    })
  }

  function toggle(mode: ComposerPanel): void {
    if (room.isReadOnly.value || !room.conversationId.value || room.quoteTarget.value) return
    void (panel.value === mode ? showKeyboard() : openComposerAccessory(mode))
  }

  // Also raises `epoch`, so a step still waiting when the scope ends stops at its next check.
  onScopeDispose(closeComposerAccessory)

  return {
    plusPanelOpen: computed(() => panel.value === 'plus'),
    stickerPanelOpen: computed(() => panel.value === 'sticker'),
    openComposerAccessory,
    closeComposerAccessory,
    dismissComposer,
    onPlusClick: () => toggle('plus'),
    onStickerClick: () => toggle('sticker'),
  }
}
