/** Money keeps one clock, wherever the phone is. */
export const WALLET_TIME_ZONE = 'Asia/Shanghai'

/**
 * Built once and shared by all functions here. The parts are picked by name, so the American order
 * never shows; h23 makes midnight 00 and not 24.
 */
const FORMAT = new Intl.DateTimeFormat('en-US', {
  timeZone: WALLET_TIME_ZONE,
  hourCycle: 'h23',
  year: 'numeric',
  month: '2-digit',
  day: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
})

type Time = string | number | Date | null | undefined
type Part = 'year' | 'month' | 'day' | 'hour' | 'minute' | 'second'

function partsOf(time: Time): Record<Part, string> | null {
  // new Date(null) would be the start of 1970, so empty values are turned into an invalid date
  // first. A time of 0 counts as empty too.
  const at = new Date(time || NaN)
  if (Number.isNaN(at.getTime())) return null
  const parts = FORMAT.formatToParts(at).map(({ type, value }) => [type, value])
  return Object.fromEntries(parts) as Record<Part, string>
}

export function formatWalletDateTime(time: Time): string {
  const at = partsOf(time)
  return at ? `${at.year}年${at.month}月${at.day}日 ${at.hour}:${at.minute}:${at.second}` : ''
}

export function formatWalletLedgerTime(time: Time): string {
  const at = partsOf(time)
  // Number drops the leading zeros that the formatter adds: 02 becomes 2.
  return at ? `${Number(at.month)}月${Number(at.day)}日 ${at.hour}:${at.minute}` : ''
}

/** Today's times without their date. */
export function formatWalletShortTime(time: Time, now: Time = Date.now()): string {
  const at = partsOf(time)
  if (!at) return ''
  // Compares calendar days in Shanghai, not hours passed: at 00:30 a time forty minutes earlier
  // already carries its date.
  return walletDateKey(time) === walletDateKey(now) ? `${at.hour}:${at.minute}` : formatWalletLedgerTime(time)
}

/** The calendar day as YYYY-MM-DD. */
export function walletDateKey(time: Time): string {
  const at = partsOf(time)
  return at ? `${at.year}-${at.month}-${at.day}` : ''
}
