/*
 * Checks the rules for capsule ages and opening times, the year wheel, draft keys and storage, ink
 * colours, the keyboard bar, and what sending and shortening do to a letter. The time tests share
 * one fixed `now` and the bounds made from it, so their results don't depend on the day they run.
 * Storage is emptied before each test. The sending and tier tests pass in a small hand-made
 * compose object with just a few fields, cast to the full type.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick, reactive, ref } from 'vue'
import { actionableKeyboardFrame } from './actionable-keyboard-frame'
import {
  capsuleAgeRange,
  clampDateParts,
  defaultOpeningTime,
  openingTimeBounds,
  openingTimeProblem,
  timeWheelRange,
  toLocalDateTimeText,
  wheelRenderWindow,
} from './capsule/capsule-rules'
import LetterNumberWheel from './capsule/LetterNumberWheel.vue'
import { letterDraftKey, readLetterDraft, writeLetterDraft } from './letter-draft'
import { inkOnPaper } from './library/surface-choices'
import type { LetterCompose } from './use-letter-compose'
import { useLetterTiers } from './use-letter-tiers'
import { useSendLetter } from './use-send-letter'

/**
 * The last half hour of a year, in local time, so that adding a day has to carry over month and
 * year.
 */
const now = new Date(2026, 11, 31, 23, 30).getTime()
const bounds = openingTimeBounds(now)
beforeEach(() => localStorage.clear())

test.each([
  ['past', 30, [1, 29]],
  ['future', 30, [31, 100_000]],
  ['past', 1, null],
  ['future', 100_000, null],
  ['now', 30, null],
  ['past', 2.5, null],
  ['past', null, null],
] as const)('ages to write to: %s from %s', (mode, age, range) => {
  expect(capsuleAgeRange(mode, age)).toEqual(range)
})

// The limit lies a thousand years after `now`, at the end of 3026. 3027-01-02 is past it and
// 3025-01-02 well before it, in whatever time zone the test runs.
test.each([
  ['', '请选择开启时间'],
  [toLocalDateTimeText(now - 60_000), '开启时间已过，请重新选择'],
  ['someday', '请选择未来的开启时间'],
  ['3027-01-02T00:00', '请选择未来的开启时间'],
  ['3025-01-02T00:00', ''],
])('a capsule that opens at "%s"', (time, problem) => expect(openingTimeProblem(time, now)).toBe(problem))

test('wheels give only days that exist', () => {
  expect(defaultOpeningTime(now)).toBe('2027-01-01T23:30')
  const parts = { year: 2027, month: 2, day: 31, hour: Number.NaN, minute: 61 }
  expect(clampDateParts(parts, bounds)).toEqual({ year: 2027, month: 2, day: 28, hour: 0, minute: 59 })
  const { upper } = bounds
  // At the upper bound itself the coarser fields all match, so each wheel has to stop at the
  // bound's own value.
  expect(timeWheelRange('month', upper, bounds)).toEqual([1, upper.month])
  expect(timeWheelRange('day', upper, bounds)).toEqual([1, upper.day])
  expect(wheelRenderWindow(1000, 500)).toEqual({ start: 492, end: 508 })
})

test('a wheel over a thousand years draws few rows and turns by key', async () => {
  // An observer that never reports a size; it has to be in place before the wheel is mounted and
  // is taken away at the end.
  vi.stubGlobal(
    'ResizeObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
  const props = { modelValue: 2026, min: 2026, max: 3026, label: '年份', suffix: '年' }
  const wheel = mount(LetterNumberWheel, { props, attachTo: document.body })
  await nextTick()
  // Eight rows on either side of the chosen one make 17 the most that wheelRenderWindow allows.
  expect(wheel.findAll('button').length).toBeLessThanOrEqual(17)
  await wheel.trigger('keydown', { key: 'ArrowUp' })
  await wheel.trigger('keydown', { key: 'End' })
  expect(wheel.emitted('update:modelValue')).toEqual([[2027], [3026]])
  wheel.unmount()
  vi.unstubAllGlobals()
})

test('every recipient and direction has a draft of its own, and a broken one is none', () => {
  // The remaining arguments are the letter replied to, the type and the capsule mode.
  const keyOf = (...rest: [string, string, ('past' | 'now')?]) => letterDraftKey('u', 'm', 'p', ...rest)
  const keys = [
    keyOf('', 'normal'),
    keyOf('', 'time_capsule'),
    keyOf('', 'time_capsule', 'past'),
    keyOf('r', 'normal'),
  ]
  expect(new Set(keys).size).toBe(4)
  // Mode 'now' adds nothing to the key, so naming it or leaving it out leads to the same draft.
  expect(keyOf('', 'time_capsule', 'now')).toBe(keys[1])
  // This parses as JSON but is an array, and a draft has to be a plain object.
  localStorage.setItem(keys[0]!, '[1]')
  expect(readLetterDraft(keys[0]!)).toEqual({})
  expect(writeLetterDraft(keys[0]!, null)).toBe(true)
  expect(localStorage.getItem(keys[0]!)).toBeNull()
})

test('ink stays readable, and the bar stands on the keyboard', () => {
  // The two greys lie on either side of the 0.45 limit: #737373 is 115/255, about 0.451, and
  // #727272 is 114/255, about 0.447.
  expect(['#191919', '#fffdf8', '#737373', '#727272'].map(inkOnPaper)).toEqual([
    '#f6f5f0',
    '#57534d',
    '#57534d',
    '#f6f5f0',
  ])
  const layout = { width: 390, height: 844 }
  const viewport = (height: number, offsetTop = 0) => ({ width: 390, height, offsetTop, offsetLeft: 0 })
  expect(actionableKeyboardFrame(layout, viewport(544), 0)).toEqual({
    top: 544,
    left: 0,
    right: 0,
    width: 390,
  })
  // Here the viewport doesn't shrink, so the inset decides: 844 - 300 = 544. In the next case the
  // viewport is scrolled, and its offset counts: 100 + 500 = 600.
  expect(actionableKeyboardFrame(layout, viewport(844), 300).top).toBe(544)
  expect(actionableKeyboardFrame(layout, viewport(500, 100), 0).top).toBe(600)
})

// 'persona_required' is not listed in REFUSALS, yet the lock must go, because the failure carries
// the outcome 'refused'. A timeout proves nothing, so the pending sending has to stay for a retry.
test.each([
  ['the server said no, for whatever reason', { code: 'persona_required', outcome: 'refused' }, false],
  ['nobody knows what became of it', { code: 'ack_timeout' }, true],
])('a letter stays locked only while it may be on its way: %s', async (_, failure, isLocked) => {
  const letter = reactive({ pending: { id: '1', input: {} } as object | null })
  const compose = {
    letter,
    actions: { send: () => Promise.reject(Object.assign(new Error('no'), failure)) },
    isSwitched: ref(false),
    isTopPage: ref(true),
    isTierMenuOpen: ref(false),
    inlineError: ref(''),
    saveDraft: () => undefined,
  }
  const { sendLetter } = useSendLetter(compose as unknown as LetterCompose, {
    isAddingPhoto: () => false,
    isNoticeOpen: () => false,
    dismissKeyboard: () => undefined,
    showLengthNotice: () => undefined,
    onSent: () => undefined,
  })
  await sendLetter()
  expect(letter.pending !== null).toBe(isLocked)
  expect(compose.inlineError.value).toBe(isLocked ? '寄出状态待确认，请重试' : '寄出失败，请检查后重试')
})

test('a text that is too long for its letter can be shortened bit by bit', () => {
  const letter = reactive({ body: 'abcdef' })
  const compose = { letter, tier: ref({ maxChars: 3 }) } as unknown as LetterCompose
  const takes: boolean[] = []
  const page = mount({
    setup() {
      const { takeBody } = useLetterTiers(compose, () => undefined)
      // The body has 6 characters and the limit is 3. Seven characters, or six different ones, are
      // refused; five are taken because that is shorter; three fit; after that, four is too long
      // again.
      takes.push(...['abcdefg', 'abcxef', 'abcde', 'abc', 'abcd'].map(takeBody))
      return () => null
    },
  })
  expect(takes).toEqual([false, false, true, true, false])
  expect(letter.body).toBe('abc')
  page.unmount()
})
