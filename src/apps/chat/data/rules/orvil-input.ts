/** The largest red packet, in cents. */
export const RED_PACKET_MAX_CENTS = 200_000

export function sanitizeOrvilAmountInput(text: string): string {
  return text.replace(/[^\d.]/g, '')
}

/** Also while it is still being typed: a point may stand at the end. */
export function isOrvilAmountInputValid(text: string): boolean {
  return /^\d+(\.\d{0,2})?$/.test(text)
}

/** None for what isn't an amount above 0. */
export function parseOrvilAmountCents(text: string): number | null {
  const [, units, decimals = ''] = /^(\d*)(?:\.(\d{0,2}))?$/.exec(sanitizeOrvilAmountInput(text)) ?? []
  if (units === undefined) return null
  const cents = Number(units) * 100 + Number(decimals.padEnd(2, '0'))
  return Number.isSafeInteger(cents) && cents > 0 ? cents : null
}

/** What was typed with its decimals filled up; whole amounts stay as they are. */
export function normalizeOrvilAmountText(text: string): string | null {
  const typed = sanitizeOrvilAmountInput(text)
  const at = typed.indexOf('.')
  if (!typed || typed === '.') return null
  if (at < 0) return typed
  return typed.length - at <= 3 ? typed.padEnd(at + 3, '0') : null
}

export function isRedPacketAmountAllowed(cents: number | null): boolean {
  return cents !== null && Number.isInteger(cents) && cents > 0 && cents <= RED_PACKET_MAX_CENTS
}
