import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'
import { classifyMilestoneAnswer, MILESTONE_RETRY_DELAYS_MS } from '@/platform/native-startup-recovery'
import { failureMessage } from './failure-message'
import { installRelativeIndex, installRuntimeShims } from './runtime-shims'
import { within } from './within'

type StartupMode = 'full' | 'lite'

interface StartupRecoveryPlugin {
  getStartupMode(): Promise<{ mode?: unknown } | null>
  notifyMilestone(milestone: { name: string; payload: Record<string, unknown> }): Promise<unknown>
}

export interface StartupModules {
  /** Resolves when the full app is mounted. */
  full: () => Promise<{ fullAppStartup: Promise<void> }>
  /** Loading it starts the recovery surface. */
  lite: () => Promise<unknown>
}

const MODE_ANSWER_MS = 500

/** The page's first module: makes old web views able, asks the phone which start-up to run, and runs it. */
export async function startPage(modules: StartupModules): Promise<void> {
  addWhatIsMissing()
  const mode = await resolveStartupMode()
  try {
    if (mode === 'lite') return void (await modules.lite())
    const { fullAppStartup } = await modules.full()
    fullAppStartup.catch((error: unknown) => console.error('[cw-startup] startup failed', error))
  } catch (error) {
    console.error('[cw-startup] entry load failed', error)
    await reportEntryFailure(error)
  }
}

export async function resolveStartupMode(): Promise<StartupMode> {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform !== 'android' || !isPluginAvailable('StartupRecovery')) return 'full'
  try {
    const answer = await within(startupRecovery().getStartupMode(), MODE_ANSWER_MS, null)
    return answer?.mode === 'lite' ? 'lite' : 'full'
  } catch {
    return 'full' // recovery must never stand in the way of a normal start
  }
}

/** The rest of the way to the phone isn't loaded when this happens, so the entry brings its own. */
export async function reportEntryFailure(error: unknown): Promise<void> {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (!nativeShell || platform === 'web' || !isPluginAvailable('StartupRecovery')) return
  const payload = { message: failureMessage(error), startupEpoch: newEpoch() }
  for (const delay of [0, ...MILESTONE_RETRY_DELAYS_MS]) {
    if (delay) await new Promise((resolve) => setTimeout(resolve, delay))
    const answer = await startupRecovery()
      .notifyMilestone({ name: 'web_entry_load_failed', payload })
      .catch(() => null)
    if (classifyMilestoneAnswer(answer) !== 'retry') return
  }
}

function addWhatIsMissing(): void {
  const { nativeShell, platform } = detectPlatformRuntime()
  if (nativeShell && platform === 'android') {
    const defined = installRelativeIndex()
    if (defined.arrayAt || defined.stringAt) queueMicrotask(() => void reportOldWebView(defined))
  }
  installRuntimeShims()
}

async function reportOldWebView(defined: { arrayAt: boolean; stringAt: boolean }): Promise<void> {
  const { trackJourneyEvent } = await import('@/platform/journey-events')
  trackJourneyEvent('android.legacy.at_polyfill_applied', {
    ...defined,
    userAgent: navigator.userAgent?.slice(0, 240) || null,
  })
}

function startupRecovery(): StartupRecoveryPlugin {
  return getPlugin<StartupRecoveryPlugin>('StartupRecovery')
}

function newEpoch(): string {
  return typeof crypto?.randomUUID === 'function' ? crypto.randomUUID() : `entry-${Date.now().toString(36)}`
}
