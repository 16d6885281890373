/*
 * Orders and merges a list in which active memories stand before forgotten ones, and stores the
 * chosen sort for each user. The list functions build new arrays and leave their input untouched,
 * so a caller can simply replace the one it holds.
 */
import type { MemoryPoint, MemorySort } from '@/characters/data/memory-point'
import { getSessionUserId } from '@/core/session/access'
import { LocalStorageAdapter } from '@/platform/storage'

export interface ListedMemory extends MemoryPoint {
  isForgotten: boolean
}

/** What the editor hands back after a change. */
export interface MemoryListPatch {
  id: string
  contentZh: string
  importance: number
  tag?: string
}

/**
 * Its keys also decide which stored sorts are valid.
 */
export const MEMORY_SORTS: Record<MemorySort, string> = {
  created: '创建优先',
  updated: '最近优先',
  importance: '重要优先',
}

/**
 * A missing or unreadable date parses to NaN, which would upset the comparisons; as 0 it sorts
 * like 1970.
 */
const timeOf = (text: string | undefined): number => Date.parse(text ?? '') || 0
const byCreation = (a: MemoryPoint, b: MemoryPoint) => timeOf(b.createdAt) - timeOf(a.createdAt)

const ORDERS: Record<MemorySort, (a: MemoryPoint, b: MemoryPoint) => number> = {
  created: byCreation,
  // A memory without an update counts by its creation; equal times give 0, and `||` then falls
  // back to creation order.
  updated: (a, b) =>
    timeOf(b.updatedAt ?? b.createdAt) - timeOf(a.updatedAt ?? a.createdAt) || byCreation(a, b),
  importance: (a, b) => b.importance - a.importance || byCreation(a, b),
}

export const asActive = (point: MemoryPoint): ListedMemory => ({ ...point, isForgotten: false })
export const asForgotten = (point: MemoryPoint): ListedMemory => ({ ...point, isForgotten: true })

export const sortActiveMemories = (points: readonly MemoryPoint[], sort: MemorySort): ListedMemory[] =>
  points.map(asActive).sort(ORDERS[sort])

/** The active memories in their order, then the forgotten ones as they were. */
export function withSortedActive(
  list: readonly ListedMemory[],
  sort: MemorySort,
  first?: ListedMemory,
): ListedMemory[] {
  // `first` is left out of both parts by its id, so it appears once even when the list still holds
  // an older copy.
  const active = list.filter(({ id, isForgotten }) => !isForgotten && id !== first?.id)
  const forgotten = list.filter(({ id, isForgotten }) => isForgotten && id !== first?.id)
  return [...(first ? [first] : []), ...sortActiveMemories(active, sort), ...forgotten]
}

/**
 * Pages are asked for by offset, so a change on the server can make one repeat entries already
 * listed. Doubles within `found` itself stay.
 */
export const withoutKnown = (found: ListedMemory[], list: readonly ListedMemory[]): ListedMemory[] =>
  found.filter(({ id }) => !list.some((known) => known.id === id))

const SORT_KEY = 'corvane_character_memory_sort_v1'
const storage = new LocalStorageAdapter()

export function storedMemorySort(): MemorySort {
  const userId = getSessionUserId()
  try {
    // Without a user nothing is read, and the sort is 'created'; an unknown stored text ends the
    // same way.
    const stored = userId ? storage.getItem(`${SORT_KEY}:${userId}`) : null
    return stored && stored in MEMORY_SORTS ? (stored as MemorySort) : 'created'
  } catch {
    return 'created'
  }
}

export function storeMemorySort(sort: MemorySort): void {
  const userId = getSessionUserId()
  try {
    if (userId) storage.setItem(`${SORT_KEY}:${userId}`, sort)
  } catch {
    // It is asked for again next time.
  }
}
