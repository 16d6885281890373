/*
 * Checks the birthday, zodiac and age helpers, then the display functions, against fixed inputs.
 * The age cases share one fixed day, so their results don't depend on when the tests run. The
 * display cases share one small template, read through readEditorTemplate as a form would be.
 */
import { expect, test } from 'vitest'
import { readEditorTemplate } from '@/characters/data/editor-template'
import {
  ageFromBirthYear,
  birthFieldsFromAge,
  countCompletedBasics,
  formatBirthday,
  parseBirthday,
  zodiacForBirthday,
} from './profile-dates'
import {
  formatProfileFieldValue,
  profileDisplayRows,
  profileListTagLabels,
  profileSummaryLine,
} from './profile-display'

/**
 * Months count from 0 in Date, so this is 15 June 2026.
 */
const today = new Date(2026, 5, 15)

test('birthdays', () => {
  // With no year given, 29 February is a valid birthday; a month or day without its leading zero
  // isn't.
  expect(['02-29', '2-9', '13-01', '04-31', '02-30'].map((text) => parseBirthday(text) !== null)).toEqual([
    true,
    false,
    false,
    false,
    false,
  ])
  // Each pair lies on both sides of a change of sign.
  expect(['01-19', '01-20', '12-21', '12-22', 'x'].map(zodiacForBirthday)).toEqual([
    '摩羯座',
    '水瓶座',
    '射手座',
    '摩羯座',
    '',
  ])
  expect([formatBirthday(2, 31), formatBirthday(0, 0)]).toEqual(['02-29', '01-01'])
})

// On 15 June someone born on 16 June 2000 is still 25, and one born on the 15th is already 26.
// 1875 would give 151, which is too old, and 2001 had no 29 February.
test.each([
  ['2000', '06-16', '25'],
  ['2000', '06-15', '26'],
  ['1799', '06-15', ''],
  ['1875', '01-01', ''],
  ['2001', '02-29', ''],
])('born in %s on %s: %s', (year, birthday, age) => {
  expect(ageFromBirthYear(year, birthday, today)).toBe(age)
})

test('an age gives the year, and a leap day moves in a common one', () => {
  // 2026 - 22 is 2004, a leap year, so the day stays; 2026 - 21 is 2005, so it moves to the 28th.
  expect(birthFieldsFromAge('22', '02-29', today)).toEqual({ birthYear: '2004', birthday: '02-29' })
  expect(birthFieldsFromAge('21', '02-29', today)).toEqual({ birthYear: '2005', birthday: '02-28' })
  expect(birthFieldsFromAge('151', '02-28', today)).toBeNull()
  const profile = { gender: '女', age: '21', birth_year: '2005', birthday: '02-28', hobbies: [' '] }
  expect(countCompletedBasics(profile, '小满', today)).toBe(3)
})

const { fields } = readEditorTemplate({
  key: 'form',
  fields: [
    { key: 'age', label: '年龄' },
    { key: 'height', label: '身高', ui: { editor: { suffix: 'cm' } } },
    { key: 'personality_tags', label: '标签', inputType: 'tags', options: [{ value: 'a', label: '温柔' }] },
    { key: 'occupation', label: '职业', options: [{ value: '画家', label: '画家' }] },
    { key: 'relationship', label: '关系', options: [{ value: '暧昧', label: '暧昧' }] },
    { key: 'role_summary', label: '设定' },
  ],
})

test('a profile as the screens show it', () => {
  const profile = {
    age: '18',
    height: '170cm',
    mbti: 'INTJ',
    personality_tags: ['a', '慢热', 'a'],
    occupation: '画家、店员',
    relationship: '暧昧',
    role_summary: '很长',
  }
  expect(profileSummaryLine(profile, fields)).toBe('18岁 · INTJ · 170cm')
  expect(formatProfileFieldValue('170', fields[1])).toBe('170cm')
  // The repeated 'a' appears once, 慢热 stands for itself without an option, and 店员 is left out
  // because occupation shows options only.
  expect(profileListTagLabels(profile, fields)).toEqual(['温柔', '慢热', '画家', '暧昧对象'])
  // role_summary is multiline because of its key; the template asks for no textarea.
  expect(profileDisplayRows(profile, fields).map(({ key, multiline }) => [key, multiline])).toEqual([
    ['age', false],
    ['height', false],
    ['personality_tags', false],
    ['occupation', false],
    ['relationship', false],
    ['role_summary', true],
  ])
})
