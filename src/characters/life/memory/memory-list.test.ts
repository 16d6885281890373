/*
 * Drives the memory list against a fake server with 120 active and 3 forgotten memories. The tests
 * follow paging across both parts, a restore, and an edit that upsets the order, then check the
 * small text helpers.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { useMemoryList } from './use-memory-list'
import { clipMemoryContent, memoryRecallLabel } from './memory-texts'

const rest = vi.hoisted(() => ({
  fetchCharacterMemories: vi.fn(),
  fetchForgottenCharacterMemories: vi.fn(),
  restoreCharacterMemoryPoint: vi.fn(),
}))
vi.mock('@/core/root/use-characters-rest', () => ({ useCharactersRest: () => rest }))
vi.mock('@/ui/dialog/use-dialog', () => ({
  useDialog: () => ({ alert: async () => undefined, confirm: async () => true }),
}))

/**
 * Importance and creation time both rise with the number, so a descending range is already in the
 * order that any of the sorts gives.
 */
const point = (id: number) => ({
  id: `m${id}`,
  contentZh: 'x',
  importance: id / 1000,
  createdAt: new Date(2026, 0, 1, 0, id).toISOString(),
})
const range = (from: number, count: number) =>
  Array.from({ length: count }, (_, index) => point(from - index))
const [ACTIVE, FORGOTTEN] = [range(220, 120), range(3, 3)]

beforeEach(() => {
  localStorage.clear()
  // Ignores the sort and slices one fixed array: offsets 0, 50 and 100 give 50, 50 and 20 items.
  rest.fetchCharacterMemories.mockImplementation(async (_id, limit, _sort, offset) => ({
    items: ACTIVE.slice(offset, offset + limit),
    activeTotal: ACTIVE.length,
    forgottenTotal: FORGOTTEN.length,
  }))
  rest.fetchForgottenCharacterMemories.mockResolvedValue({ items: FORGOTTEN, total: 3 })
})

async function loadAll() {
  const list = useMemoryList(
    () => 'npc',
    () => undefined,
  )
  await list.load()
  // Two more active pages and one forgotten page give true; the call after them gives false and
  // ends the loop.
  while (await list.loadMore());
  return list
}

test('all that is remembered comes first, then what was forgotten; a restored one takes its place', async () => {
  const list = await loadAll()
  expect(rest.fetchCharacterMemories.mock.calls.map(([, , , offset]) => offset)).toEqual([0, 50, 100])
  expect([list.points.value.length, list.total.value]).toEqual([123, 123])
  expect(list.points.value.findIndex(({ isForgotten }) => isForgotten)).toBe(120)

  rest.restoreCharacterMemoryPoint.mockResolvedValue(point(3))
  await list.restore(list.points.value[120]!)
  // m3 is older than m220 to m101, so it lands last in the active part, at index 120. The total
  // stays 123, as one count rises and the other falls.
  expect(list.points.value[120]).toMatchObject({ id: 'm3', isForgotten: false })
  expect(list.total.value).toBe(123)
})

test('a changed importance moves the memory, and the order is asked for again', async () => {
  const list = await loadAll()
  list.chooseSort('importance')
  await vi.waitFor(() => expect(list.isLoaded.value).toBe(true))
  // False because only the `updated` sort puts an edited memory first outright. Here sorting does
  // it, as 0.9 beats the highest other importance, 0.22.
  expect(list.applyPatch({ id: 'm200', contentZh: 'y', importance: 0.9 })).toBe(false)
  expect(list.points.value[0]).toMatchObject({ id: 'm200', contentZh: 'y' })
  rest.fetchCharacterMemories.mockClear()
  await list.loadMore()
  // The 50 entries already shown are read again from 0, then the next page follows from 50.
  expect(rest.fetchCharacterMemories.mock.calls.map(([, , , offset]) => offset)).toEqual([0, 50])
})

test('texts of a memory', () => {
  expect([0, 0.39, 0.74, 0.75].map(memoryRecallLabel)).toEqual([
    '不常想起',
    '偶尔想起',
    '自然想起',
    '更容易想起',
  ])
  // 301 is the 300 characters kept plus the ellipsis.
  expect([clipMemoryContent(null), clipMemoryContent('a'.repeat(301)).length]).toEqual(['', 301])
})
