/*
 * Decides what a touch does to an open keyboard or panel. Touches on the page and touches on the
 * composer have a handler each, and both may end in dismissing the panel. They share three time
 * marks on the `performance.now()` clock: one joins the events of a single tap, the other two tell
 * callers to hold back the keyboard or the toggles for a while. All begin at -Infinity, so nothing
 * is held back at first.
 */
import { nextTick, type Ref } from 'vue'
import {
  blurActiveEditable,
  dismissKeyboardIn,
  isEditableElement,
} from '@/ui/input/use-keyboard-dismiss-on-tap'
import type { RoomConversation } from '../contracts'
import type { RoomPlatform } from '../room-platform'
import type { RoomKeyboard } from '../use-room-keyboard'
import type { SmallCommandPanel } from './use-plus-drawer'

/** One touch arrives as several events, and a nervous finger as several touches. */
const ONE_TAP_MS = 280
const DISMISS_GUARD_MS = 560
const TOGGLE_GUARD_MS = 450

const AVATAR = '.chat-block-avatar'
const STACK = '.chat-composer-stack'
const FIELD = '.chat-input-box--textarea'
const COMMAND_PANEL = '.wechat-memory-suppression-panel'
const PLUS_DRAWER = '.chat-plus-drawer'
const INTERACTIVE =
  'button, textarea, input, a, [role="button"], .chat-plus-grid, .chat-plus-item, .wechat-sticker-panel, .wechat-sticker-tab, .wechat-sticker-item, .wechat-sticker-pack-toolbar, .wechat-sticker-pack-toolbar__icon'

export interface OutsideTapOptions {
  platform: RoomPlatform
  fieldRef: Readonly<Ref<HTMLElement | null>>
  isPanelOpen: Readonly<Ref<boolean>>
  plusPanelOpen: Readonly<Ref<boolean>>
  plusDrawerMode: Readonly<Ref<'grid' | 'panel'>>
  smallCommandPanelRef: Readonly<Ref<SmallCommandPanel | null>>
  keyboard: () => Pick<RoomKeyboard, 'isUp'>
  dismissComposer(): void
  cancelPendingAvatarSingleTap(): void
  log(event: string): void
}

/** A tap beside the composer sends its keyboard or panel away, and nothing that follows brings it back. */
export function useOutsideTaps(room: RoomConversation, options: OutsideTapOptions) {
  const { platform, isPanelOpen, plusPanelOpen, plusDrawerMode, smallCommandPanelRef } = options
  let lastTapAt = -Infinity
  let dismissingUntil = -Infinity
  let togglesLockedUntil = -Infinity

  const isCommandPanel = () => plusPanelOpen.value && plusDrawerMode.value === 'panel'

  function dismissPanel(): void {
    if (isCommandPanel()) smallCommandPanelRef.value?.dismissKeyboard()
    options.log('dismiss:outside')
    // A panel dismissed at 1000 ms keeps the toggles locked until 1450 ms, so a click from the
    // same tap needn't open it again.
    togglesLockedUntil = performance.now() + TOGGLE_GUARD_MS
    options.dismissComposer()
  }

  function dismissAndroidKeyboard(): void {
    dismissingUntil = performance.now() + DISMISS_GUARD_MS
    options.cancelPendingAvatarSingleTap()
    dismissKeyboardIn()
  }

  function onOutsidePointer(event: PointerEvent | TouchEvent): void {
    const target = event.target
    if (room.isReadOnly.value || !(target instanceof Element)) return
    // Gestures with several fingers are no taps.
    if ('touches' in event && event.touches.length > 1) return
    // After a dismissal at 1000 ms, events before 1280 ms are dropped. Only dismissals set the
    // mark, so a touch that did nothing doesn't delay the next one.
    if (target.closest(AVATAR) || performance.now() - lastTapAt < ONE_TAP_MS) return
    if (isPanelOpen.value) {
      // Touches within the composer are left to `onComposerStackPointerDown`.
      if (target.closest(STACK)) return
      lastTapAt = performance.now()
      dismissPanel()
    } else if (platform.isAndroidIme) {
      // Either sign is enough: the reported keyboard state or a focused field.
      const isKeyboardUp = options.keyboard().isUp() || isEditableElement(document.activeElement)
      if (isEditableElement(target) || !isKeyboardUp) return
      lastTapAt = performance.now()
      // Reached on other platforms with no panel open; the touch events of the same tap are passed
      // over.
      dismissAndroidKeyboard()
    } else if (event.type.startsWith('pointer')) blurActiveEditable(event)
  }

  function onComposerStackPointerDown({ target }: PointerEvent): void {
    if (!(target instanceof Element)) return
    const isWriting = isEditableElement(target) || target.closest('.chat-input-box, .chat-mode-toggle')
    // Whoever touches the field or the mode toggle wants to write, so the guard ends before its
    // 560 ms are over.
    if (platform.isAndroidIme && isWriting) dismissingUntil = -Infinity
    if (!isPanelOpen.value) return
    // The command panel stays open here: a touch inside it is left alone, one elsewhere on the
    // composer only sends its keyboard away, and one on the field then moves the focus there.
    if (isCommandPanel()) {
      if (target.closest(COMMAND_PANEL)) return
      smallCommandPanelRef.value?.dismissKeyboard()
      if (target.closest(FIELD)) void nextTick(() => options.fieldRef.value?.focus())
      return
    }
    const isInDrawer = plusPanelOpen.value && target.closest(PLUS_DRAWER)
    // Gaps between the drawer's items count as part of the drawer; other empty spots of the
    // composer dismiss the panel.
    if (!target.closest(INTERACTIVE) && !isInDrawer) dismissPanel()
  }

  return {
    onOutsidePointer,
    onComposerStackPointerDown,
    /** Android only: the user has just sent the keyboard away. */
    isDismissing: () => platform.isAndroidIme && performance.now() < dismissingUntil,
    areTogglesLocked: () => performance.now() < togglesLockedUntil,
  }
}
