/*
 * Asks for a time of day through a plugin of the native app and turns each outcome into a
 * PickedTime. Callers get a checked time or a reason, so a rejected plugin call doesn't reach them
 * as an exception.
 */
import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'

interface NativeTimePickerPlugin {
  pickTime(options: { value: string }): Promise<{ value?: unknown } | undefined>
}

export type PickedTime =
  { ok: true; value: string } | { ok: false; reason: 'unsupported' | 'cancelled' | 'invalid' }

const PLUGIN = 'NativeTimePicker'
const FALLBACK = '23:00'

/** Hours and minutes of a 24-hour clock. */
function timeOf(value: unknown): string {
  const text = typeof value === 'string' ? value.trim() : ''
  // Two digits each are required: '07:30' and '23:59' pass, '7:30' and '24:00' give an empty
  // string.
  return /^([01]\d|2[0-3]):[0-5]\d$/.test(text) ? text : ''
}

export function isNativeTimePickerAvailable(): boolean {
  return detectPlatformRuntime().nativeShell && isPluginAvailable(PLUGIN)
}

/** Asks with the phone's own clock, which opens on the given time. */
export async function pickNativeTime(now: string): Promise<PickedTime> {
  if (!isNativeTimePickerAvailable()) return { ok: false, reason: 'unsupported' }
  try {
    const answer = await getPlugin<NativeTimePickerPlugin>(PLUGIN).pickTime({
      value: timeOf(now) || FALLBACK,
    })
    // No answer at all ends up as 'invalid', like a malformed time.
    const value = timeOf(answer?.value)
    return value ? { ok: true, value } : { ok: false, reason: 'invalid' }
  } catch (error) {
    const message = error instanceof Error ? error.message : String(error)
    // A cancelled dialog is known only by the word in the error message; every other failure
    // counts as unsupported.
    return { ok: false, reason: message.includes('cancelled') ? 'cancelled' : 'unsupported' }
  }
}
