/*
 * Connects the gateway for the current auth session and runs the work that belongs to a fresh
 * connection: the inference route on native, the engagement summary, the user record and, in an
 * idle moment, the character manifest. If the first attempt fails for a reason other than an
 * invalid session, that work waits for the next connected state. The module remembers one
 * connected user and one waiting subscription, and forgetConnection() drops both when the session
 * is torn down.
 */
import { patchMe } from '@/core/profile/patch-me'
import { getAccessToken, getSessionUserId } from '@/core/session/access'
import { markGatewayFreshConnect } from '@/core/sync/quiet-gate'
import { apiOrigin, clientSurface, gatewayWsUrl } from '@/platform/api-origin'
import {
  fetchMeForSession,
  hasJustHeardMe,
  restoreYouthDisableGrace,
  type MeUser,
} from '@/platform/me-record'
import { runWhenIdle } from '@/platform/when-idle'
import { gatewayState } from './connection'
import { fetchEngagementSummary } from './engagement'
import { core } from './instances'

export interface ConnectParams {
  accessToken: string
  userId: string
}

/** The user for whom the gateway was last asked to connect. */
let connectedUserId = ''
let stopWaiting = (): void => undefined

export const getConnectedUserId = (): string => connectedUserId

/** Nothing that belongs to the last connection happens any more. */
export function forgetConnection(): void {
  stopWaiting()
  connectedUserId = ''
}

export async function connectSession({ accessToken, userId }: ConnectParams): Promise<void> {
  if (!accessToken || !userId) throw new Error('useWs.connect: accessToken and userId are required')
  // The caller may hold parameters from a session that has ended or changed meanwhile; these are
  // rejected before any state is touched.
  if (getAccessToken() !== accessToken || getSessionUserId() !== userId) {
    throw new Error('useWs.connect: params must match the current auth session')
  }
  const { gateway, signal } = core()
  // Must run before connectedUserId is overwritten below, or a change of user could no longer be
  // seen here.
  if (gatewayState.value !== 'connected' || connectedUserId !== userId) markGatewayFreshConnect()
  const url = gatewayWsUrl()
  if (connectedUserId && connectedUserId !== userId) gateway.disconnect()
  connectedUserId = userId
  restoreYouthDisableGrace(userId)
  // A subscription left by an earlier failed attempt would otherwise run its follow-up as well as
  // this one.
  stopWaiting()
  try {
    await gateway.connect(url, accessToken, signal.deviceId)
  } catch (error) {
    // Even when the follow-up is postponed, the error goes on to the caller, who learns that this
    // attempt failed.
    if (!isGatewaySessionInvalidConnectError(error)) followUpLater({ accessToken, userId })
    throw error
  }
  await followUp({ accessToken, userId })
}

/**
 * Accepts the refusal as a code or as a message. The code is trimmed, so ' session_invalid '
 * matches, whereas a message has to match exactly.
 */
export function isGatewaySessionInvalidConnectError(error: unknown): boolean {
  if (typeof error !== 'object' || error === null) return false
  const { code, message } = error as { code?: unknown; message?: unknown }
  if (typeof code === 'string' && code.trim() === 'session_invalid') return true
  return (typeof message === 'string' ? message : String(error)) === 'session_invalid'
}

/** The gateway tries on by itself; what belongs to a fresh connection waits for the attempt that succeeds. */
function followUpLater(session: ConnectParams): void {
  stopWaiting()
  stopWaiting = core().gateway.onStateChange((state) => {
    if (state !== 'connected') return
    // Unsubscribes before following up, so later reconnections of the same session don't repeat
    // the work.
    stopWaiting()
    followUp(session).catch((error: unknown) => console.warn('[cw-session] connected, but', error))
  })
}

async function followUp({ accessToken, userId }: ConnectParams): Promise<void> {
  // The session may have changed while the connection was being made; the old one's follow-up then
  // ends without an error.
  if (getAccessToken() !== accessToken) return
  if (clientSurface() === 'native') {
    const user = await patchMeInferenceRoute('cloud')
    // Throwing here also skips the summary, the record and the manifest below.
    if (user?.inferenceRoute !== 'cloud') throw new Error('native_official_inference_route_sync_failed')
  }
  refreshEngagementAfter('ws connect', accessToken)
  if (!hasJustHeardMe(userId)) void fetchMeForSession(apiOrigin(), accessToken, userId)
  runWhenIdle(refreshCharacterManifest)
}

async function refreshCharacterManifest(): Promise<void> {
  const { characterRefresher } = await import('./character-refresher')
  await characterRefresher().refreshManifest()
}

export function patchMeInferenceRoute(inferenceRoute: 'cloud' | 'edge'): Promise<MeUser | null> {
  return patchMe({ inferenceRoute })
}

export function refreshEngagementAfter(event: string, accessToken: string): void {
  fetchEngagementSummary(accessToken).catch((error: unknown) => {
    console.warn(`[cw-engagement] summary refresh failed after ${event}`, error)
  })
}
