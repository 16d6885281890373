/*
 * Decides whether a user may be asked for an app rating now, and passes the request on to the
 * native plugin. noteFirstSeen starts a waiting time; runAppReviewPrompt then goes through device,
 * server config, first visit, version, last request, last failure and message count, and the first
 * check that fails ends the run as 'blocked'. The record in local storage is kept per user and
 * carries these limits from one launch to the next.
 */
import { syncAppReviewTally } from '@/core/engagement/review-tally'
import { detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'
import { trackJourneyEvent } from '@/platform/journey-events'
import { loadNativeAppInfo } from '@/platform/native-app-info'
import { LocalStorageAdapter } from '@/platform/storage'
import { createRemoteConfig } from './remote-config'

const DAY_MS = 86_400_000
const FAILURE_PAUSE_MS = DAY_MS
const PLUGIN = 'AppReview'
const DOTTED_VERSION = /^\d+\.\d+(\.\d+)?$/

interface AppReviewPromptConfig {
  enabled: boolean
  minFirstSeenDays: number
  minLoadedNpcMessages: number
  requestIntervalDays: number
  perBuildOnce: boolean
}

export const fetchAppReviewPromptConfig = createRemoteConfig<AppReviewPromptConfig>({
  path: '/v1/app-review-prompt/config',
  // One limit that is missing or not a number voids the whole config, so no check compares against
  // undefined. The flags lean to the cautious side: enabled must be exactly true, while
  // perBuildOnce is off only when it is exactly false.
  read({ enabled, minFirstSeenDays, minLoadedNpcMessages, requestIntervalDays, perBuildOnce }) {
    const limits = { minFirstSeenDays, minLoadedNpcMessages, requestIntervalDays }
    if (Object.values(limits).some((limit) => typeof limit !== 'number')) return null
    return {
      ...(limits as Record<keyof typeof limits, number>),
      enabled: enabled === true,
      perBuildOnce: perBuildOnce !== false,
    }
  },
  outlivesFailure: false,
})

export interface AppReviewContext {
  userId: string
  chatMessages: Parameters<typeof syncAppReviewTally>[1]
  meetMessages: Parameters<typeof syncAppReviewTally>[2]
}

const storage = new LocalStorageAdapter()

type Field = 'firstSeenAt' | 'lastRequestedAt' | 'requestedVersion' | 'lastFailedAt'

/** What is remembered of this user's requests. */
function reviewRecord(userId: string) {
  const keyOf = (field: Field) => `cw.appReview:${userId}:${field}`
  return {
    version: () => storage.getItem(keyOf('requestedVersion')) ?? '',
    time(field: Exclude<Field, 'requestedVersion'>): number | null {
      // Number(null) is 0 and Number('abc') is NaN, so an absent or garbled entry comes out as
      // null.
      const time = Number(storage.getItem(keyOf(field)))
      return Number.isFinite(time) && time > 0 ? time : null
    },
    write: (field: Field, value: string | number) => storage.setItem(keyOf(field), String(value)),
  }
}

export function noteFirstSeen(userId: string): void {
  const record = reviewRecord(userId)
  // An existing time stays, because overwriting it would start the waiting time anew.
  if (!record.time('firstSeenAt')) record.write('firstSeenAt', Date.now())
}

export function canRequestAppReview(): boolean {
  const { nativeShell, platform } = detectPlatformRuntime()
  return nativeShell && platform === 'ios' && isPluginAvailable(PLUGIN)
}

export async function requestAppReview(): Promise<boolean> {
  if (!canRequestAppReview()) return false
  // The plugin's answer is dropped: true says that the call went through, not that a dialog was
  // seen or a rating given.
  await getPlugin<{ requestReview(): Promise<unknown> }>(PLUGIN).requestReview()
  return true
}

async function storeVersionKey(): Promise<string> {
  const info = await loadNativeAppInfo().catch(() => null)
  return info?.nativeAppVersion.trim() || 'unknown'
}

type Outcome = 'blocked' | 'failed' | 'declined' | 'requested'

/** Asks the phone for its rating dialog, if this user has seen enough and wasn't asked lately. */
export async function runAppReviewPrompt(context: AppReviewContext): Promise<Outcome> {
  const { userId, chatMessages, meetMessages } = context
  if (!canRequestAppReview() || !userId.trim()) return 'blocked'
  const config = await fetchAppReviewPromptConfig()
  if (!config?.enabled) return 'blocked'

  const storeVersion = await storeVersionKey()
  const record = reviewRecord(userId)
  const now = Date.now()
  const firstSeenAt = record.time('firstSeenAt')
  // null, for something that hasn't happened, isn't recent. With a limit of 3 days, 2 days and 23
  // hours is recent and exactly 3 days is not; a time ahead of the clock also counts as recent.
  const isRecent = (time: number | null, withinMs: number) => time !== null && now - time < withinMs
  if (!firstSeenAt || isRecent(firstSeenAt, config.minFirstSeenDays * DAY_MS)) return 'blocked'
  // Older clients named the build in another way: that request counts as one of this version.
  if (record.version() && !DOTTED_VERSION.test(record.version())) {
    // A stored '412' on version 1.4.0 turns into '1.4.0', so the perBuildOnce check blocks until
    // the version changes.
    record.write('requestedVersion', storeVersion)
  }
  if (config.perBuildOnce && record.version() === storeVersion) return 'blocked'
  if (isRecent(record.time('lastRequestedAt'), config.requestIntervalDays * DAY_MS)) return 'blocked'
  if (isRecent(record.time('lastFailedAt'), FAILURE_PAUSE_MS)) return 'blocked'
  const loadedNpcMessageCount = syncAppReviewTally(userId, chatMessages, meetMessages)
  if (loadedNpcMessageCount < config.minLoadedNpcMessages) return 'blocked'

  const details = {
    storeVersion,
    loadedNpcMessageCount,
    daysSinceFirstSeen: Math.floor((now - firstSeenAt) / DAY_MS),
    surface: `${detectPlatformRuntime().platform}_native`,
    config,
  }
  trackJourneyEvent('app_review_prompt.eligible', details)
  try {
    // 'declined' comes only from the device check failing now though it passed above; nothing is
    // recorded, so a later run may try again.
    if (!(await requestAppReview())) return 'declined'
  } catch (error) {
    // A failure stores no version and no request time, so it costs a day's pause and not the whole
    // interval.
    record.write('lastFailedAt', now)
    const reason = error instanceof Error ? error.message : String(error)
    trackJourneyEvent('app_review_prompt.failed', { ...details, error: reason })
    return 'failed'
  }
  record.write('lastRequestedAt', now)
  record.write('requestedVersion', storeVersion)
  trackJourneyEvent('app_review_prompt.requested', details)
  return 'requested'
}
