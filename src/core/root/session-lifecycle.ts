/*
 * Keeps the user record loaded, ends the session by log-out or after a refusal by the server, and
 * offers the connection and the record to the rest of the app through useWs() and useMe(). A
 * refused session is torn down locally at once, while a log-out first tells the server and waits a
 * limited time for each step. Both ways end in endSession(), which clears the auth session and the
 * app badge. Work that waits on the network compares tokens where a new sign-in could have
 * overtaken it.
 */
import { readonly } from 'vue'
import { setNativeAppBadgeCount } from '@/core/engagement/launcher-badge'
import { getAccessToken, sessionUserId } from '@/core/session/access'
import { apiOrigin } from '@/platform/api-origin'
import { clearAuthSession, hasAuthSession } from '@/platform/auth-session'
import { detectPlatformRuntime } from '@/platform/bridge'
import {
  clearMeUser,
  fetchMeForSession,
  invalidateMeRequests,
  meUser,
  releaseYouthDisableGrace,
  type MeUser,
} from '@/platform/me-record'
import { within } from '@/platform/within'
import { gatewayState, raiseRecoveryRevision, raiseResumeRevision } from './connection'
import { core, coreIfBuilt } from './instances'
import {
  connectSession,
  forgetConnection,
  getConnectedUserId,
  refreshEngagementAfter,
} from './session-connection'

/** Longest wait for one request of the log-out; the user leaves even on a dead line. */
const LOGOUT_STEP_MS = 5000

export async function refreshMe(): Promise<MeUser | null> {
  const token = getAccessToken()
  if (!token || !sessionUserId.value) return null
  return (await fetchMeForSession(apiOrigin(), token, sessionUserId.value)).user
}

/**
 * Cleared after success and failure alike, so a failed load can be tried again by the next call.
 */
let bootstrap: { token: string; done: Promise<void> } | null = null

/** The start asks from two sides at once; they share one request. */
export async function bootstrapMeIfNeeded(): Promise<void> {
  const token = getAccessToken()
  if (!token || !sessionUserId.value || meUser.value) return
  if (bootstrap?.token !== token) {
    // The identity check protects a newer entry: if token A is still loading when B starts, A's
    // end finds B's entry and leaves it alone.
    const own = { token, done: bootstrapMe(token).finally(() => bootstrap === own && (bootstrap = null)) }
    bootstrap = own
  }
  await bootstrap.done
}

async function bootstrapMe(token: string): Promise<void> {
  const { status } = await fetchMeForSession(apiOrigin(), token, sessionUserId.value)
  if (status === 'unauthorized') applySessionInvalidFromClient()
}

/** Ends a session that the server refused; nothing is sent. */
export function applySessionInvalidFromClient(): void {
  // Several requests may report the same refusal; once the session is gone, the later reports do
  // nothing.
  if (!hasAuthSession()) return
  // Goes before endSession() because the teardown may need sessionUserId when no gateway
  // connection was ever asked for.
  teardownGatewaySession()
  endSession()
}

/** Whatever else remembers the user forgets them by itself, see `forgetOnUserChange`. */
function endSession(): void {
  clearAuthSession()
  setNativeAppBadgeCount(0)
}

function teardownGatewaySession(): void {
  // Read before forgetConnection() empties the connected user's id.
  const userId = getConnectedUserId() || sessionUserId.value
  if (userId) releaseYouthDisableGrace(userId)
  coreIfBuilt()?.gateway.disconnect()
  forgetConnection()
  clearMeUser()
}

/**
 * The steps run one after the other, each with its own limit: on Android two of them can take 2 ×
 * 5000 ms, so a dead line holds the user for about ten seconds, elsewhere for about five.
 */
export async function logoutCurrentSession(): Promise<void> {
  const token = getAccessToken()
  invalidateMeRequests()
  if (token) {
    if (detectPlatformRuntime().platform === 'android') await tryInTime(unsubscribeNativePush())
    await tryInTime(tellServer(token))
    // The wait may have outlived the session, and somebody else may have signed in.
    if (hasAuthSession() && getAccessToken() !== token) return
  }
  endSession()
}

async function unsubscribeNativePush(): Promise<void> {
  const push = await import('@/core/push/native-push')
  await push.unsubscribeNativePush()
}

async function tellServer(token: string): Promise<void> {
  const { logoutRequest } = await import('@/account/data/auth-api')
  await logoutRequest(token)
}

/**
 * Neither a timeout nor a failure gets out of here: the first resolves to undefined, the second is
 * logged, and the log-out goes on.
 */
async function tryInTime(step: Promise<void>): Promise<void> {
  await within(step, LOGOUT_STEP_MS, undefined).catch((error: unknown) => {
    console.debug('[cw-session] log-out goes on without', error)
  })
}

export function useWs() {
  return {
    state: readonly(gatewayState),
    sessionUserId,
    connect: connectSession,
    disconnect: teardownGatewaySession,
    // Closes the connection but keeps the user record and the connected user's id, which
    // disconnect above would clear.
    pauseGatewayConnection: () => core().gateway.disconnect(),
    wake: () => core().gateway.hurry(),
  }
}

export function useMe() {
  return { user: meUser, refreshMe }
}

export function notifyConnectionRecovered(): void {
  raiseRecoveryRevision()
  refreshEngagementAfter('connection recovery', getAccessToken() ?? '')
}

/**
 * The revision is raised even when nobody is signed in; the summary needs a token.
 */
export function notifyAppResumed(): void {
  raiseResumeRevision()
  const token = getAccessToken()
  if (token) refreshEngagementAfter('app resume', token)
}
