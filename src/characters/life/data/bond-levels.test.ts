import { afterEach, expect, test, vi } from 'vitest'
import { watchSyncEffect } from 'vue'
import { bondBadgeStyle, bondLevelSizerText, bondLevelSteps, bondPlateGlowEdge } from './bond-badge'
import type { BondLevelPlate } from './bond-plate'
import {
  applyBondLevelPayload,
  clearBondLevels,
  getBondLevel,
  isBondLevelUnknown,
  loadNpcBondLevels,
  setBondLevel,
  setBondLevelPlate,
  setBondLevels,
  useBondLevelPlate,
} from './bond-levels'

afterEach(clearBondLevels)

const plate: BondLevelPlate = {
  maxLevel: 40,
  bands: [{ min: 1, fill: '#111111' }],
  cap: { background: '#222222', color: '#333333', glow: '#444444' },
}

// The levels sit on either side of the borders: 30 and 31 between two bands, 59 and 60 below and
// at the default top. The plate moves the top down to 40, but level 100 is rose even there.
test.each([
  [0, null, null],
  [2.5, null, null],
  [2, null, '#DDD8D2'],
  [3, null, '#FEE500'],
  [30, null, '#FEE500'],
  [31, null, '#C4B5E8'],
  [59, null, '#D4A574'],
  [60, null, '#3C2A24'],
  [39, plate, '#111111'],
  [40, plate, '#222222'],
  [100, plate, '#4E1824'],
])('the badge of level %s', (level, given, background) => {
  expect(bondBadgeStyle(level, given)?.background ?? null).toBe(background)
})

test('a small rise counts up unless the colour changes', () => {
  const steps = (from: number, to: number) => bondLevelSteps(from, to, null)
  // From 2 to 5 the band changes at 3, from 3 to 7 are four steps, 5 to 4 is a fall, and 60 wears
  // the cap. Only the first pair counts up.
  expect([steps(3, 5), steps(2, 5), steps(3, 7), steps(5, 4), steps(57, 60)]).toEqual([
    [4, 5],
    [5],
    [7],
    [4],
    [60],
  ])
  // An unreadable colour falls back to the default glow, which is this very one.
  expect(bondPlateGlowEdge('#FFF6B0')).toBe(bondPlateGlowEdge('none'))
  expect([bondLevelSizerText(1, 9), bondLevelSizerText(9, 100)]).toEqual(['00', '000'])
})

test('a pair keeps its colour until it is told another, and blanks make no second pair', () => {
  const levels: (number | null)[] = []
  // A synchronous effect runs at each change of the map, so the list shows every redraw and not
  // just the last value.
  const stop = watchSyncEffect(() => levels.push(getBondLevel('p', 'a')))
  setBondLevel(' p ', 'a', 3, '#fee500')
  applyBondLevelPayload({ playerCharacterId: 'p', npcCharacterId: 'a ', level: '4' })
  for (const level of ['soon', 0, 2.5]) {
    applyBondLevelPayload({ playerCharacterId: 'p', npcCharacterId: 'a', level })
  }
  // Adds no entry to the list only if the message without a colour kept the first one and letter
  // case makes no difference.
  setBondLevel('p', 'a', 4, '#FEE500')
  stop()
  expect(levels).toEqual([null, 3, 4])
  expect(isBondLevelUnknown('p', '')).toBe(false)
})

test('only what a batch asked for and did not get has no level', async () => {
  const item = { npcCharacterId: 'a', level: 2, color: null }
  setBondLevels('p', [item], ['a', 'b'])
  expect(getBondLevel('p', 'a')).toBe(2)
  expect([isBondLevelUnknown('p', 'b'), isBondLevelUnknown('p', 'c')]).toEqual([false, true])

  // After a failure the known level stays, and the pair nobody knew is marked as having none.
  await loadNpcBondLevels(() => Promise.reject(new Error('offline')), 'p', ['a', 'c'])
  expect([getBondLevel('p', 'a'), isBondLevelUnknown('p', 'c')]).toEqual([2, false])

  // More than the server answers at once are asked for in turn.
  const many = Array.from({ length: 250 }, (_, index) => `n${index}`)
  const fetchLevels = vi.fn(async (ids: string[]) => ({
    plate,
    items: ids.map((npcCharacterId) => ({ npcCharacterId, level: 5, color: null })),
  }))
  await loadNpcBondLevels(fetchLevels, 'p', many)
  expect(fetchLevels.mock.calls.map(([ids]) => ids.length)).toEqual([200, 50])
  expect(getBondLevel('p', 'n249')).toBe(5)
})

test('a broken palette leaves the former one', () => {
  const current = useBondLevelPlate()
  setBondLevelPlate(plate)
  const first = current.value
  setBondLevelPlate({ ...plate, maxLevel: 99 })
  setBondLevelPlate(structuredClone(plate))
  // Compares identity: an equal palette must not replace the object, or whatever watches it would
  // run for nothing.
  expect(current.value).toBe(first)
  expect(first).toEqual(plate)
})
