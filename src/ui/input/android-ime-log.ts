/*
 * Turns keyboard events into short text lines, keeps the newest ones in reactive refs and writes
 * each event to the console. Logging does nothing unless the build has debug tools and the page
 * runs in the native Android shell, so callers needn't check that themselves. The formatting
 * depends on neither that check nor the clock and can be tested alone.
 */
import { ref } from 'vue'
import { detectPlatformRuntime } from '@/platform/bridge'
import { isDebugToolsEnabled } from './debug-tools'

const KEPT_LINES = 40

export interface ImeDebugFields {
  phase?: string
  focused?: boolean
  /** Whether the list follows its newest message. */
  stick?: boolean
  /** The window's inner height. */
  ih?: number
  /** The visual viewport's height. */
  vv?: number
  clientH?: number
  top?: number
  extra?: Record<string, string | number | boolean | null | undefined>
}

export const latestImeDebugLine = ref('')
export const imeDebugLines = ref<string[]>([])

export function formatImeDebugLine(event: string, fields: ImeDebugFields): string {
  // False becomes 0 and is shown, while an unknown flag stays undefined and is left out.
  const flag = (value: boolean | undefined): number | undefined =>
    value === undefined ? value : Number(value)
  // The order here is the order in the line. A name in `extra` that equals one above replaces its
  // value.
  const tokens = {
    ph: fields.phase,
    ih: fields.ih,
    vv: fields.vv,
    cH: fields.clientH,
    top: fields.top,
    f: flag(fields.focused),
    st: flag(fields.stick),
    ...fields.extra,
  }
  const shown = Object.entries(tokens).filter(
    ([, value]) => value !== undefined && value !== null && value !== '',
  )
  return [event, ...shown.map(([name, value]) => `${name}=${value}`)].join(' ')
}

function clockTime(now: Date): string {
  const two = (value: number): string => String(value).padStart(2, '0')
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()].map(two).join(':')
  // Padded to a fixed width, as in 09:05:07.042, so that lines align.
  return `${time}.${String(now.getMilliseconds()).padStart(3, '0')}`
}

/** Steps of the Android keyboard, for a developer who watches the page on a phone. */
export function logAndroidImeDebug(event: string, fields: ImeDebugFields = {}): void {
  if (!isDebugToolsEnabled()) return
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform !== 'android') return
  const line = `${clockTime(new Date())} ${formatImeDebugLine(event, fields)}`
  latestImeDebugLine.value = line
  // With 40 lines kept, the 41st pushes out the oldest.
  imeDebugLines.value = [...imeDebugLines.value, line].slice(-KEPT_LINES)
  const { extra, ...own } = fields
  console.info('[cw-android-ime]', event, JSON.stringify({ ...own, ...extra }))
}
