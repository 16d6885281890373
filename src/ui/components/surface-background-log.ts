/*
 * Writes background events to the console and the native log when logging is on. The switch is
 * read anew on each call, so it takes effect at once.
 */
import { isDebugToolsEnabled } from '@/ui/input/debug-tools'
import { detectPlatformRuntime } from '@/platform/bridge'
import { postNativeLog } from '@/platform/native-log'

const SWITCH_KEY = 'cw_surface_bg_log_v1'

function isLogging(): boolean {
  if (detectPlatformRuntime().nativeShell && isDebugToolsEnabled()) return true
  try {
    // Reading localStorage can throw where storage is blocked; logging then stays off and the
    // caller is not disturbed.
    return localStorage.getItem(SWITCH_KEY) === '1'
  } catch {
    return false
  }
}

/** A trace of how wallpapers come and go, for whoever switched it on. */
export function logSurfaceBackground(event: string, fields: Record<string, unknown> = {}): void {
  if (!isLogging()) return
  // Only empty values go; 0 and false are kept because they tell something.
  const told = Object.entries(fields).filter(
    ([, value]) => value !== undefined && value !== null && value !== '',
  )
  console.info('[cw-surface-bg]', event, told.map(([name, value]) => `${name}=${String(value)}`).join(' '))
  // The fields come last, so one named source, event or t replaces the value set here.
  postNativeLog({ source: 'surface.background', event, t: Date.now(), ...Object.fromEntries(told) })
}

/** Long addresses keep their beginning and end. */
export function shortenForLog(value: unknown): string {
  const text = String(value ?? '').trim()
  if (!text) return '-'
  // A text of 100 characters shrinks to 24 + 1 + 16 = 41.
  return text.length <= 48 ? text : `${text.slice(0, 24)}…${text.slice(-16)}`
}
