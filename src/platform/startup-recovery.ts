/*
 * Reports the page's start to the phone's recovery plugin and to the journey events. Milestones go
 * to the phone, with critical ones repeated until they are taken; events that the phone stored
 * come back through a drain and are tracked together with the device snapshot. An accepted surface
 * milestone ties the two together: it ends the heartbeat, allows the notice about a lost recording
 * and starts a drain. All state lives in this module and lasts as long as the page. Without the
 * plugin, the calls do nothing or give neutral values.
 */
import { displayText } from './display/display-text'
import { forwardFatalErrors } from './fatal-errors'
import { trackJourneyEvent } from './journey-events'
import {
  classifyMilestoneAnswer,
  isCriticalMilestone,
  isMilestoneAllowed,
  isMilestoneSuccess,
  MILESTONE_RETRY_DELAYS_MS,
  parseNativePendingEvents,
} from './native-startup-recovery'
import { recoveryPlugin } from './recovery-plugin'

type Payload = Record<string, unknown>

const SURFACE_MILESTONES = ['first_surface_presented', 'youth_mode_lock_presented']
const LOGGED_MILESTONES = ['youth_mode_diagnostic', 'youth_mode_lock_presented']
const HEARTBEAT_MS = 1000

/**
 * Taken when this module is evaluated, so msSincePageLoad() counts from there and not from the
 * start of navigation.
 */
const loadedAt = Date.now()
const startupEpoch = newEpoch()
const sentCritical = new Set<string>()

let heartbeat: ReturnType<typeof setInterval> | undefined
let stopForwarding: (() => void) | undefined
let snapshot: Payload | null = null
let pendingSnapshot: Promise<Payload> | null = null
let surfacePresented = false
/**
 * Stays set until the notice can really be shown, which may be long after the drain that found the
 * crash.
 */
let recordingLost = false
let draining = false
let drainAgain = false

/** Tells the phone how far the page has come; the phone has recovery screens for a page that stops. */
export function notifyStartupMilestone(name: string, payload: Payload = {}): void {
  const phone = recoveryPlugin()
  if (!phone || !isMilestoneAllowed(name, phone.platform)) return
  if (LOGGED_MILESTONES.includes(name)) console.info(`[${phone.platform}-startup] ${name}`, payload)
  // The epoch comes last so that no payload can replace it; all milestones of one page load carry
  // the same one.
  const milestone = { ...payload, startupEpoch }
  if (!isCriticalMilestone(name)) return void attempt(name, milestone)
  if (sentCritical.has(name)) return
  // Marked before the first answer, so a second call during the retries doesn't start another
  // series. The mark stays even when every try fails.
  sentCritical.add(name)
  void insist(name, milestone)
}

/** Android's sign of life until the first surface is there. */
export function startWebHeartbeat(): void {
  const phone = recoveryPlugin()
  // The handle stays set after noteSurface() has cleared the timer, so a heartbeat that has ended
  // isn't started again.
  if (!phone || heartbeat || !isMilestoneAllowed('web_heartbeat', phone.platform)) return
  const beat = () => {
    phone.plugin
      .notifyMilestone({ name: 'web_heartbeat', payload: { startupEpoch } })
      .catch((error: unknown) => console.debug('[cw-startup] heartbeat lost', error))
  }
  beat()
  heartbeat = setInterval(beat, HEARTBEAT_MS)
}

export function installFatalErrorHooks(): void {
  // The stop function is kept after use, so the hooks are installed at most once per page load.
  if (!recoveryPlugin() || stopForwarding) return
  stopForwarding = forwardFatalErrors((error, details) => {
    notifyStartupMilestone('web_fatal_error', error)
    void trackStartupStep('web_fatal_error', { ...error, ...details })
  })
}

export function stopFatalErrorForwarding(): void {
  stopForwarding?.()
}

/** What the phone says of the device; asked until it answers once. */
export async function getCachedDeviceSnapshot(): Promise<Payload> {
  const phone = recoveryPlugin()
  if (!phone) return {}
  if (snapshot) return snapshot
  // Callers that overlap share one request. A failure gives them all an empty object and isn't
  // stored, so the next call asks again.
  pendingSnapshot ??= phone.plugin
    .getDeviceSnapshot()
    .then((answer) => (snapshot = { ...Object(answer) }))
    .catch(() => ({}))
    .finally(() => (pendingSnapshot = null))
  return pendingSnapshot
}

/** Whether this start follows a recovery. The phone says so once. */
export async function consumeNativeSafeStart(): Promise<boolean> {
  try {
    return (await recoveryPlugin()?.plugin.consumeSafeStart())?.safeStart === true
  } catch {
    return false
  }
}

/** Reports what the phone recorded while no page was running. */
export function drainNativePendingEvents(): void {
  if (!recoveryPlugin()) return
  // Calls during a drain are gathered into a single further one, however many there are. It picks
  // up what the phone recorded after the running drain had asked.
  if (draining) {
    drainAgain = true
    return
  }
  draining = true
  void drain().finally(() => {
    draining = false
    if (!drainAgain) return
    drainAgain = false
    drainNativePendingEvents()
  })
}

export function trackFirstSurfacePresented(payload: Payload): void {
  void trackStartupStep('first_surface_presented', payload)
}

export function trackFirstSurfaceProbeTimeout(payload: Payload): void {
  void trackStartupStep('first_surface_probe_timeout', payload)
}

export function trackRecoverySucceeded(payload: Payload = {}): void {
  void trackStartupStep('recovery_succeeded', payload)
}

export function trackAndroidBlockingErrorShown(payload: Payload): void {
  if (recoveryPlugin()?.platform === 'android') void trackStartupStep('blocking_error_shown', payload)
}

export function msSincePageLoad(): number {
  return Math.max(0, Date.now() - loadedAt)
}

async function attempt(name: string, payload: Payload): Promise<boolean> {
  // A missing plugin gives undefined and a rejected call gives null; both are classified as
  // 'retry', so this never throws for a phone that fails.
  const answer = await recoveryPlugin()
    ?.plugin.notifyMilestone({ name, payload })
    .catch(() => null)
  const taken = isMilestoneSuccess(classifyMilestoneAnswer(answer))
  // The surface counts only once the phone has taken the milestone; until then the heartbeat goes
  // on.
  if (taken && SURFACE_MILESTONES.includes(name)) noteSurface()
  return taken
}

async function insist(name: string, payload: Payload): Promise<void> {
  if (await attempt(name, payload)) return
  // Each delay starts after the previous answer. With instant answers the tries fall at 0, 500,
  // 2000 and 6000 ms, and one last try follows the page's load event.
  for (const delay of MILESTONE_RETRY_DELAYS_MS) {
    await new Promise((resolve) => setTimeout(resolve, delay))
    if (await attempt(name, payload)) return
  }
  await pageLoaded()
  await attempt(name, payload)
}

/** Only then is the phone's side sure to be whole. */
async function pageLoaded(): Promise<void> {
  if (document.readyState === 'complete') return
  await new Promise((resolve) => window.addEventListener('load', resolve, { once: true }))
}

function noteSurface(): void {
  // Has to be set before the next steps, because showLostRecording() does nothing without it.
  surfacePresented = true
  clearInterval(heartbeat)
  showLostRecording()
  drainNativePendingEvents()
}

async function drain(): Promise<void> {
  try {
    const answer = await recoveryPlugin()?.plugin.consumePendingEvents()
    // Awaiting each event keeps them in the phone's order. One interrupted recording among them is
    // enough, and later events don't take the flag back.
    for (const { name, payload } of parseNativePendingEvents(answer?.events)) {
      recordingLost ||=
        name.endsWith('.webview.process_terminated') && payload.audioCaptureInterrupted === true
      await trackWithSnapshot(name, payload)
    }
    showLostRecording()
  } catch (error) {
    console.debug('[cw-startup] no events from the phone', error)
  }
}

/**
 * Called both after a drain and after the first surface, since either may come last. The flag is
 * cleared only when the toast function exists, so an early call loses nothing.
 */
function showLostRecording(): void {
  const toast: unknown = Reflect.get(window, '__cw_toast')
  if (!surfacePresented || !recordingLost || typeof toast !== 'function') return
  recordingLost = false
  toast(displayText('页面异常，录音已中断，请重新录制'))
}

async function trackStartupStep(step: string, payload: Payload): Promise<void> {
  const phone = recoveryPlugin()
  if (phone) await trackWithSnapshot(`${phone.platform}.startup.${step}`, payload)
}

async function trackWithSnapshot(eventName: string, payload: Payload): Promise<void> {
  // Fields of the event win over those of the snapshot. A snapshot that fails is empty, so the
  // event still goes out, only without device data.
  trackJourneyEvent(eventName, { ...(await getCachedDeviceSnapshot()), ...payload })
}

function newEpoch(): string {
  // Browsers offer randomUUID only in secure contexts, and older ones not at all. The substitute
  // joins the time and eight random base-36 digits.
  if (typeof crypto?.randomUUID === 'function') return crypto.randomUUID()
  const random = Array.from({ length: 8 }, () => Math.floor(Math.random() * 36).toString(36)).join('')
  return `epoch-${Date.now().toString(36)}-${random}`
}
