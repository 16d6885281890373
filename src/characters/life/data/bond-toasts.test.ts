/*
 * Checks the payload rules directly and the queue through the functions that show, dismiss and
 * clear toasts. Fake timers make the 1500 ms delay between cards exact. The queue and `items` are
 * shared by all tests here, so the hook after each one empties them.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  bondTagChangeKind,
  bondToastDisplayMs,
  bondToastLevelSteps,
  normalizeBondToastPayload,
} from './bond-toast-payload'
import { clearBondToast, dismissBondToast, showBondToast, useBondToast } from './bond-toasts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // Clearing comes before the real timers return, so a pending delay is cancelled by the same fake
  // clock that started it.
  clearBondToast()
  vi.useRealTimers()
})

const { items } = useBondToast()
const shown = () => items.value.map(({ payload }) => payload.npcCharacterId)
/**
 * The default delta of 5 counts as progress, so two plain gains of one character can merge.
 */
const gain = (npcCharacterId: string, more: object = {}) => ({ npcCharacterId, bondXpDelta: 5, ...more })
const romance = (delta: number) => ({ attributeKey: 'romance', displayName: '心动', delta })
const read = (value: object) => normalizeBondToastPayload({ npcCharacterId: 'a', ...value })!

test('only gains make it into a card, and a thought only with them', () => {
  for (const value of [null, [], { displayName: '林夏' }]) expect(normalizeBondToastPayload(value)).toBe(null)
  // None of -3, 0 and -2 is a gain, so `attributes` ends up empty and takes the thought with it.
  expect(read({ bondXpDelta: -3, attributes: [romance(0), romance(-2)], changeVoice: '嗯' })).toMatchObject({
    displayName: '未命名角色',
    levelTo: 1,
    bondXpDelta: null,
    attributes: [],
    changeVoice: null,
  })
})

test.each([
  [{ attributes: [romance(1)] }, 5000],
  [{ attributes: [romance(1)], copy: '近了' }, 3000],
  [{ levelFrom: 1, levelTo: 2 }, 3000],
  [{ bondGrowthCopy: '你们认识一年了' }, 5000],
])('%j stays for %s ms', (value, ms) => expect(bondToastDisplayMs(read(value))).toBe(ms))

test('a new status tag follows the progress on a card of its own', () => {
  showBondToast(gain('a', { tag: { to: { key: 'friend', displayName: '聊得来' } } }))
  // The progress card is up at once; its tag card needs the full delay to join it.
  vi.advanceTimersByTime(1500)
  expect(
    items.value.map(({ payload }) => [payload.bondXpDelta, payload.copy, bondTagChangeKind(payload)]),
  ).toEqual([
    [5, '', null],
    [null, '羁绊状态改变了', 'appear'],
  ])
})

test('news of the same character joins the card that is up', () => {
  showBondToast(gain('a', { levelFrom: 2, levelTo: 3 }))
  showBondToast(gain('a', { levelFrom: 3, levelTo: 4 }))
  // Another character can't merge, so this one waits while the two before it have become one card.
  showBondToast(gain('b'))
  expect(items.value).toMatchObject([{ payload: { bondXpDelta: 10, levelFrom: 2, levelTo: 4 } }])
  expect(bondToastLevelSteps(items.value[0]!.payload)).toEqual([3, 4])
  // One millisecond short of the delay, 'b' must still be waiting.
  vi.advanceTimersByTime(1499)
  expect(shown()).toEqual(['a'])
  vi.advanceTimersByTime(1)
  expect(shown()).toEqual(['a', 'b'])

  clearBondToast()
  showBondToast(gain('a', { attributes: [romance(1)] }))
  showBondToast(gain('a', { attributes: [romance(2)] }))
  expect(items.value).toMatchObject([{ payload: { attributes: [romance(3)] } }])
})

test('words of their own are never joined', () => {
  for (const value of [
    gain('a', { bondGrowthCopy: '一年了' }),
    gain('a'),
    { npcCharacterId: 'b', copy: '嗨' },
    { npcCharacterId: 'b', copy: '嘿' },
  ]) {
    showBondToast(value)
  }
  const seen: string[] = []
  // Each dismissal empties the screen and brings up the next card at once, so the loop needs no
  // clock. The plain gain shows up as an empty text.
  while (items.value.length) {
    const [{ id, payload }] = items.value as [(typeof items.value)[number]]
    seen.push(payload.bondGrowthCopy ?? payload.copy)
    dismissBondToast(id)
  }
  expect(seen).toEqual(['一年了', '', '嗨', '嘿'])
})

test('of many only the newest wait, and an empty screen takes the next at once', () => {
  // 'a' goes up at once. The other seven compete for five waiting places, so 'b' and 'c' drop out
  // and 'd' is next.
  for (const npc of 'abcdefgh') showBondToast(gain(npc))
  vi.advanceTimersByTime(1500)
  expect(shown()).toEqual(['a', 'd'])
  // Time alone removes no card, and with two visible nothing more comes up.
  vi.advanceTimersByTime(60_000)
  expect(shown()).toEqual(['a', 'd'])
  // Each dismissal publishes a new array, so the loop goes on over the old one and takes away just
  // 'a' and 'd'.
  for (const { id } of items.value) dismissBondToast(id)
  expect(shown()).toEqual(['e'])
})
