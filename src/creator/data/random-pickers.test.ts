/*
 * Checks the random draws by passing in fixed number sources, so that each result can be worked
 * out by hand, above all at the bounds and where a draw repeats the current value.
 */
import { expect, test } from 'vitest'
import { testField } from '@/characters/data/test-field'
import {
  drawDistinct,
  pickOther,
  randomAge,
  randomBirthday,
  randomGender,
  randomInteger,
  randomPersonality,
} from './random-pickers'

/**
 * In lists as short as these, 0.9999 picks the last item and 0 the first.
 */
const most = () => 0.9999
const least = () => 0

test('a draw gives something else as long as there is something else', () => {
  expect([pickOther(['a'], 'a'), pickOther([], 'a'), pickOther(['a', 'b'], 'a', least)]).toEqual([
    'a',
    undefined,
    'b',
  ])
  const genders = ['男', '女', '其他'].map((value) => ({ value, label: value }))
  expect(randomGender(genders, '男', most)).toBe('女')
  // 5 to 5 leaves nowhere to move; a repeated 7 at the top steps down to 6; swapped bounds are put
  // in order, and a repeated 5 steps up.
  expect([randomInteger(5, 5, '5'), randomInteger(5, 7, '7', most), randomInteger(7, 5, '5', least)]).toEqual(
    ['5', '6', '6'],
  )
  expect(randomBirthday('12-31', most)).toBe('12-01')
  expect(drawDistinct(['a', 'b', 'c'], 8, ['a', 'b'], least).toSorted()).toEqual(['a', 'b', 'c'])
})

test('ages stay within their bounds', () => {
  // No age band reaches 90, so the lower bound itself comes back.
  expect([randomAge(18, 20, '', least), randomAge(18, 20, '', most), randomAge(90, 99)]).toEqual([
    '18',
    '20',
    '90',
  ])
})

test('two personalities come together only where the form has a text for both', () => {
  const field = testField('personality', {
    options: ['冷静', '爱笑', '嘴硬'],
    ui: { editor: { comboTexts: { '爱笑|冷静': '冷静，也爱笑' } } },
  })
  expect(randomPersonality(field, '', least)).toBe('冷静')
  // The numbers are used in turn: first personality, chance of a pair (0.9 is above 0.55),
  // partner.
  const pair = [0, 0.9, 0]
  expect(randomPersonality(field, '', () => pair.shift() ?? 0)).toBe('冷静，也爱笑')
})
