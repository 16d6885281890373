import type { Backend } from '../context'
import { ledgerRowsOf, type LedgerRow } from './ledger'

type Granularity = 'month' | 'week'

const DAY_MS = 24 * 60 * 60 * 1000
/** Money keeps Shanghai's calendar, which knows no summer time. */
const SHANGHAI_MS = 8 * 60 * 60 * 1000

/** First day of the month or week (from Monday) in which something happened. */
export function periodKeyOf(time: number, granularity: Granularity): string {
  const local = time + SHANGHAI_MS
  const date = new Date(local)
  const back = granularity === 'month' ? date.getUTCDate() - 1 : (date.getUTCDay() + 6) % 7
  return new Date(local - back * DAY_MS).toISOString().slice(0, 10)
}

const keyOfRow = ({ occurredAt }: LedgerRow, granularity: Granularity) =>
  periodKeyOf(Date.parse(occurredAt), granularity)

/** The newest first. */
export function ledgerPage(
  backend: Backend,
  userId: string,
  { limit, offset, granularity }: { limit: number; offset: number; granularity: Granularity },
) {
  const rows = ledgerRowsOf(backend, userId).toReversed()
  const items = rows
    .slice(offset, offset + limit)
    .map((row) => ({ ...row, periodKey: keyOfRow(row, granularity) }))
  return { items, nextOffset: offset + limit < rows.length ? offset + limit : null }
}

/** Of the periods that are asked for, else of every one with a row and the current one. */
export function ledgerSummaries(
  backend: Backend,
  userId: string,
  granularity: Granularity,
  periodKeys: readonly string[],
) {
  const rows = ledgerRowsOf(backend, userId)
  const currentPeriodKey = periodKeyOf(Date.now(), granularity)
  const known = [currentPeriodKey, ...rows.map((row) => keyOfRow(row, granularity))]
  const keys = periodKeys.length ? periodKeys : [...new Set(known)].toSorted().toReversed()
  const sumOf = (periodKey: string, direction: LedgerRow['direction']) =>
    rows
      .filter((row) => row.direction === direction && keyOfRow(row, granularity) === periodKey)
      .reduce((sum, { amount }) => sum + amount, 0)
  return {
    currentPeriodKey,
    items: keys.map((periodKey) => ({
      periodKey,
      expense: sumOf(periodKey, 'debit'),
      income: sumOf(periodKey, 'credit'),
    })),
  }
}
