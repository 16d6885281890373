/*
 * Sends the shell's startup failures as journey events and holds their numeric codes. Each report
 * starts from facts about the client and lays the caller's payload over them; the load and render
 * reports turn an error value into text first. personaContext supplies the part of the payload
 * that use-activation puts into its load failure reports.
 */
import { useWs } from '@/core/root/session-lifecycle'
import { useEffectiveMask } from '@/core/session/acting-identity'
import { clientSurface, getApiEnvironmentInfo } from '@/platform/api-origin'
import { clientBuildId } from '@/platform/build-id'
import { trackJourneyEvent } from '@/platform/journey-events'
import { failureMessage } from '@/platform/startup/failure-message'
import { appPhase } from './app-phase'

export const ShellErrorCode = {
  ME_BOOTSTRAP_FAILED: 1001,
  ACTIVE_MASK_MISSING: 1002,
  SHELL_LOAD_FAILED: 1003,
  SHELL_EMPTY_CONFIG: 1004,
  SHELL_RENDER_FAILED: 1005,
  CHUNK_LOAD_FAILED: 1006,
  STARTUP_TIMEOUT: 1007,
} as const

/**
 * The union of the numbers above, 1001 to 1007. It shares its name with the object, so one import
 * serves as value and type.
 */
export type ShellErrorCode = (typeof ShellErrorCode)[keyof typeof ShellErrorCode]

type Payload = Record<string, unknown>

function shellDiagnosticBase(): Payload {
  const { currentId, currentOrigin } = getApiEnvironmentInfo()
  return {
    surface: clientSurface(),
    buildId: clientBuildId,
    apiEnv: currentId,
    apiBase: currentOrigin,
    userAgent: navigator.userAgent,
  }
}

/**
 * Takes the raw error out of the payload. With null or undefined the key disappears altogether;
 * otherwise its text takes the place.
 */
function withErrorText({ error, ...payload }: Payload): Payload {
  if (error === undefined || error === null) return payload
  return { ...payload, error: failureMessage(error) }
}

export function reportShellLoadFailed(payload: Payload): void {
  trackJourneyEvent('shell.load_failed', { ...shellDiagnosticBase(), ...withErrorText(payload) })
}

export function reportShellRenderFailed(payload: Payload): void {
  trackJourneyEvent('shell.render_failed', { ...shellDiagnosticBase(), ...withErrorText(payload) })
}

/**
 * The payload is spread last, so an errorCode in it would replace the default one.
 */
export function reportShellStartupTimeout(payload: Payload): void {
  trackJourneyEvent('shell.startup_timeout', {
    ...shellDiagnosticBase(),
    errorCode: ShellErrorCode.STARTUP_TIMEOUT,
    ...payload,
  })
}

/** Whose home screen failed, and in which state of the phone. */
export function personaContext(maskId: string, reason: string): Payload {
  // The refs are read once, here, so the report holds the state at the time of the call.
  const { virtualAccountId, acting } = useEffectiveMask()
  return {
    maskId,
    virtualAccountId: virtualAccountId.value,
    wsState: useWs().state.value,
    phase: appPhase.value,
    acting: acting.value,
    reason,
  }
}
