/*
 * Does the calendar arithmetic of wallet periods on plain YYYY-MM-DD texts and words their labels
 * and totals. Texts are parsed into numbers, moved through calendarDate, which carries overflow,
 * and formatted back. A text that is no real date is handed back unchanged instead of throwing.
 */
import { formatOrvilAmountCompact } from './orvil-amounts'

export type WalletPeriodKind = 'month' | 'week'

export interface WalletDate {
  year: number
  month: number
  day: number
}

export function parseWalletDate(text: string): WalletDate | null {
  const [year, month, day] = /^\d{4}-\d{2}-\d{2}$/.test(text) ? text.split('-').map(Number) : []
  if (!year || !month || !day) return null
  // The round trip rejects days that don't exist: 2026-02-30 rolls on to 2026-03-02, which differs
  // from the text, so the result is null.
  return formatWalletDate(calendarDate(year, month, day)) === text ? { year, month, day } : null
}

export function formatWalletDate({ year, month, day }: WalletDate): string {
  return [String(year).padStart(4, '0'), ...[month, day].map((part) => String(part).padStart(2, '0'))].join(
    '-',
  )
}

/** A text that is no date comes back as it is; so do the two functions below it. */
export function addWalletDays(date: string, days: number): string {
  const at = parseWalletDate(date)
  return at ? formatWalletDate(calendarDate(at.year, at.month, at.day + days)) : date
}

export function walletPeriodEnd(start: string, kind: WalletPeriodKind): string {
  if (kind === 'week') return addWalletDays(start, 6)
  const at = parseWalletDate(start)
  // Day 0 of the following month is the last day of this one: a start in February 2026 gives
  // 2026-02-28.
  return at ? formatWalletDate(calendarDate(at.year, at.month + 1, 0)) : start
}

export function walletPeriodLabel(kind: WalletPeriodKind, start: string): string {
  const from = parseWalletDate(start)
  // A week is its start and six more days. The month label needs only the start.
  const to = parseWalletDate(addWalletDays(start, 6))
  if (!from || !to) return start
  if (kind === 'month') return `${from.year}年${from.month}月`
  return `${from.month}月${from.day}日–${to.month}月${to.day}日`
}

export function walletPeriodSummaryText(expense: number | undefined, income: number | undefined): string {
  // A missing total gives a dash, while a zero is shown as an amount.
  if (expense === undefined || income === undefined) return '—'
  return `支出 ${formatOrvilAmountCompact(expense)} · 收入 ${formatOrvilAmountCompact(income)}`
}

/** Days and months past the end run on into the next. */
function calendarDate(year: number, month: number, day: number): WalletDate {
  // UTC on both sides keeps the device's time zone and its clock changes from shifting the day.
  const at = new Date(Date.UTC(year, month - 1, day))
  return { year: at.getUTCFullYear(), month: at.getUTCMonth() + 1, day: at.getUTCDate() }
}
