/*
 * Fixes the wording of reminders and the behaviour of the time picker around one evening, 1
 * October 2026 at 19:00. The dates are built in local time and compared through local hours, so
 * the results don't depend on the time zone of the machine.
 */
import { expect, test } from 'vitest'
import { defaultReminderTime } from '@/core/reminder-time'
import { chooseDay, chooseHour, chooseMinute, dateOf, startingTime } from './picked-time'
import {
  reminderCommandText,
  reminderDateLabel,
  validateReminder,
  type ReminderRepeat,
} from './reminder-wording'

/**
 * Months count from 1 here, unlike in Date.
 */
const at = (month: number, day: number, hour: number, minute = 0) =>
  new Date(2026, month - 1, day, hour, minute)
/**
 * Day, hour and minute without padding, so eight o'clock reads 20:0.
 */
const clock = (date: Date) => `${date.getDate()} ${date.getHours()}:${date.getMinutes()}`
const NOW = at(10, 1, 19)

test.each<[Date, ReminderRepeat, string]>([
  [at(10, 2, 20), 'none', '明天晚上八点'],
  [at(10, 1, 22), 'none', '今天晚上十点'],
  [at(10, 3, 20), 'none', '十月三日晚上八点'],
  [at(12, 25, 14, 30), 'none', '十二月二十五日下午两点半'],
  [at(10, 2, 0, 5), 'none', '明天凌晨十二点零五分'],
  [at(10, 2, 12, 30), 'none', '明天中午十二点半'],
  [at(10, 2, 9, 45), 'daily', '每天上午九点四十五分'],
  [at(10, 4, 7, 10), 'weekly', '每周日早上七点十分'],
])('%s (%s) is written %s', (time, repeat, words) =>
  expect(reminderCommandText(time, ' 喝水 ', NOW, repeat)).toBe(`${words}提醒我喝水`),
)

test('days of the picker say how they repeat', () => {
  const label = (day: number, repeat: ReminderRepeat) => reminderDateLabel(at(10, day, 0), NOW, repeat)
  expect([label(1, 'none'), label(2, 'weekly'), label(3, 'daily')]).toEqual([
    '今天',
    '明天 · 每周五',
    '10月3日 · 每日',
  ])
})

// The second row lacks a time as well, which shows that the length is checked first.
test.each([
  ['  ', NOW, '写下要提醒的事'],
  ['水'.repeat(31), null, '写短一点'],
  ['喝水', null, '先选择时间'],
  ['喝水', new Date(Number.NaN), '先选择时间'],
  ['喝水', at(10, 1, 18, 59), '不能选过去的时间'],
  ['喝水', NOW, '喝水'],
])('a reminder of "%s" at %s: %s', (text, time, answer) => {
  // Half a minute later the minute is still the current one.
  const reminder = validateReminder({ at: time, text, now: new Date(NOW.getTime() + 30_000) })
  expect(reminder.ok ? reminder.text : reminder.errorText).toBe(answer)
})

test('the picker suggests this evening, else the next five minutes', () => {
  const times = [NOW, at(10, 1, 20, 35), at(10, 1, 20, 57), at(10, 1, 23, 58)]
  expect(times.map((now) => clock(defaultReminderTime(now)))).toEqual([
    '1 20:0',
    '1 20:35',
    '1 21:0',
    '2 0:0',
  ])
})

test('the picker never stands on what is over', () => {
  const now = at(10, 1, 20, 32)
  const [today, tomorrow] = [at(10, 1, 0), at(10, 2, 0)]
  const morning = startingTime(at(10, 2, 9, 58), now)
  expect(clock(dateOf(morning))).toBe('2 9:55')
  expect(clock(dateOf(startingTime(at(10, 1, 8), now)))).toBe('1 20:35')
  expect(clock(dateOf(chooseDay(morning, today, now)))).toBe('1 20:35')
  // 21:55 is still to come at 20:32, so moving it to today changes nothing but the day.
  const evening = chooseDay(chooseHour(morning, 21, now), today, now)
  expect(clock(dateOf(evening))).toBe('1 21:55')
  // Hour 3 is over, and 20 is the first that isn't, because 20:55 can still be chosen; the minute
  // 55 stays.
  expect(clock(dateOf(chooseHour(evening, 3, now)))).toBe('1 20:55')
  // 20:10 is over, and so is 20:30; the first step left is 20:35.
  expect(clock(dateOf(chooseMinute(chooseHour(evening, 20, now), 10, now)))).toBe('1 20:35')
  expect(clock(dateOf(chooseDay(evening, tomorrow, now)))).toBe('2 21:55')
})
