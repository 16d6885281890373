/** What the phone and the page agree on while the page starts. Free of imports: the entry carries it. */

/** How often the phone is told again of a milestone that it must know. */
export const MILESTONE_RETRY_DELAYS_MS = [500, 1500, 4000] as const

const CRITICAL_MILESTONES = [
  'web_js_started',
  'first_surface_presented',
  'youth_mode_lock_presented',
  'web_entry_load_failed',
  'web_mount_failed',
]

const PASSED_EVENTS = [
  'ios.startup.recovery_shown',
  'ios.startup.recovery_clicked',
  'ios.webview.process_terminated',
  'ios.webview.recovery_escalated',
  'ios.webview.recovery_succeeded',
  'ios.webview.recovery_failed',
  'android.startup.recovery_shown',
  'android.startup.recovery_clicked',
  'android.webview.process_terminated',
  'android.webview.recovery_succeeded',
]

export type MilestoneAnswer = 'accepted' | 'duplicate' | 'legacy_stop' | 'retry'

export interface NativeStartupEvent {
  name: string
  payload: Record<string, unknown>
}

export function classifyMilestoneAnswer(answer: unknown): MilestoneAnswer {
  if (typeof answer !== 'object' || answer === null) return 'retry'
  const { accepted, duplicate } = answer as Record<string, unknown>
  if (accepted === true) return duplicate === true ? 'duplicate' : 'accepted'
  // Older phone apps take every milestone and don't say so.
  return accepted === false ? 'retry' : 'legacy_stop'
}

export function isMilestoneSuccess(answer: MilestoneAnswer): boolean {
  return answer !== 'retry'
}

export function isCriticalMilestone(name: string): boolean {
  return CRITICAL_MILESTONES.includes(name)
}

export function isMilestoneAllowed(name: string, platform: string): boolean {
  return platform === 'android' || (platform === 'ios' && name !== 'web_heartbeat')
}

/** What the phone recorded while no page could, as far as it may be passed on. */
export function parseNativePendingEvents(events: unknown): NativeStartupEvent[] {
  if (!Array.isArray(events)) return []
  return events.flatMap((event: unknown) => {
    const { name, payload, createdAtMs } = Object(event) as Record<string, unknown>
    if (typeof name !== 'string' || !PASSED_EVENTS.includes(name)) return []
    const nativeCreatedAtMs = typeof createdAtMs === 'number' ? createdAtMs : null
    return [{ name, payload: { ...Object(payload), nativeCreatedAtMs } }]
  })
}
