/*
 * Reports client events to the back end and describes the client for diagnostics. An event is
 * assembled from the visitor id, route, build and app version, then leaves by beacon when nobody
 * is signed in and by an authorised call otherwise. The app info is looked up once and shared by
 * later events. Failures end in a debug log, so tracking can be called from anywhere without
 * waiting.
 */
import { apiUrl, clientSurface, getApiEnvironmentInfo } from './api-origin'
import { getAuthSession } from './auth-session-state'
import { bridgePlatformName, detectPlatformRuntime } from './bridge'
import { clientBuildId } from './build-id'
import { getOrCreateAnonymousId } from './client-ids'
import { callApi } from './call-api'
import { deviceBrandFromUserAgent } from './device-brand'
import type { NativeAppInfo } from './injected-app-info'
import { loadNativeAppInfo, WEB_APP_INFO } from './native-app-info'
import { telemetryRoute } from './telemetry-route'

export interface JourneyEvent {
  eventName: string
  anonymousId: string
  route: string
  /** Build id. */
  bid: string
  /** Version of the phone app. */
  na: string
  /** Build number of the phone app. */
  nb: string
  /** Platform. */
  pf: string
  /** Brand of the device. */
  br: string
  payload: Record<string, unknown>
}

/**
 * Holds the promise rather than its result, so events fired together share one lookup. A failed
 * lookup is replaced by the web info, and that too is kept until the page reloads.
 */
let appInfo: Promise<NativeAppInfo> | null = null

/** Says what happened to the client. Sent once, and never disturbs its caller. */
export function trackJourneyEvent(eventName: string, payload: Record<string, unknown> = {}): void {
  if (typeof window === 'undefined') return
  // Because the sender is an async function, even an error thrown before its first await arrives
  // here as a rejection.
  sendJourneyEvent(eventName, payload).catch((error: unknown) => {
    console.debug('[cw-journey] not sent', eventName, error)
  })
}

async function sendJourneyEvent(eventName: string, payload: Record<string, unknown>): Promise<void> {
  // Id, platform and route are read before the await below, so a navigation during the lookup
  // can't put the event on the wrong screen.
  const anonymousId = getOrCreateAnonymousId()
  const { platform } = detectPlatformRuntime()
  const route = telemetryRoute()
  appInfo ??= loadNativeAppInfo().catch(() => WEB_APP_INFO)
  const { nativeAppVersion, nativeAppBuildNumber } = await appInfo
  const event: JourneyEvent = {
    eventName,
    anonymousId,
    route,
    bid: clientBuildId,
    na: nativeAppVersion,
    nb: nativeAppBuildNumber,
    pf: platform,
    br: deviceBrandFromUserAgent(navigator.userAgent, platform),
    payload,
  }
  await post(event)
}

async function post(event: JourneyEvent): Promise<void> {
  const path = '/v1/user-journey/events'
  // A beacon can't carry an Authorization header, so it serves only visitors without a session.
  // The session is read here, after the lookup, so an event begun just before a login may already
  // go out with the token.
  if (!getAuthSession() && typeof navigator.sendBeacon === 'function') {
    navigator.sendBeacon(apiUrl(path), new Blob([JSON.stringify(event)], { type: 'application/json' }))
    return
  }
  const headers = { 'X-Corvane-Anonymous-Id': event.anonymousId }
  // With keepalive the request may outlive the page that started it.
  await callApi(path, { method: 'POST', body: event, headers, keepalive: true })
}

/** The setting that a screen adds to its diagnostic events. */
export function clientEnvironmentSnapshot() {
  const { currentId, currentOrigin } = getApiEnvironmentInfo()
  // Without a window the texts become empty, the sizes 0 and the pixel ratio 1, so the snapshot
  // has the same shape everywhere.
  const view = typeof window === 'undefined' ? null : window
  const { userAgent = '', platform = '', language = '' } = view?.navigator ?? {}
  return {
    surface: clientSurface(),
    buildId: clientBuildId,
    apiEnv: currentId,
    apiBase: currentOrigin,
    userAgent,
    platform,
    bridgePlatform: bridgePlatformName(),
    language,
    viewportWidth: Math.round(view?.innerWidth ?? 0),
    viewportHeight: Math.round(view?.innerHeight ?? 0),
    screenWidth: Math.round(view?.screen?.width ?? 0),
    screenHeight: Math.round(view?.screen?.height ?? 0),
    devicePixelRatio: view?.devicePixelRatio || 1,
    iosVersion: iosVersionFromUserAgent(userAgent),
  }
}

export function iosVersionFromUserAgent(userAgent: string): string | null {
  // Matches both 'iPhone OS 17_4_1', giving 17.4.1, and the 'CPU OS 16_2' form without the word
  // iPhone, giving 16.2; null when neither occurs.
  return /(?:iPhone|CPU) OS (\d+(?:_\d+)*)/i.exec(userAgent)?.[1]?.replaceAll('_', '.') ?? null
}
