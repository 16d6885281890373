/** Further than this the finger has dragged, longer than this it has pressed. */
const TAP_SLOP_PX = 8
const TAP_MS = 350
const OTHER_TARGETS = 'button, a, input, textarea, select, [role="button"], .letter-reply'

/** Tells a tap on the paper from everything else that fingers do there. */
export function useImmersiveTap(toggle: () => void) {
  let start: { x: number; y: number; at: number } | null = null

  return {
    pointerdown({ clientX: x, clientY: y, isPrimary, timeStamp: at }: PointerEvent): void {
      start = isPrimary ? { x, y, at } : null
    },
    pointercancel(): void {
      start = null
    },
    click({ target, clientX, clientY, detail, timeStamp }: MouseEvent): void {
      const from = start
      start = null
      if (!from || detail > 1 || !(target instanceof Element)) return
      if (!target.closest('.letter-paper') || target.closest(OTHER_TARGETS)) return
      if (Math.hypot(clientX - from.x, clientY - from.y) > TAP_SLOP_PX || timeStamp - from.at > TAP_MS) return
      if (!getSelection()?.isCollapsed && getSelection()?.toString()) return
      toggle()
    },
  }
}
