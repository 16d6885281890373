/*
 * Computes new cover layouts and leaves the given ones unchanged. Placing an item replaces what
 * held the slot, while moving one swaps it with the occupant. Moves and title placements then go
 * through normalization, which relocates items that the title would cover. Occupancy comes from
 * `coverItemAtSlot`, so a slot under the title counts as taken even if no item is stored there.
 */
import { COVER_SLOTS, type CollectCoverItem, type CoverSlot } from '../data/collect-records'
import { coverItemAtSlot, titleSpanSlots } from './cover-slots'

type Layout = readonly CollectCoverItem[]

export function defaultCoverLayout(): CollectCoverItem[] {
  return [{ id: 'title', kind: 'title', slot: 'center', rotation: 0, variant: 'tape', colorHex: null }]
}

/** Where an editor begins. */
export function firstFreeCoverSlot(layout: Layout): CoverSlot {
  const free = COVER_SLOTS.find((slot) => !coverItemAtSlot(layout, slot))
  // With every slot covered, the choice falls to the title's slot, then the first item's.
  return free ?? (titleOf(layout) ?? layout[0])?.slot ?? 'center'
}

/** The layout, with what lies under the name label moved out of its way. */
export function normalizeCoverLayout(layout: Layout): CollectCoverItem[] {
  const title = titleOf(layout)
  if (!title) return layout.map((item) => ({ ...item }))
  const span = titleSpanSlots(title.slot)
  // Holds the slots that a displaced item may not take; each new home is added, so two displaced
  // items never share one.
  const taken = new Set([
    title.slot,
    ...layout.map(({ slot }) => slot).filter((slot) => !span.includes(slot)),
  ])
  return layout.map((item) => {
    if (item === title || !span.includes(item.slot)) return { ...item }
    // When nothing outside the span is free, the item stays under the title.
    const slot = COVER_SLOTS.find((each) => !span.includes(each) && !taken.has(each)) ?? item.slot
    taken.add(slot)
    return { ...item, slot }
  })
}

/** Puts an item into the slot, in place of what was there. */
export function placeCoverItem(layout: Layout, slot: CoverSlot, item: CollectCoverItem): CollectCoverItem[] {
  const occupant = coverItemAtSlot(layout, slot)
  const placed = { ...item, slot }
  if (item.kind === 'title') {
    const others = layout.filter((each) => each.kind !== 'title' && each !== occupant)
    const span = titleSpanSlots(slot)
    // Normalizing may leave items under the title for lack of room; here they are dropped.
    return normalizeCoverLayout([...others, placed]).filter(
      (each) => each.kind === 'title' || !span.includes(each.slot),
    )
  }
  const isCovered = (each: CollectCoverItem) =>
    each.kind === 'title' && titleSpanSlots(each.slot).includes(slot)
  return [...layout.filter((each) => each !== occupant && each.slot !== slot && !isCovered(each)), placed]
}

/** The same list when nothing changes. What lay in the slot takes the item's place. */
export function moveCoverItem<Given extends Layout>(
  layout: Given,
  itemId: string,
  slot: CoverSlot,
): Given | CollectCoverItem[] {
  const item = layout.find(({ id }) => id === itemId)
  const occupant = coverItemAtSlot(layout, slot)
  // A title moved within its own span can find itself as the occupant, which also counts as no
  // change.
  if (!item || item.slot === slot || occupant === item) return layout
  return normalizeCoverLayout(
    layout.map((each) => {
      if (each === item) return { ...each, slot }
      return each === occupant ? { ...each, slot: item.slot } : each
    }),
  )
}

const titleOf = (layout: Layout) => layout.find(({ kind }) => kind === 'title')
