/*
 * Lays widgets and apps out in a grid four cells wide. `layoutDesktopSlots` places the widgets
 * first, at cells that depend on their size and the number of apps, then lets the apps flow in
 * order into the cells left over and fills the rest with empty slots. `slotPlace` turns a slot
 * into CSS grid lines with the same `widgetGridSpan` that reserved its cells, so a widget is drawn
 * exactly over what it covers.
 */
import type { StyledAppEntry } from '@/ui/icons/use-app-icon-styling'
import type { HomeWidgetItem, HomeWidgetSize } from './home-widgets'

const COLUMNS = 4
const LEAST_CELLS = 16

/** One cell of a screen's grid, counted row by row. */
export type DesktopSlot =
  | { kind: 'app'; key: string; index: number; item: StyledAppEntry }
  | { kind: 'widget'; key: string; index: number; item: HomeWidgetItem }
  | { kind: 'covered' | 'empty'; key: string; index: number }

interface GridSpan {
  columns: number
  rows: number
}

export function widgetGridSpan(size: HomeWidgetSize): GridSpan {
  // The names don't give the height: '1x1' is one column by two rows, '2x1' two columns by one
  // row, and '2x2' two by two.
  return { columns: size === '1x1' ? 1 : 2, rows: size === '2x1' ? 1 : 2 }
}

/** Beside many apps a widget stands on the right; below few it starts the next row. */
function widgetAnchorCell(appCount: number, size: HomeWidgetSize): number {
  // With up to three apps it follows them in the first row; from four on it starts the second row
  // at cell 4.
  if (size === '1x1') return Math.min(appCount, 4)
  if (appCount < 5) return 4
  // From five apps on, a '2x2' takes cells 2, 3, 6 and 7, and a '2x1' cells 6 and 7.
  return size === '2x2' ? 2 : 6
}

export function layoutDesktopSlots(apps: StyledAppEntry[], widgets: HomeWidgetItem[]): DesktopSlot[] {
  const slots: DesktopSlot[] = []
  const occupied = new Set<number>()
  for (const item of widgets) {
    const anchor = widgetAnchorCell(apps.length, item.size)
    for (const index of cellsFrom(anchor, widgetGridSpan(item.size))) {
      // Where two widgets claim the same cell, the later one wins.
      slots[index] =
        index === anchor
          ? { kind: 'widget', key: item.key, index, item }
          : { kind: 'covered', key: `${item.key}:covered:${index}`, index }
      occupied.add(index)
    }
  }
  const waiting = [...apps]
  // A cell claimed twice counts once, as `occupied` is a set. Six apps and a '2x2' give max(16, 8,
  // 10) = 16; twenty apps alone give 20.
  const cellCount = Math.max(LEAST_CELLS, slots.length, apps.length + occupied.size)
  for (let index = 0; index < cellCount || waiting.length > 0; index++) {
    if (slots[index]) continue
    const item = waiting.shift()
    slots[index] = item
      ? { kind: 'app', key: `app:${item.appId}`, index, item }
      : { kind: 'empty', key: `empty:${index}`, index }
  }
  return slots
}

function cellsFrom(anchor: number, { columns, rows }: GridSpan): number[] {
  // From anchor 2 a span of two by two gives 2, 3, 6 and 7. Nothing here stops a span at the right
  // edge, so the anchor must leave room for its columns.
  return Array.from(
    { length: columns * rows },
    (_, cell) => anchor + COLUMNS * Math.floor(cell / columns) + (cell % columns),
  )
}

/** Where a slot stands in the grid. */
export function slotPlace(slot: DesktopSlot): { gridColumn: string; gridRow: string } {
  const { columns, rows } = slot.kind === 'widget' ? widgetGridSpan(slot.item.size) : { columns: 1, rows: 1 }
  // CSS grid lines count from 1: index 6 stands in column 3 of row 2.
  return {
    gridColumn: `${(slot.index % COLUMNS) + 1} / span ${columns}`,
    gridRow: `${Math.floor(slot.index / COLUMNS) + 1} / span ${rows}`,
  }
}
