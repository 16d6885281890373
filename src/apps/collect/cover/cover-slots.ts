import { COVER_SLOTS, type CollectCoverItem, type CoverSlot, type CoverStyle } from '../data/collect-records'

/** Percent of the cover: the box's centre and its width. */
const COLUMNS = {
  left: { left: 19, width: 27 },
  center: { left: 49, width: 30 },
  right: { left: 77, width: 25 },
}
const ROWS = {
  top: { top: 9, height: 24 },
  middle: { top: 37, height: 30 },
  bottom: { top: 71, height: 23 },
}
const TITLE_CENTERS = { left: 34, center: 50, right: 66 }

type Column = keyof typeof COLUMNS
type Row = keyof typeof ROWS

const LABELS = ['左上', '上方', '右上', '左侧', '中间', '右侧', '左下', '下方', '右下']

/** Each slot with what a screen reader calls it. */
export const COLLECT_COVER_SLOTS = COVER_SLOTS.map((id, index) => ({ id, label: LABELS[index] ?? '' }))

function placeOf(slot: CoverSlot): { row: Row; column: Column } {
  if (slot === 'center') return { row: 'middle', column: 'center' }
  const [row, column] = slot.split('-') as [Row, Column]
  return { row, column }
}

/** The name label reaches over its neighbours. */
export function titleSpanSlots(slot: CoverSlot): CoverSlot[] {
  const { row, column } = placeOf(slot)
  return COVER_SLOTS.filter((each) => {
    const other = placeOf(each)
    return other.row === row && (column === 'center' || other.column === column || other.column === 'center')
  })
}

export function coverSlotStyle(style: CoverStyle, slot: CoverSlot): Record<string, string> {
  const { row, column } = placeOf(slot)
  const { left, width } = COLUMNS[column]
  // The coils take room at the left, the band at the right.
  const shift = style === 'spiral' ? 4 : style === 'elastic' && column === 'right' ? -5 : 0
  return boxStyle(left + shift, width - (style === 'spiral' ? 2 : 0), row)
}

export function coverTitleSlotStyle(style: CoverStyle, slot: CoverSlot): Record<string, string> {
  const { row, column } = placeOf(slot)
  const isSpiral = style === 'spiral'
  return boxStyle(TITLE_CENTERS[column] + (isSpiral ? 3 : 0), isSpiral ? 50 : 55, row)
}

/** What lies in the slot, or the name label that covers it. */
export function coverItemAtSlot(
  layout: readonly CollectCoverItem[],
  slot: CoverSlot,
): CollectCoverItem | undefined {
  return (
    layout.find((item) => item.slot === slot) ??
    layout.find((item) => item.kind === 'title' && titleSpanSlots(item.slot).includes(slot))
  )
}

function boxStyle(left: number, width: number, row: Row): Record<string, string> {
  const { top, height } = ROWS[row]
  return {
    '--slot-left': `${left}%`,
    '--slot-top': `${top}%`,
    '--slot-width': `${width}%`,
    '--slot-height': `${height}%`,
  }
}
