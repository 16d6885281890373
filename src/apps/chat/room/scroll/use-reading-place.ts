import type { Ref } from 'vue'

const ROWS = '[data-message-id]'

interface HeldRow {
  id: string
  /** Its place in the column, which scrolling doesn't change. */
  top: number
}

/**
 * Where the reader is, when not at the end: the messages on the screen and where they stand there. They stay,
 * whatever comes, grows or goes above and below them.
 */
export function useReadingPlace(
  listRef: Readonly<Ref<HTMLElement | null>>,
  columnRef: Readonly<Ref<HTMLElement | null>>,
) {
  /** The first one holds the place; when it goes, the next does. */
  let held: HeldRow[] = []

  const topIn = (column: Element, row: Element) =>
    row.getBoundingClientRect().top - column.getBoundingClientRect().top

  function rowsOnScreen(list: Element, column: Element): HTMLElement[] {
    const view = list.getBoundingClientRect()
    const rows = [...column.querySelectorAll<HTMLElement>(ROWS)].filter((row) => {
      const { top, bottom } = row.getBoundingClientRect()
      return bottom > view.top && top < view.bottom
    })
    const whole = rows.filter((row) => row.getBoundingClientRect().top >= view.top)
    return whole.length ? whole : rows
  }

  /** Takes note of what is read now. A message that held the place goes on for as long as it is seen. */
  function note(): void {
    const [list, column] = [listRef.value, columnRef.value]
    if (!list?.clientHeight || !column) return
    const holder = held[0]?.id
    const rows = rowsOnScreen(list, column).map((row) => ({
      id: row.dataset.messageId!,
      top: topIn(column, row),
    }))
    held = [...rows.filter(({ id }) => id === holder), ...rows.filter(({ id }) => id !== holder)]
  }

  return {
    note,
    /** Makes up for what has changed above the place since it was noted. */
    restore(): void {
      const [list, column] = [listRef.value, columnRef.value]
      if (!list?.clientHeight || !column) return
      for (const { id, top } of held) {
        const row = column.querySelector(`[data-message-id="${CSS.escape(id)}"]`)
        if (!row) continue
        const shift = topIn(column, row) - top
        if (Math.abs(shift) >= 0.5) list.scrollTop += shift
        break
      }
      note()
    },
    /** From now on this message holds the place. */
    holdAt(row: HTMLElement): void {
      held = [{ id: row.dataset.messageId!, top: 0 }]
      note()
    },
    ids: (): string[] => held.map(({ id }) => id),
    forget: () => void (held = []),
  }
}

export type ReadingPlace = ReturnType<typeof useReadingPlace>
