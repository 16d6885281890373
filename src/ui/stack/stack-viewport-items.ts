import type { TransitionDirection } from '@/shell/navigation/route-stack'

/** One page to show. The viewport needs only its key; the rest is for whoever draws it. */
export interface StackFrame {
  key: string
}

export interface StackViewportItem<F extends StackFrame> {
  frame: F
  role: 'base' | 'enter' | 'leave' | 'parked'
  direction: TransitionDirection
}

const FORWARD: readonly TransitionDirection[] = ['app-open', 'slide-forward', 'sheet-forward']
const BACKWARD: readonly TransitionDirection[] = ['app-close', 'slide-backward', 'sheet-backward']

/** The two pages that move when `frames` takes the place of a list with `oldTop` on top; null when none moves. */
export function movingItems<F extends StackFrame>(
  frames: readonly F[],
  oldTop: F | undefined,
  direction: TransitionDirection,
): StackViewportItem<F>[] | null {
  const newTop = frames.at(-1)
  if (!newTop || !oldTop || newTop.key === oldTop.key) return null
  if (BACKWARD.includes(direction)) {
    return [
      { frame: newTop, role: 'base', direction },
      { frame: oldTop, role: 'leave', direction },
    ]
  }
  if (!FORWARD.includes(direction)) return null
  return [
    { frame: oldTop, role: 'base', direction },
    { frame: newTop, role: 'enter', direction },
  ]
}

/** At rest only the top page and the one below it are drawn. */
export function settledItems<F extends StackFrame>(frames: readonly F[]): StackViewportItem<F>[] {
  return frames.slice(-2).map((frame) => ({ frame, role: 'base', direction: 'none' }))
}

/** Puts the other pages before those that are drawn, so that they keep their state out of sight. */
export function withParkedItems<F extends StackFrame>(
  items: StackViewportItem<F>[],
  frames: readonly F[],
): StackViewportItem<F>[] {
  const drawn = new Set(items.map(({ frame }) => frame.key))
  const parked = frames.filter(({ key }) => !drawn.has(key))
  return [
    ...parked.map((frame) => ({ frame, role: 'parked' as const, direction: 'none' as const })),
    ...items,
  ]
}
