/*
 * Joins the send controller with the keyboard, the plus drawer, the panel slot and the taps
 * outside, and returns them as one object for the room's view. These parts need each other in a
 * circle, so some are passed as functions that look up a later constant and may run only after
 * setup. Sizes flow one way: the keyboard inset and the measured stack height become CSS
 * variables, and each change of these scrolls the list to its end again if the user is following
 * it.
 */
import { computed, nextTick, shallowRef, watch, type Ref } from 'vue'
import { useTextareaAutosize } from '@/ui/input/use-textarea-autosize'
import { accessoryClip, accessoryClipHeight } from './composer/accessory-geometry'
import { isComposerLogEnabled, logComposerLayout, type ComposerSnapshot } from './composer/composer-log'
import { useInputMirror } from './composer/use-input-mirror'
import { useOutsideTaps } from './composer/use-outside-taps'
import { usePlusDrawer } from './composer/use-plus-drawer'
import { useStickerReturn } from './composer/use-sticker-return'
import { waitAccessoryClipClosed } from './composer/wait-clip-closed'
import type { RoomConversation, TailScroll } from './contracts'
import { roomPlatform } from './room-platform'
import type { ConfirmedText } from './sending/use-message-sends'
import { useAccessorySlot } from './use-accessory-slot'
import { useChatSendController } from './use-chat-send-controller'
import { useRoomKeyboard } from './use-room-keyboard'

const FIELD_HEIGHT = { minHeight: 42, maxHeight: 100 }
/** The tap that opened the chat may end on an avatar. */
const ENTRY_GUARD_MS = 400

export interface RoomComposerOptions {
  listRef: Readonly<Ref<HTMLElement | null>>
  tail: TailScroll
  armReplyCatchUp(conversationId: string): void
  onAvatarTap(avatar: { senderCharacterId: string | null }): void
  onTextMessageConfirmed?(message: ConfirmedText): void
}

/** Everything below the message list: what is written and sent, the keyboard and the panels. */
export function useRoomComposer(room: RoomConversation, options: RoomComposerOptions) {
  const { listRef, tail } = options
  const platform = roomPlatform()
  const stackRef = shallowRef<HTMLElement | null>(null)
  const fieldRef = shallowRef<HTMLTextAreaElement | null>(null)
  const captionRef = shallowRef<HTMLTextAreaElement | null>(null)
  // Start of the guard time for taps on avatars. The composer can outlive a change of chat, so the
  // watcher on conversationId sets it anew.
  let enteredAt = Date.now()

  // The options are spread first so that the guarded onAvatarTap below replaces the caller's own.
  const controller = useChatSendController(room, {
    ...options,
    fieldRef,
    captionRef,
    onAvatarTap(avatar) {
      if (!isTapByMistake()) options.onAvatarTap(avatar)
    },
    slot: {
      async waitAccessoryClosed() {
        // Vue has to apply the closed state to the DOM first; otherwise the clip would be examined
        // while it still looks open.
        await nextTick()
        await waitAccessoryClipClosed(() => accessoryClip(stackRef.value))
      },
    },
  })
  const { inputText, plusPanelOpen, stickerPanelOpen } = controller
  const { syncHeight } = useTextareaAutosize(inputText, fieldRef, FIELD_HEIGHT)

  const keyboard = useRoomKeyboard({
    platform,
    fieldRef,
    listRef,
    tail,
    closeComposerAccessory: controller.closeComposerAccessory,
    // taps is created further down and itself needs the keyboard. The arrow reads it at call time,
    // so this must not be called before setup has finished.
    isDismissing: () => taps.isDismissing(),
    syncFieldHeight: syncHeight,
  })
  const { effectiveKeyboardInset } = keyboard
  const drawer = usePlusDrawer(room, {
    stackRef,
    effectiveKeyboardInset,
    plusPanelOpen,
    onHeightChange() {
      // slot is also declared later. The list scrolls only if measuring the stack returns a truthy
      // result.
      if (slot.measureComposerStack()) tail.requestTailScroll('small-command:panel-height')
    },
  })
  const slot = useAccessorySlot({
    platform,
    stackRef,
    keyboard,
    tail,
    plusPanelOpen,
    stickerPanelOpen,
    snapshot,
    onPlusClosed: drawer.onPlusClosed,
  })
  const taps = useOutsideTaps(room, {
    platform,
    fieldRef,
    isPanelOpen: slot.isOpen,
    plusPanelOpen,
    plusDrawerMode: drawer.plusDrawerMode,
    smallCommandPanelRef: drawer.smallCommandPanelRef,
    keyboard: () => keyboard,
    dismissComposer: controller.dismissComposer,
    cancelPendingAvatarSingleTap: controller.cancelPendingAvatarSingleTap,
    log: (event) => logComposerLayout(event, snapshot()),
  })

  // Applies to the Android input method only; elsewhere a tap counts at once. If the chat was
  // entered at 1000 ms, a tap at 1399 is ignored, and one at 1400 counts unless the keyboard is up
  // or just being sent away.
  function isTapByMistake(): boolean {
    return (
      platform.isAndroidIme &&
      (Date.now() - enteredAt < ENTRY_GUARD_MS || taps.isDismissing() || keyboard.isUp())
    )
  }

  // Measures the layout for the log. With the list ending at 600 and the stack starting at 612,
  // gap is 12; a negative gap means that they overlap. Values that need an element stay empty
  // while it is not mounted.
  function snapshot(): ComposerSnapshot {
    const stack = stackRef.value?.getBoundingClientRect()
    const list = listRef.value?.getBoundingClientRect()
    return {
      gap: stack && list && Math.round(stack.top - list.bottom),
      h: slot.composerStackHeight.value ?? undefined,
      rectH: stack && Math.round(stack.height),
      clip: accessoryClipHeight(stackRef.value),
      kb: effectiveKeyboardInset.value,
      phase: slot.accessoryPhase.value,
    }
  }

  // The DOM field can be ahead of inputText, as with Vue's v-model while an input method is still
  // composing. Does nothing before the field is mounted.
  function copyFieldValue(): void {
    if (fieldRef.value) inputText.value = fieldRef.value.value
  }
  const isMirrorOn = useInputMirror(platform, fieldRef, copyFieldValue)

  function send(): void {
    // Without the copy, the last letters of an unfinished composition could stay behind. If the
    // field has no focus and the mirror is off, inputText is taken as it is.
    if (isMirrorOn.value || document.activeElement === fieldRef.value) copyFieldValue()
    controller.onSend()
  }

  // A locked tap is logged and dropped, not queued. Otherwise the controller decides whether the
  // tap opens or closes the panel.
  function togglePanel(panel: 'plus' | 'sticker', via?: string): void {
    if (areTogglesLocked()) {
      logComposerLayout('action:toggle-suppressed', snapshot(), { target: panel, via })
      return
    }
    // Runs only when no panel is open and before the click is handled, because opening a panel
    // closes the keyboard whose place is to be remembered.
    if (!slot.isOpen.value) slot.rememberKeyboardFill()
    if (panel === 'plus') controller.onPlusClick()
    else controller.onStickerClick()
  }
  // A slot that is still closing locks the toggles as well, so a quick second tap can not reopen a
  // panel halfway.
  const areTogglesLocked = () => taps.areTogglesLocked() || slot.isClosing.value

  watch(keyboard.shouldCompressWebChrome, async (isUp) => {
    // The stack is measured after the DOM has changed. When the keyboard goes, the field's height
    // is corrected before the list scrolls to its settled end.
    await nextTick()
    slot.measureComposerStack()
    if (isUp) return tail.requestTailScroll('web-keyboard-visible')
    syncHeight()
    tail.requestTailScrollSettled('composer:keyboard-hidden')
  })
  // Whoever writes wants to see it.
  watch(room.temps, (temps, before) => {
    // A list that grew and ends in a pending bubble means a new send; a removed bubble or a failed
    // one at the end leaves the scroll position alone. The watcher is not deep, so it relies on
    // temps being replaced by a new array.
    if (temps.length > before.length && temps.at(-1)?.status === 'pending') tail.followingTail.value = true
  })
  watch(room.conversationId, () => (enteredAt = Date.now()))
  // A chat that becomes read-only loses its draft, panels and recording first, and then the
  // composer is dismissed.
  watch(room.isReadOnly, (isReadOnly) => {
    if (!isReadOnly) return
    controller.resetComposerUi()
    controller.dismissComposer()
  })
  /** For the room's root; the list ends where the composer begins. */
  const layoutVars = computed(() => {
    // With an inset of 300 the variable is 300px, but 0px while the slot fills the keyboard's
    // place. A height not yet measured is left out, so no wrong value such as 0px is set.
    const { composerStackHeight: height, isKeyboardFill } = slot
    return {
      '--wechat-keyboard-inset': `${isKeyboardFill.value ? 0 : effectiveKeyboardInset.value}px`,
      ...(height.value !== null && { '--wechat-composer-stack-height': `${height.value}px` }),
    }
  })
  // Before the next picture is drawn: nothing jumps while the keyboard or a panel moves.
  watch(layoutVars, async () => {
    // The variables must have reached the DOM, or the scroll would aim at the end of the old
    // layout.
    await nextTick()
    if (tail.followingTail.value) tail.scrollToTail('composer:layout')
  })
  if (isComposerLogEnabled()) logComposerLayout('log:enabled', {}, { nativeShell: platform.nativeShell })

  // The spread also carries the controller's onSend, which does not copy the field first; send
  // does.
  return {
    ...controller,
    platform,
    keyboard,
    slot,
    drawer,
    stackRef,
    fieldRef,
    captionRef,
    isMirrorOn,
    copyFieldValue,
    send,
    togglePanel,
    onOutsidePointer: taps.onOutsidePointer,
    onComposerStackPointerDown: taps.onComposerStackPointerDown,
    layoutVars,
    stickerPanelRef: useStickerReturn(() => controller.openComposerAccessory('sticker'), tail),
  }
}

export type RoomComposer = ReturnType<typeof useRoomComposer>
