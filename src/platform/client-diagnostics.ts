/*
 * Reports a failed read of the native app's info to the server as a diagnostic event. Each failure
 * is reduced to a key and checked against those already seen since the page loaded, then sent with
 * device and version details under one id that all events share. Errors while building a report
 * end in the debug log, as do calls that get no answer.
 */
import { getAuthSession } from './auth-session-state'
import { detectPlatformRuntime, isPluginAvailable } from './bridge'
import { clientBuildId } from './build-id'
import { callApi } from './call-api'
import { newClientId, storedAnonymousId } from './client-ids'

export interface ClientDiagnosticEvent {
  /** Joins the diagnostics of one launch. */
  diagnosticId: string
  event: {
    eventType: string
    severity: 'warn'
    code: string
    durationMs: number
    payload: Record<string, unknown>
  }
}

export interface NativeAppInfoFailure {
  kind: 'bridge_error' | 'empty_version'
  error?: unknown
  /** What the phone put on the page, when that is valid. */
  injected: { nativeAppVersion: string } | null
  /** The last answer before this one. */
  previous: { nativeAppVersion: string } | null
  startedAt: number
}

const MAX_DIFFERENT_FAILURES = 5
const TIMEOUT_MS = 5000

const reported = new Set<string>()
let diagnosticId = ''

/** Sends each different failure once a launch, and never disturbs its caller. */
export function reportNativeAppInfoFailure(failure: NativeAppInfoFailure): void {
  try {
    const error = describeError(failure.error)
    // The message is not part of the key: two TypeErrors without a code both give
    // `bridge_error:TypeError:` and count as one.
    const key = [failure.kind, error.errorName, error.errorCode].join(':')
    if (reported.has(key) || reported.size >= MAX_DIFFERENT_FAILURES) return
    // Marked before the call leaves, so a report that gets lost isn't tried again and still takes
    // one of the five places.
    reported.add(key)
    const elapsedMs = Math.max(0, Date.now() - failure.startedAt)
    send({
      eventType: 'client.native_app_info.failed',
      severity: 'warn',
      code: error.errorCode || failure.kind,
      durationMs: elapsedMs,
      payload: {
        kind: failure.kind,
        platform: detectPlatformRuntime().platform,
        buildId: clientBuildId.slice(0, 100),
        anonymousId: storedAnonymousId().slice(0, 100),
        userId: getAuthSession()?.userId ?? '',
        ...error,
        pluginAvailable: isPluginAvailable('NativeAppInfo'),
        shellStampAvailable: failure.injected !== null,
        shellVersion: failure.injected?.nativeAppVersion.slice(0, 40) ?? '',
        previousVersion: failure.previous?.nativeAppVersion.slice(0, 40) ?? '',
        elapsedMs,
      },
    })
  } catch (error) {
    console.debug('[cw-diagnostics] not reported', error)
  }
}

function send(event: ClientDiagnosticEvent['event']): void {
  diagnosticId ||= `VMTEST-${newClientId().toUpperCase()}`
  const body: ClientDiagnosticEvent = { diagnosticId, event }
  const call = { method: 'POST', body, token: null, keepalive: true, limitMs: TIMEOUT_MS } as const
  // A refusal by status resolves and passes unnoticed; only a call without an answer is logged
  // here.
  callApi('/v1/client-diagnostics/events', call).catch((error: unknown) =>
    console.debug('[cw-diagnostics] not sent', error),
  )
}

function describeError(error: unknown) {
  // `Object` turns undefined into an empty object, so this can't throw; a thrown string has no
  // message and is taken itself.
  const { name, code, message } = Object(error) as Record<string, unknown>
  return {
    errorName: text(name, 80),
    errorCode: text(code, 80),
    errorMessage: text(message, 300) || text(error, 300),
  }
}

function text(value: unknown, limit: number): string {
  return typeof value === 'string' ? value.slice(0, limit) : ''
}
