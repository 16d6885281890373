/*
 * Writes reveal events to the console and the native log while a switch in local storage is set to
 * '1'.
 */
import { postNativeLog } from '@/platform/native-log'
import { LocalStorageAdapter } from '@/platform/storage'

const SWITCH_KEY = 'cw_wechat_reveal_log_v1'

export function isChatRevealLogEnabled(): boolean {
  try {
    // Read anew for each event, so switching takes effect without a reload.
    return new LocalStorageAdapter().getItem(SWITCH_KEY) === '1'
  } catch {
    return false
  }
}

/** A trace of how replies come onto the screen, for whoever switched it on. */
export function logChatReveal(event: string, fields: Record<string, unknown> = {}): void {
  if (!isChatRevealLogEnabled()) return
  // Zero and false are kept: { a: 0, b: null } is logged as a=0.
  const told = Object.entries(fields).filter(
    ([, value]) => value !== undefined && value !== null && value !== '',
  )
  console.info(
    ['[cw-wechat-reveal]', event, ...told.map(([name, value]) => `${name}=${String(value)}`)].join(' '),
  )
  // The fields come last, so one named source, event or t would replace the entry's own.
  postNativeLog({ source: 'wechat.reveal', event, t: Date.now(), ...Object.fromEntries(told) })
}

export function shortLogId(id: string | null | undefined): string {
  return id?.slice(0, 8) || '-'
}
