/*
 * Checks the timetable of useBondToastSteps on a fake clock. run() starts the composable in a
 * scope with a payload that can be replaced, and its follow() samples a value every 20 ms for 2.4
 * s and keeps the changes with their times. Stopping the scope after a test clears the timers
 * still waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, nextTick, shallowRef } from 'vue'
import { normalizeBondToastPayload } from '@/characters/life/data/bond-toast-payload'
import { useBondToastSteps } from './use-bond-toast-steps'

const read = (value: object) => normalizeBondToastPayload({ npcCharacterId: 'a', ...value })!

let scope = effectScope()
beforeEach(() => {
  vi.useFakeTimers()
  scope = effectScope()
})
afterEach(() => {
  scope.stop()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function run(value: object) {
  const payload = shallowRef(read(value))
  const dismiss = vi.fn()
  const steps = scope.run(() => useBondToastSteps(() => payload.value, dismiss))!
  /** The values that come up, with the time of each. */
  const follow = <T>(pick: () => T) => {
    // A time is that of the first sample that shows the change, so a step at 1790 ms is noted as
    // 1800.
    const seen: [number, T][] = [[0, pick()]]
    for (let ms = 20; ms <= 2400; ms += 20) {
      vi.advanceTimersByTime(20)
      if (pick() !== seen.at(-1)![1]) seen.push([ms, pick()])
    }
    return seen
  }
  return { payload, dismiss, steps, follow }
}

// Up to 5 the levels are counted, 4 at 800 ms and 5 at 800 + 240; the wider rise to 8 is made in
// one step.
test.each([
  [
    5,
    [
      [0, 3],
      [800, 4],
      [1040, 5],
    ],
  ],
  [
    8,
    [
      [0, 3],
      [800, 8],
    ],
  ],
])('a rise from 3 to %s', (levelTo, seen) => {
  const { steps, follow } = run({ levelFrom: 3, levelTo })
  expect(follow(() => steps.level)).toEqual(seen)
})

test('gains come one by one, the thought last', () => {
  const attributes = ['a', 'b', 'c'].map((attributeKey) => ({ attributeKey, delta: 1 }))
  const { steps, follow } = run({ attributes, changeVoice: '嗯' })
  // Packs two values into one number: 13 means three attributes and the thought, which is due at
  // 1240 + 550 = 1790 ms.
  const seen = follow(() => steps.shownAttributes + (steps.showsVoice ? 10 : 0))
  expect(seen).toEqual([
    [0, 0],
    [800, 1],
    [1020, 2],
    [1240, 3],
    [1800, 13],
  ])
})

test('an old tag fades before the new one comes', () => {
  const tag = { from: { key: 'old', displayName: '旧' }, to: { key: 'new', displayName: '新' } }
  const { steps, follow } = run({ tag })
  const seen = follow(() => `${steps.tag?.key} ${steps.tagState}`).map(([, state]) => state)
  expect(seen).toEqual(['old shown', 'old ghost', 'new entering', 'new shown'])
})

test('joined news starts the card anew', async () => {
  const { payload, dismiss } = run({ levelFrom: 1, levelTo: 2 })
  vi.advanceTimersByTime(2900)
  payload.value = read({ levelFrom: 1, levelTo: 3 })
  // The watcher restarts the timers in Vue's flush, which has to happen before the clock moves on;
  // otherwise the first dismissal at 3000 ms would still come.
  await nextTick()
  vi.advanceTimersByTime(2900)
  expect(dismiss).not.toHaveBeenCalled()
  vi.advanceTimersByTime(100)
  expect(dismiss).toHaveBeenCalledOnce()
})

test('whoever wants less motion sees all at once', () => {
  vi.stubGlobal('matchMedia', () => ({ matches: true }))
  const { steps } = run({ levelFrom: 3, levelTo: 5, attributes: [{ attributeKey: 'a', delta: 1 }] })
  expect(steps).toMatchObject({ level: 5, showsPoints: true, shownAttributes: 1, showsVoice: true })
})
