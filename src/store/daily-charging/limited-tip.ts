import { getSessionUserId } from '@/core/session/access'

const PREFIX = 'daily_charging_limited_tip_ack:'
const DAY = /^\d{4}-\d{2}-\d{2}$/

export const limitedTipAckKey = (userId: string): string => PREFIX + userId

/** The reward day on which the user has read that these batteries expire, '' when there is none. */
export function readLimitedTipAck(): string {
  try {
    const day = localStorage.getItem(limitedTipAckKey(getSessionUserId())) ?? ''
    return DAY.test(day) ? day : ''
  } catch {
    return ''
  }
}

export function storeLimitedTipAck(triggerDate: string | undefined): void {
  const userId = getSessionUserId()
  if (!userId || !triggerDate) return
  try {
    localStorage.setItem(limitedTipAckKey(userId), triggerDate)
  } catch {
    // Then the tip comes once more.
  }
}

/** Returns the keys that were removed. */
export function clearLimitedTipAcks(): string[] {
  const keys = Object.keys(localStorage).filter((key) => key.startsWith(PREFIX))
  for (const key of keys) localStorage.removeItem(key)
  return keys
}
