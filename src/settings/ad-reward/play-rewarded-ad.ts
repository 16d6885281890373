/*
 * Takes one rewarded ad from its preconditions to its result: plugin, user and platform are
 * checked, the configuration is read, a session is opened at the server, the ad is shown and the
 * grant awaited. The session's id ties the later requests to one play, so no ad is shown before
 * the server has given one. Steps that fail become a text view, and runRewardedAd logs the
 * outcome. Hooks let the caller follow along.
 */
import { getAuthSession } from '@/platform/auth-session'
import { addPluginListener, detectPlatformRuntime, getPlugin, isPluginAvailable } from '@/platform/bridge'
import { newClientId } from '@/platform/client-ids'
import { ABOUT_VERSION } from '../data/product-update-notes'
import { adPlatform, adVersionCode, fetchAdConfig, postAd, reportAd } from './ad-api'
import {
  AD_PLACEMENT_KEY,
  adAmountText,
  adsLeftToday,
  amountOf,
  resolveAdPlacement,
  type AdPlacement,
  type AdSessionReward,
} from './ad-placement'
import { adFailureView, adGrantView, adTextView, type AdRewardView, type GrantStatus } from './ad-reward-view'

const PLUGIN = 'Ads'
/**
 * One limit for all the grant tries together, not for each.
 */
const GRANT_WAIT_MS = 12_000
const GRANT_TRIES = 3
const MAX_SNAPSHOT = 4000

interface AdsPlugin {
  requestTracking(): Promise<unknown>
  initialize(options: { provider: string; appId: string; placementId: string }): Promise<unknown>
  /** Ends when the ad is closed. */
  showRewarded(options: {
    provider: string
    placementId: string
    userId: string
    sessionId: string
  }): Promise<{ rewarded?: unknown }>
}

export interface AdPlayHooks {
  beforeShow?: () => void
  /** The ad is on screen. */
  onVisible?: () => void
  /** The ad was watched; the reward is asked for. */
  onGranting?: () => void
}

interface AdSession extends AdSessionReward {
  id: string
}

/**
 * The id is the server's text, so it is encoded to remain a single path segment.
 */
const sessionPath = (id: string, what: string): string => `/v1/ad/sessions/${encodeURIComponent(id)}/${what}`

/** Only an iPhone asks its owner. */
export async function requestAdTracking(): Promise<void> {
  if (detectPlatformRuntime().platform !== 'ios' || !isPluginAvailable(PLUGIN)) return
  await getPlugin<AdsPlugin>(PLUGIN)
    .requestTracking()
    .catch((error: unknown) => console.debug('[cw-ads] no answer about tracking', error))
}

/** Plays one ad and has its reward given. Every failure ends in a view. */
export async function runRewardedAd(hooks: AdPlayHooks = {}): Promise<AdRewardView> {
  const { view, sessionId } = await playRewardedAd(hooks)
  // A view without a log code, such as the one for '未登录', leaves no entry. The report isn't
  // awaited, so it can't delay the result.
  if (view.log && getAuthSession()) {
    void reportAd('/v1/ad/play-logs', {
      platform: detectPlatformRuntime().platform,
      placementKey: AD_PLACEMENT_KEY,
      result: view.log,
      ...(sessionId && { sessionId }),
      ...(view.detail && { detail: view.detail }),
    })
  }
  return view
}

/**
 * Refusals before a session exists carry no id; from then on each return includes it, so the log
 * can name the play.
 */
async function playRewardedAd(hooks: AdPlayHooks): Promise<{ view: AdRewardView; sessionId?: string }> {
  const refuse = (text: string) => ({ view: adTextView(text) })
  if (!isPluginAvailable(PLUGIN)) return refuse('这个包没有广告插件')
  const user = getAuthSession()
  if (!user) return refuse('未登录')
  const platform = adPlatform()
  if (!platform) return refuse('只有壳里能播')

  const versionCode = await adVersionCode()
  const config = await fetchAdConfig(platform, versionCode).catch(() => null)
  if (!config) return refuse('配置没读到')
  const placement = resolveAdPlacement(config)
  // The plugin can't be initialized without provider and app id, so a placement lacking either
  // counts as ads being off.
  if (!placement?.provider || !placement.appId) return refuse('广告没开')
  const session = await openAdSession({ platform, versionCode }, placement)
  // openAdSession answers with a string when there is no session, and that string is the text for
  // the user.
  if (typeof session === 'string') return refuse(session)

  const reportView = (shown: boolean) => reportAd(sessionPath(session.id, 'view'), { shown })
  try {
    if (!(await showAd(placement, { userId: user.userId, sessionId: session.id }, hooks, reportView))) {
      // When the ad did appear, this follows an earlier report with `shown: true`.
      await reportView(false)
      return { view: adTextView('没有观看完成'), sessionId: session.id }
    }
    // The session decides whether there is a reward, not the configuration. Without one,
    // onGranting isn't called and no grant is requested.
    if (!session.rewardEnabled) return { view: adTextView('观看完成'), sessionId: session.id }
    hooks.onGranting?.()
    const status = await waitForGrant(session.id)
    // The count was read before this play and still includes it: 2 means one more may follow, 1
    // means none. An unknown count is treated as 0.
    const mayGoOn = placement.rewardEnabled && (adsLeftToday(config) ?? 0) > 1
    return { view: adGrantView(status, adAmountText(session), mayGoOn), sessionId: session.id }
  } catch (failure) {
    await reportView(false)
    return { view: adFailureView(failure), sessionId: session.id }
  }
}

/** The play as the server knows it, or why there is none. */
async function openAdSession(
  device: { platform: string; versionCode: number },
  { rewardLabel }: AdPlacement,
): Promise<AdSession | string> {
  // Platform and version code are the same values the configuration was fetched with.
  const asked = {
    placementKey: AD_PLACEMENT_KEY,
    ...device,
    aboutVersion: ABOUT_VERSION,
    clientRequestId: newClientId(),
  }
  try {
    const { ok, fields } = await postAd('/v1/ad/sessions', asked)
    if (!ok) return refusalText(fields.error)
    const { sessionId, rewardEnabled, rewardAmount, rewardAsset } = fields
    // The later view and grant requests have the id in their path, so an answer without one is as
    // good as a failure.
    if (typeof sessionId !== 'string' || !sessionId) return '会话没建成'
    // The label is taken from the configuration's placement, the other values from the session
    // answer.
    return {
      id: sessionId,
      rewardEnabled: rewardEnabled === true,
      rewardAmount: amountOf(rewardAmount),
      rewardAsset: typeof rewardAsset === 'string' ? rewardAsset : '',
      rewardLabel,
    }
  } catch {
    return '会话没建成'
  }
}

/**
 * Codes not listed here read as '会话没建成'. The texts double as keys of LOG_CODES, so changing one
 * here alone would stop its play log.
 */
function refusalText(error: unknown): string {
  if (error === 'ad_daily_cap') return '今天次数用完了'
  const isClosed = error === 'ad_placement_unavailable' || error === 'store_review_closed'
  return isClosed ? '广告没开' : '会话没建成'
}

/** Answers whether the ad was watched to its end. */
async function showAd(
  { provider, appId, placementId }: AdPlacement,
  who: { userId: string; sessionId: string },
  { beforeShow, onVisible }: AdPlayHooks,
  reportView: (shown: boolean) => Promise<void>,
): Promise<boolean> {
  const ads = getPlugin<AdsPlugin>(PLUGIN)
  // Comes before beforeShow, so the hook doesn't fire when the plugin can't be initialized.
  await ads.initialize({ provider, appId, placementId })
  beforeShow?.()

  // The event can arrive more than once. The flag limits the report to the first, while the hook
  // hears each one.
  let wasSeen = false
  const seen = () => {
    if (!wasSeen) void reportView(true)
    wasSeen = true
    onVisible?.()
  }
  // The listeners must be in place before showRewarded, because that call ends only when the ad is
  // closed and the events come in between.
  const listeners = await Promise.all([
    listen('rewardedVisible', seen),
    listen('rewardedPlatform', (data) => sendSnapshot(data, who.sessionId)),
  ])
  try {
    const { rewarded } = await ads.showRewarded({ provider, placementId, ...who })
    return rewarded === true
  } finally {
    // Removal has to happen after a failure too; otherwise these handlers would also hear the next
    // ad and report it under this session's id.
    for (const remove of listeners) remove()
  }
}

/** An ad plays also for a page that can't listen. */
const listen = (event: string, handler: (data: unknown) => void): Promise<() => void> =>
  addPluginListener(PLUGIN, event, handler).catch(() => () => undefined)

/**
 * Only text is passed on, trimmed first and then cut to 4000 characters. Other data or blank text
 * sends nothing, and neither does a user without a session.
 */
function sendSnapshot(data: unknown, sessionId: string): void {
  const { payload } = Object(data) as { payload?: unknown }
  const report = typeof payload === 'string' ? payload.trim().slice(0, MAX_SNAPSHOT) : ''
  if (report && getAuthSession()) void reportAd('/v1/ad/platform-snapshots', { payload: report, sessionId })
}

/**
 * Ends early on 'granted' or 'closed'. A 'pending', a refusal and a failed request each use up a
 * try, so 'pending' followed by 'granted' returns on the second. When the tries or the time run
 * out, the answer is 'later'.
 */
async function waitForGrant(sessionId: string): Promise<GrantStatus> {
  const deadline = new AbortController()
  // Aborting stops the request under way, and the loop condition then keeps a new one from
  // starting.
  const timer = setTimeout(() => deadline.abort(), GRANT_WAIT_MS)
  try {
    for (let tries = 0; tries < GRANT_TRIES && !deadline.signal.aborted; tries++) {
      const status = await askForGrant(sessionId, deadline.signal)
      if (status === 'granted' || status === 'closed') return status
    }
    return 'later'
  } finally {
    clearTimeout(timer)
  }
}

/**
 * An aborted or failed request gives undefined, which the loop treats like any status that settles
 * nothing.
 */
async function askForGrant(sessionId: string, signal: AbortSignal): Promise<unknown> {
  try {
    const { ok, fields } = await postAd(sessionPath(sessionId, 'grant'), {}, { signal })
    return ok ? fields.status : undefined
  } catch {
    return undefined
  }
}
