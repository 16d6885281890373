import type { Ref } from 'vue'

const ROWS = '[data-message-id]'

/**
 * Keeps the message that is being read where it is, whatever comes or grows above it: older messages, photos,
 * translations.
 */
export function useHeldView(
  listRef: Readonly<Ref<HTMLElement | null>>,
  columnRef: Readonly<Ref<HTMLElement | null>>,
) {
  /** Its place in the column, which scrolling doesn't change. */
  let held: { row: Element; top: number } | null = null

  const topIn = (column: Element, row: Element) =>
    row.getBoundingClientRect().top - column.getBoundingClientRect().top

  function rowInView(list: Element, column: Element): Element | null {
    const edge = list.getBoundingClientRect().top
    const rows = [...column.querySelectorAll(ROWS)]
    return rows.find((row) => row.getBoundingClientRect().top >= edge) ?? rows.at(-1) ?? null
  }

  /** Makes up for what has changed above the message, then takes note of the one that is read now. */
  function hold(): void {
    const [list, column] = [listRef.value, columnRef.value]
    if (!list || !column) return
    const shift = held?.row.isConnected ? topIn(column, held.row) - held.top : 0
    if (Math.abs(shift) >= 1) list.scrollTop += shift
    note()
  }

  function note(): void {
    const [list, column] = [listRef.value, columnRef.value]
    const row = list && column && rowInView(list, column)
    held = row ? { row, top: topIn(column, row) } : null
  }

  return { hold, note }
}
