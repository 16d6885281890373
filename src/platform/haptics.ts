/*
 * Turns named interface moments into vibrations through the native shell's plugins. Each request
 * passes one gate, which drops it outside the shell, while haptics are switched off, or when the
 * same kind comes again too soon; what remains is mapped to an impact, a warning or a double
 * notice pulse. The switch and the last played kind are module state, so they hold for every
 * caller at once.
 */
import { detectPlatformRuntime, getPlugin } from './bridge'

export type HapticKind =
  | 'dock-tap'
  | 'voice-start'
  | 'voice-send'
  | 'voice-cancel'
  | 'voice-cancel-enter'
  | 'voice-cancel-exit'
  | 'selection'
  | 'together-unlock-threshold'
  | 'done'
  | 'notice'

interface HapticsPlugin {
  impact(options: { style: 'LIGHT' | 'MEDIUM' }): Promise<void>
  notification(options: { type: 'WARNING' }): Promise<void>
  vibrate(options: { duration: number }): Promise<void>
}

interface NoticeHapticsPlugin {
  pulse(): Promise<void>
}

/** A finger that trembles on a threshold gives one effect, not a rattle. */
const SAME_KIND_PAUSE_MS = 100
const NOTICE_PULSE_MS = 80
const NOTICE_PAUSE_MS = 200

let enabled = true
let last: { kind: HapticKind; at: number } | null = null

/** Only phones feel anything. Callers go on without waiting. */
export function playHaptic(kind: HapticKind): Promise<void> {
  // The catch only logs, but it also marks the promise as handled, so a caller that ignores the
  // result causes no unhandled rejection. The original promise is returned, so a caller that
  // awaits it still sees the failure.
  const played = play(kind)
  played.catch((error: unknown) => console.debug('[cw-haptics] not played', kind, error))
  return played
}

export function setHapticsEnabled(next: boolean): void {
  enabled = next
}

/** Makes the plugin ready, so that the first touch isn't late. */
export function preloadHaptics(): void {
  if (detectPlatformRuntime().nativeShell) haptics()
}

export function readHapticsEnabledFromUiPrefs(uiPrefs: unknown): boolean {
  // Object() turns null and undefined into an empty object, so missing preferences can be read
  // without a check. Anything but a stored false counts as enabled.
  const { haptics: choice } = Object(uiPrefs) as { haptics?: unknown }
  return (Object(choice) as { enabled?: unknown }).enabled !== false
}

async function play(kind: HapticKind): Promise<void> {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || !enabled) return
  const now = Date.now()
  // Only the last played kind is compared. With one at 0 ms, a repeat at 99 ms is dropped and one
  // at 100 ms plays; a dropped repeat doesn't move the stored time, so a steady stream still plays
  // now and then.
  if (last?.kind === kind && now - last.at < SAME_KIND_PAUSE_MS) return
  last = { kind, at: now }

  if (kind === 'notice') return platform === 'ios' ? pulse() : vibrateTwice()
  if (kind === 'voice-cancel') return haptics().notification({ type: 'WARNING' })
  const medium = kind === 'voice-start' || kind === 'voice-cancel-enter'
  return haptics().impact({ style: medium ? 'MEDIUM' : 'LIGHT' })
}

async function pulse(): Promise<void> {
  await getPlugin<NoticeHapticsPlugin>('NoticeHaptics')
    .pulse()
    .catch((error: unknown) => console.debug('[cw-haptics] no pulse', error))
}

async function vibrateTwice(): Promise<void> {
  await haptics().vibrate({ duration: NOTICE_PULSE_MS })
  await new Promise((resolve) => setTimeout(resolve, NOTICE_PAUSE_MS))
  // The switch may have been turned off during the pause, so it is read again before the second
  // pulse.
  if (enabled) await haptics().vibrate({ duration: NOTICE_PULSE_MS })
}

function haptics(): HapticsPlugin {
  return getPlugin<HapticsPlugin>('Haptics')
}
