/*
 * Checks a reminder and puts it into Chinese words. The form first validates time and text, then
 * joins the schedule, 提醒我 and the text into the sentence to send. The picker's day labels share
 * the words for today and tomorrow but write other dates in digits.
 */
import { daysBetween, isPastMinute } from '@/core/reminder-time'

export const REPEAT_OPTIONS = [
  { value: 'none', label: '单次' },
  { value: 'daily', label: '每天' },
  { value: 'weekly', label: '每周' },
] as const

export type ReminderRepeat = (typeof REPEAT_OPTIONS)[number]['value']

/**
 * Stored values can be anything; what isn't a known option becomes a single reminder.
 */
export const normalizeRepeat = (value: unknown): ReminderRepeat =>
  REPEAT_OPTIONS.find((option) => option.value === value)?.value ?? 'none'

const MAX_TEXT = 30
const WEEKDAYS = '日一二三四五六'
const DIGITS = '零一二三四五六七八九'

const ERROR_TEXTS = {
  empty_text: '写下要提醒的事',
  too_long: '写短一点',
  missing_time: '先选择时间',
  past_time: '不能选过去的时间',
}

export type ReminderCheck = { ok: true; at: Date; text: string } | { ok: false; errorText: string }

export function validateReminder(given: { at: Date | null; text: string; now?: Date }): ReminderCheck {
  const { at, now } = given
  // Trimmed before it is measured, so spaces around the text don't count towards the 30.
  const text = given.text.trim()
  const refuse = (reason: keyof typeof ERROR_TEXTS) =>
    ({ ok: false, errorText: ERROR_TEXTS[reason] }) as const
  if (!text) return refuse('empty_text')
  if (text.length > MAX_TEXT) return refuse('too_long')
  if (!isTime(at)) return refuse('missing_time')
  // The current minute still passes: 19:00 is accepted at 19:00:30.
  return isPastMinute(at, now) ? refuse('past_time') : { ok: true, at, text }
}

/** The sentence that the character gets, such as 明天晚上八点提醒我喝水. */
export function reminderCommandText(at: Date, text: string, now: Date, repeat: ReminderRepeat): string {
  return `${reminderScheduleText(at, now, repeat)}提醒我${text.trim()}`
}

export function reminderScheduleText(at: Date | null, now: Date, repeat: ReminderRepeat): string {
  if (!isTime(at)) return ''
  // Only a single reminder names its day. A weekly one for Sunday takes index 0 and becomes 每周日.
  const day = { none: dayWord(at, now), daily: '每天', weekly: `每周${WEEKDAYS[at.getDay()]}` }[repeat]
  return day + clockWords(at.getHours(), at.getMinutes())
}

/** A day of the time picker. */
export function reminderDateLabel(date: Date, today: Date, repeat: ReminderRepeat): string {
  const day = nearDay(date, today) ?? `${date.getMonth() + 1}月${date.getDate()}日`
  return day + { none: '', daily: ' · 每日', weekly: ` · 每周${WEEKDAYS[date.getDay()]}` }[repeat]
}

export function reminderPronoun(gender: string | null | undefined): string {
  return { 女: '她', 男: '他' }[gender?.trim() ?? ''] ?? 'Ta'
}

/**
 * Also turns away an Invalid Date, which is what a stored time that can't be parsed becomes.
 */
const isTime = (date: Date | null): date is Date => date !== null && !Number.isNaN(date.getTime())

/**
 * Days other than 0 and 1 fall outside the array, and the callers then write the date.
 */
const nearDay = (date: Date, today: Date): string | undefined => ['今天', '明天'][daysBetween(today, date)]

const dayWord = (date: Date, now: Date): string =>
  nearDay(date, now) ?? `${chineseNumber(date.getMonth() + 1)}月${chineseNumber(date.getDate())}日`

/** As people say it: 下午两点半, 凌晨十二点零五分. */
function clockWords(hour: number, minute: number): string {
  // Midnight and noon both give 12, and 14 gives 2, which is read 两 before 点.
  const twelve = hour % 12 || 12
  const minutes =
    minute === 0 ? '' : minute === 30 ? '半' : `${minute < 10 ? '零' : ''}${chineseNumber(minute)}分`
  return `${dayPeriodWord(hour)}${twelve === 2 ? '两' : chineseNumber(twelve)}点${minutes}`
}

function dayPeriodWord(hour: number): string {
  if (hour < 6) return '凌晨'
  if (hour < 9) return '早上'
  if (hour < 12) return '上午'
  if (hour === 12) return '中午'
  return hour < 18 ? '下午' : '晚上'
}

/** Below a hundred. */
function chineseNumber(number: number): string {
  // 25 splits into 2 and 5 and gives 二十五; 12 gives 十二, without a leading 一; 0 gives 零.
  const [tens, units] = [Math.floor(number / 10), number % 10]
  if (tens === 0) return DIGITS.charAt(units)
  return `${tens > 1 ? DIGITS[tens] : ''}十${units ? DIGITS[units] : ''}`
}
