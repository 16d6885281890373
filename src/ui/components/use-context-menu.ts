/*
 * Decides which pointer, key and click events on an open menu choose an action. A touch chooses on
 * release, while the mouse, the keyboard and screen readers choose through the click; both ways
 * end in activate. The state lives in the closure of one menu and is reset whenever it opens or
 * closes.
 */
import { onBeforeUnmount, ref, watch } from 'vue'
import type { Ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { GHOST_CLICK_MS, swallowGhostClick } from './swallow-ghost-click'

export interface CwContextMenuAction {
  key: string
  label: string
  /** A glyph's name without prefix. */
  icon?: string
  danger?: boolean
  disabled?: boolean
}

const SAME_TAP_MS = 400

export interface ContextMenu {
  pressedKey: Readonly<Ref<string | null>>
  touch: () => void
  mouseDown: () => void
  press: (action: CwContextMenuAction, event: PointerEvent) => void
  release: (action: CwContextMenuAction, event: PointerEvent) => void
  unpress: (action: CwContextMenuAction) => void
  arm: (action: CwContextMenuAction, event: KeyboardEvent) => void
  click: (action: CwContextMenuAction, event: MouseEvent) => void
  pressBackdrop: (event: PointerEvent) => void
  clickBackdrop: () => void
  moveFocus: (event: KeyboardEvent) => void
}

/** What of a menu's presses counts: never the release of the long press that opened it, and each tap once. */
export function useContextMenu(
  props: { readonly open: boolean },
  choose: (key: string) => void,
  close: () => void,
): ContextMenu {
  const pressedKey = ref<string | null>(null)
  let wasTouched = false
  let armedKey: string | null = null
  let last: { key: string; at: number } | null = null
  let openedAt = 0
  let stopSwallowing: (() => void) | undefined

  watch(
    () => props.open,
    (open) => {
      // Without the reset, a key pressed or armed in one opening could choose something in the
      // next. Running immediately also sets openedAt for a menu that is mounted open.
      pressedKey.value = armedKey = last = null
      wasTouched = false
      if (open) openedAt = performance.now()
    },
    { immediate: true },
  )
  // The click listener sits on the document and would otherwise outlast the menu.
  onBeforeUnmount(() => stopSwallowing?.())

  const hasPointerEvents = (): boolean => 'PointerEvent' in window
  const swallow = (pointerId?: number): void => void (stopSwallowing = swallowGhostClick(pointerId))

  function activate(action: CwContextMenuAction, pointerId?: number): void {
    const now = performance.now()
    // A touch can arrive twice, as release and as click. With a release at 1000 ms, a click on the
    // same key at 1300 is dropped and one at 1400 counts.
    if (action.disabled || (last?.key === action.key && now - last.at < SAME_TAP_MS)) return
    last = { key: action.key, at: now }
    pressedKey.value = null
    // Only a release passes a pointer's id. When the click itself chose, there is no later click
    // to swallow.
    const platform = pointerId === undefined ? null : detectPlatformRuntime().platform
    // Here the listener is in place before choose runs and takes just this pointer's click; on
    // Android it is set afterwards and takes the next click of any pointer.
    if (platform && platform !== 'android') swallow(pointerId)
    choose(action.key)
    if (platform === 'android') swallow()
    close()
  }

  return {
    pressedKey,
    touch: () => void (wasTouched = true),
    // Where pointer events exist this changes nothing; elsewhere a mouse press counts as the touch
    // that makes the next click valid.
    mouseDown: () => void (wasTouched ||= !hasPointerEvents()),
    press: (action, event) => {
      if (event.button === 0) pressedKey.value = action.key
    },
    release: (action, event) => {
      // The key must have been pressed in this menu, on this item. A mouse release is left to its
      // click, which follows anyway.
      if (pressedKey.value !== action.key || event.button !== 0 || event.pointerType === 'mouse') return
      activate(action, event.pointerId)
    },
    unpress: (action) => {
      // Compared first, so that leaving one item doesn't clear a press that has meanwhile begun on
      // another.
      if (pressedKey.value === action.key) pressedKey.value = null
    },
    arm: (action, event) => {
      // A key still held down from before keeps repeating, and those repeats must not arm an item.
      if (event.repeat || action.disabled) return
      if (['Enter', ' ', 'Spacebar'].includes(event.key)) armedKey = action.key
    },
    click: (action, event) => {
      // A click without a press comes from a screen reader.
      const isMeant = wasTouched || armedKey === action.key || event.detail === 0
      // An armed key is good for one click, whether or not it was on the same item.
      armedKey = null
      if (isMeant) activate(action)
    },
    pressBackdrop: (event) => {
      if (event.button !== 0) return
      // The press closes the menu before its click is sent, so that click has to be caught or it
      // would land on the page below.
      swallow()
      close()
    },
    clickBackdrop: () => {
      // With pointer events the press has already closed the menu. Without them, a click within
      // 450 ms of opening may still belong to the gesture that opened it.
      if (!hasPointerEvents() && performance.now() - openedAt >= GHOST_CLICK_MS) close()
    },
    moveFocus,
  }
}

/**
 * The position is -1 while no item has the focus. With three items, ArrowDown then gives 0 and
 * ArrowUp gives 2, the same as wrapping round from the ends.
 */
const STEPS: Record<string, (at: number, count: number) => number> = {
  ArrowDown: (at, count) => (at + 1) % count,
  ArrowUp: (at, count) => (at < 1 ? count : at) - 1,
  Home: () => 0,
  End: (_at, count) => count - 1,
}

function moveFocus(event: KeyboardEvent): void {
  const step = STEPS[event.key]
  const menu = event.currentTarget as HTMLElement
  const items = [...menu.querySelectorAll<HTMLElement>('[role="menuitem"]:not(:disabled)')]
  // Leaving before preventDefault keeps other keys, such as Tab and Enter, working as usual.
  if (!step || !items.length) return
  event.preventDefault()
  items[step(items.indexOf(document.activeElement as HTMLElement), items.length)]?.focus()
}
