/*
 * Reads the dates of moments and words them for the screen, and sorts records into days. Every
 * date passes through parseMomentDate, so a missing or unreadable one ends as an empty text, the
 * label 较早 or the key "unknown" rather than as an error. Days are those of the device's local
 * time.
 */
import type { MomentRecord } from '../data/moment-records'

export interface MomentDayGroup {
  /** The local date, or "unknown". */
  key: string
  label: string
  records: MomentRecord[]
}

export interface MomentDetailRow {
  label: string
  text: string
}

/**
 * With h23 midnight is written as 00 and not as 24.
 */
const TIME = { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' } as const
const DATE_TIME = { month: '2-digit', day: '2-digit', ...TIME } as const

export function parseMomentDate(value: unknown): Date | null {
  // Anything but a filled string becomes an invalid date on purpose: new Date(null) would be a
  // valid day in 1970.
  const date = new Date(typeof value === 'string' && value.trim() ? value : NaN)
  return Number.isNaN(date.getTime()) ? null : date
}

export const formatMomentDateTime = (value: unknown): string =>
  parseMomentDate(value)?.toLocaleString('zh-CN', DATE_TIME) ?? ''

export const formatMomentTime = (value: unknown): string =>
  parseMomentDate(value)?.toLocaleTimeString('zh-CN', TIME) ?? ''

export const momentVoiceContextLabel = (name: string | undefined, createdAt: unknown): string =>
  [name?.trim() || 'Ta', formatMomentDateTime(createdAt), '内心小剧场'].filter(Boolean).join(' · ')

/**
 * Local midnight, counted in calendar days. The Date constructor rolls over, so a shift of -1 on 1
 * January gives 31 December, and days of 23 or 25 hours do no harm.
 */
const dayOf = (date: Date, shift = 0): number =>
  new Date(date.getFullYear(), date.getMonth(), date.getDate() + shift).getTime()

export function momentDayLabel(createdAt: unknown, now: Date): string {
  const date = parseMomentDate(createdAt)
  if (!date) return '较早'
  if (dayOf(date) === dayOf(now)) return '今天'
  if (dayOf(date) === dayOf(now, -1)) return '昨天'
  const day = `${date.getMonth() + 1}月${date.getDate()}日`
  return date.getFullYear() === now.getFullYear() ? day : `${date.getFullYear()}年${day}`
}

function dayKey(createdAt: unknown): string {
  const date = parseMomentDate(createdAt)
  if (!date) return 'unknown'
  const twoDigits = (part: number) => String(part).padStart(2, '0')
  // Months count from 0, hence the + 1: 2 January 2026 becomes "2026-01-02".
  return [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join('-')
}

export function groupMomentRecordsByDay(
  records: readonly MomentRecord[],
  now: Date = new Date(),
): MomentDayGroup[] {
  // A Map keeps the order of insertion, so days stand in the order of their first record. Nothing
  // is sorted; a later record of a known day joins the group that is already there.
  const groups = new Map<string, MomentDayGroup>()
  for (const record of records) {
    const key = dayKey(record.createdAt)
    const group = groups.get(key) ?? { key, label: momentDayLabel(record.createdAt, now), records: [] }
    group.records.push(record)
    groups.set(key, group)
  }
  return [...groups.values()]
}

export const momentRecordDetails = ({ currentThought, todayOutfit }: MomentRecord): MomentDetailRow[] =>
  [
    { label: '状态', text: currentThought?.trim() ?? '' },
    { label: '穿着', text: todayOutfit?.trim() ?? '' },
  ].filter(({ text }) => text)

export const innerVoiceAudioUrl = (
  record: Pick<MomentRecord, 'innerVoiceAudio'> | null | undefined,
): string => record?.innerVoiceAudio.audioUrl.trim() ?? ''
