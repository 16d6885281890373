import { clearWalletAccountCache } from '@/apps/chat/data/wallet-account-cache'
import { clearBondLevels } from '@/characters/life/data/bond-levels'
import { clearWishReadyNotifications } from '@/creator/data/wish-notices'
import { patchMe } from '@/core/profile/patch-me'
import { resetPageAutoActionState } from '@/core/profile/page-auto-actions'
import { getAccessToken, getSessionUserId, sessionUserId } from '@/core/session/access'
import { getActingCharacterId } from '@/core/session/acting-identity'
import { logoutRequest } from '@/account/data/auth-api'
import { markGatewayFreshConnect } from '@/core/sync/quiet-gate'
import { apiOrigin, clientSurface, gatewayWsUrl } from '@/platform/api-origin'
import { authSession, clearAuthSession } from '@/platform/auth-session'
import { detectPlatformRuntime } from '@/platform/bridge'
import {
  clearMeUser,
  fetchMeForSession,
  invalidateMeRequests,
  mergeMeUser,
  meUser,
  releaseYouthDisableGrace,
  restoreYouthDisableGrace,
  type MeUser,
} from '@/platform/me-record'
import { useShellNavigation } from '@/shell/navigation/use-shell-navigation'
import { connectedUser, gatewayState, raiseRecoveryRevision, raiseResumeRevision } from './connection'
import { fetchEngagementSummary, setNativeAppBadgeCount } from './engagement'
import { core, coreIfBuilt } from './instances'
import { isRenderableFor, loadShell } from './shell-profile'

/** Longest wait for one request of the log-out; the user leaves even on a dead line. */
const LOGOUT_STEP_MS = 5000

export async function refreshMe(): Promise<MeUser | null> {
  const token = getAccessToken()
  if (!token || !sessionUserId.value) return null
  return (await fetchMeForSession(apiOrigin(), token, sessionUserId.value)).user
}

export async function bootstrapMeIfNeeded(): Promise<void> {
  const token = getAccessToken()
  if (!token || !sessionUserId.value || meUser.value) return
  const { status } = await fetchMeForSession(apiOrigin(), token, sessionUserId.value)
  if (status === 'unauthorized') applySessionInvalidFromClient()
}

export function isGatewaySessionInvalidConnectError(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return false
  const { code, message } = error as { code?: unknown; message?: unknown }
  if (typeof code === 'string' && code.trim() === 'session_invalid') return true
  return (typeof message === 'string' ? message : String(error)) === 'session_invalid'
}

/** Ends a session that the server refused; nothing is sent. */
export function applySessionInvalidFromClient(): void {
  if (!authSession.value) return
  try {
    teardownGatewaySession()
  } finally {
    clearAuthSession()
    clearWishReadyNotifications()
  }
}

export function teardownGatewaySession(): void {
  const userId = connectedUser.id || sessionUserId.value
  if (userId) releaseYouthDisableGrace(userId)
  coreIfBuilt()?.gateway.disconnect()
  connectedUser.id = ''
  resetPageAutoActionState()
  clearMeUser()
}

export async function logoutCurrentSession(): Promise<void> {
  const token = getAccessToken()
  invalidateMeRequests()
  if (token) {
    if (detectPlatformRuntime().platform === 'android') await withinLogoutTime(unsubscribeNativePush())
    await withinLogoutTime(logoutRequest(token))
    resetPageAutoActionState()
  }
  clearWalletAccountCache()
  clearBondLevels()
  clearAuthSession()
  clearWishReadyNotifications()
  setNativeAppBadgeCount(0)
}

async function unsubscribeNativePush(): Promise<void> {
  const push = await import('@/core/push/native-push')
  await push.unsubscribeNativePush()
}

function withinLogoutTime(work: Promise<unknown>): Promise<unknown> {
  const limit = new Promise((resolve) => setTimeout(resolve, LOGOUT_STEP_MS))
  return Promise.race([work.catch(() => undefined), limit])
}

export async function patchMeInferenceRoute(inferenceRoute: 'cloud' | 'edge'): Promise<MeUser | null> {
  return patchMe({ inferenceRoute })
}

export interface ConnectParams {
  accessToken: string
  userId: string
}

async function connect({ accessToken, userId }: ConnectParams): Promise<void> {
  if (!accessToken || !userId) throw new Error('useWs.connect: accessToken and userId are required')
  if (getAccessToken() !== accessToken || getSessionUserId() !== userId) {
    throw new Error('useWs.connect: params must match the current auth session')
  }
  const { gateway, signal } = core()
  if (gatewayState.value !== 'connected' || connectedUser.id !== userId) markGatewayFreshConnect()
  const url = gatewayWsUrl()
  if (connectedUser.id && connectedUser.id !== userId) {
    resetPageAutoActionState()
    gateway.disconnect()
  }
  connectedUser.id = userId
  restoreYouthDisableGrace(userId)

  const followUp = followFirstConnection(accessToken, userId)
  try {
    await gateway.connect(url, accessToken, signal.deviceId)
  } catch (error) {
    if (isGatewaySessionInvalidConnectError(error)) followUp.cancel()
    throw error
  }
  await followUp.done
}

/**
 * What belongs to a fresh connection runs at the first `connected`, also when that comes from the
 * gateway's own later attempt.
 */
function followFirstConnection(
  accessToken: string,
  userId: string,
): { done: Promise<void>; cancel: () => void } {
  const { gateway } = core()
  let settle: (work: Promise<void>) => void = () => undefined
  const done = new Promise<void>((resolve) => {
    settle = (work) => resolve(work)
  })
  done.catch(() => undefined)
  const run = () => {
    stop()
    if (getAccessToken() === accessToken) settle(afterConnected(accessToken, userId))
  }
  const stop = gateway.onStateChange((state) => {
    if (state === 'connected') run()
  })
  if (gateway.state === 'connected') run()
  return { done, cancel: stop }
}

async function afterConnected(accessToken: string, userId: string): Promise<void> {
  if (clientSurface() === 'native') {
    const user = await patchMeInferenceRoute('cloud')
    if (user?.inferenceRoute !== 'cloud') throw new Error('native_official_inference_route_sync_failed')
  }
  refreshEngagement('ws connect', accessToken)
  void fetchMeForSession(apiOrigin(), accessToken, userId)
}

function refreshEngagement(after: string, token: string): void {
  fetchEngagementSummary(token).catch((error: unknown) => {
    console.warn(`[cw-engagement] summary refresh failed after ${after}`, error)
  })
}

export function useWs() {
  return {
    state: gatewayState,
    sessionUserId,
    connect,
    disconnect: teardownGatewaySession,
    pauseGatewayConnection: () => core().gateway.disconnect(),
    wake: () => core().gateway.wake(),
  }
}

export function useMe() {
  return { user: meUser, refreshMe }
}

export function notifyConnectionRecovered(): void {
  raiseRecoveryRevision()
  refreshEngagement('connection recovery', getAccessToken() ?? '')
}

export function notifyAppResumed(): void {
  raiseResumeRevision()
  const token = getAccessToken()
  if (token) refreshEngagement('app resume', token)
}

/** The user goes on as another persona; the home screen follows before the server answers. */
export async function switchActiveMask(
  characterId: string,
  displayName: string | null = null,
  avatarUrl: string | null = null,
  options: { navigateHome?: boolean } = {},
): Promise<MeUser | null> {
  const { chat, tarvo } = core()
  const changed = getActingCharacterId() !== characterId
  const takeBack = showMaskAtOnce(characterId, displayName, avatarUrl)
  if (changed) tarvo.actions.clearMaskScoped()
  const user = await patchMe({ activeMaskCharacterId: characterId }).catch((error: unknown) => {
    takeBack()
    throw error
  })
  const { status } = await loadShell(characterId)
  if (status === 'superseded' || (status === 'empty' && !isRenderableFor(characterId))) return user

  const account = user?.activeMaskVirtualAccountId ?? null
  chat.actions.activateVirtualAccount(account)
  if (account) await chat.actions.loadMaskScopedDataAfterSwitch(account)
  if (options.navigateHome !== false) useShellNavigation().goHome()
  return user
}

/** Returns the way back for a refused switch, which touches nothing that has changed since. */
function showMaskAtOnce(
  characterId: string,
  displayName: string | null,
  avatarUrl: string | null,
): () => void {
  const before = meUser.value
  const userId = sessionUserId.value
  if (!userId || !before) return () => undefined
  const shown = {
    activeMaskCharacterId: characterId,
    activeMaskDisplayName: displayName || null,
    activeMaskAvatarUrl: avatarUrl || null,
  }
  mergeMeUser(shown, userId)
  return () => {
    const { activeMaskCharacterId, activeMaskDisplayName, activeMaskAvatarUrl } = before
    if (sessionUserId.value !== userId || meUser.value?.activeMaskCharacterId !== characterId) return
    mergeMeUser({ activeMaskCharacterId, activeMaskDisplayName, activeMaskAvatarUrl }, userId)
  }
}
