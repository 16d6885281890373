import { detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import {
  classifyMilestoneAnswer,
  isMilestoneSuccess,
  MILESTONE_RETRY_DELAYS_MS,
} from '@/platform/native-startup-recovery'
import { recoveryPlugin } from '@/platform/recovery-plugin'
import { failureMessage } from './failure-message'
import type { DefinedAccessors } from './runtime-shims'
import { within } from '../within'

type StartupMode = 'full' | 'lite'

interface StartupModePlugin {
  getStartupMode(): Promise<{ mode?: unknown } | null>
}

export interface StartupModules {
  /** Its promise is kept when the full app is mounted. */
  full: () => Promise<{ fullAppStartup: Promise<void> }>
  /** Loading it starts the recovery surface. */
  lite: () => Promise<unknown>
}

const MODE_ANSWER_MS = 500

/** The page's first module: makes old web views able, asks the phone which start-up to run, and runs it. */
export async function startPage(modules: StartupModules): Promise<void> {
  try {
    if (!isRecentWebView()) await addWhatIsMissing()
    const mode = await resolveStartupMode()
    if (mode === 'lite') return void (await modules.lite())
    const { fullAppStartup } = await modules.full()
    fullAppStartup.catch((error: unknown) => console.error('[cw-startup] startup failed', error))
  } catch (error) {
    console.error('[cw-startup] entry load failed', error)
    await reportEntryFailure(error)
  }
}

async function resolveStartupMode(): Promise<StartupMode> {
  if (recoveryPlugin()?.platform !== 'android') return 'full'
  try {
    const asked = getPlugin<StartupModePlugin>('StartupRecovery').getStartupMode()
    return (await within(asked, MODE_ANSWER_MS, null))?.mode === 'lite' ? 'lite' : 'full'
  } catch {
    return 'full' // recovery must never stand in the way of a normal start
  }
}

/** The module that reports milestones may be the very one that didn't load, so the entry tells it itself. */
async function reportEntryFailure(error: unknown): Promise<void> {
  const phone = recoveryPlugin()
  if (!phone) return
  const payload = { message: failureMessage(error), startupEpoch: newEpoch() }
  for (const delay of [0, ...MILESTONE_RETRY_DELAYS_MS]) {
    if (delay) await new Promise((resolve) => setTimeout(resolve, delay))
    const answer = await phone.plugin
      .notifyMilestone({ name: 'web_entry_load_failed', payload })
      .catch(() => null)
    if (isMilestoneSuccess(classifyMilestoneAnswer(answer))) return
  }
}

/** The newest of all that `runtime-shims` adds: who has it lacks none of them, and needn't load them. */
const isRecentWebView = () => typeof URL.canParse === 'function'

async function addWhatIsMissing(): Promise<void> {
  const { installRelativeIndex, installRuntimeShims } = await import('./runtime-shims')
  const { nativeShell, platform } = detectPlatformRuntime()
  if (nativeShell && platform === 'android') {
    const defined = installRelativeIndex()
    if (defined.arrayAt || defined.stringAt) queueMicrotask(() => void reportOldWebView(defined))
  }
  installRuntimeShims()
}

async function reportOldWebView(defined: DefinedAccessors): Promise<void> {
  try {
    const { trackJourneyEvent } = await import('@/platform/journey-events')
    const userAgent = navigator.userAgent?.slice(0, 240) || null
    trackJourneyEvent('android.legacy.at_polyfill_applied', { ...defined, userAgent })
  } catch (error) {
    console.debug('[cw-startup] old web view not reported', error)
  }
}

function newEpoch(): string {
  return typeof crypto?.randomUUID === 'function' ? crypto.randomUUID() : `entry-${Date.now().toString(36)}`
}
