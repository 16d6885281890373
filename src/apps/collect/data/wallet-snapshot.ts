/*
 * Rebuilds a stored payment from untrusted data as a fixed set of fields. The required ones are
 * read first and any failure gives null; optional texts and times are then added where they hold
 * something. Times come out in UTC ISO form and amounts as whole cents.
 */
import { isDictionary, oneOf, trimmedText } from '@/platform/read-values'
import type { WalletSnapshot } from './collect-records'

const TEXTS = [
  'note',
  'noteDisplayText',
  'noteZh',
  'senderName',
  'receiverName',
  'senderCharacterId',
  'receiverCharacterId',
] as const
const TIMES = ['acceptedAt', 'claimedAt', 'refundedAt'] as const

/** The frozen record, when it is whole; nothing that isn't known is carried over. */
export function normalizeWalletSnapshot(raw: unknown): WalletSnapshot | null {
  if (!isDictionary(raw) || raw.version !== 1) return null
  const kind = oneOf(['red_packet', 'transfer'], raw.kind)
  const status = oneOf(['pending', 'received', 'refunded', 'expired_refunded'], raw.status)
  const amount = centsOf(raw.amount)
  const statusText = trimmedText(raw.statusText)
  const createdAt = isoOf(raw.createdAt)
  if (!kind || !status || !amount || !statusText || !createdAt) return null
  const given = [
    ...TEXTS.map((field) => [field, trimmedText(raw[field])]),
    ...TIMES.map((field) => [field, isoOf(raw[field])]),
  ].filter(([, value]) => value)
  return { version: 1, kind, amount, status, statusText, createdAt, ...Object.fromEntries(given) }
}

function centsOf(value: unknown): number | null {
  // Number('') and Number(null) are 0, so blank and foreign values are made NaN before the
  // conversion.
  const isGiven = typeof value === 'number' || trimmedText(value) !== ''
  const cents = isGiven ? Number(value) : NaN
  // '1205' gives 1205, while 0, 12.5 and anything beyond the safe integers give null.
  return Number.isSafeInteger(cents) && cents > 0 ? cents : null
}

function isoOf(value: unknown): string {
  const time = Date.parse(trimmedText(value))
  // toISOString throws on an invalid date, hence the check before it.
  return Number.isNaN(time) ? '' : new Date(time).toISOString()
}
