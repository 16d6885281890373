import {
  dropLocalYouthLock,
  isYouthAuthFailure,
  isYouthLockActive,
  serverReportsYouthMode,
} from '@/account/data/youth-rules'
import { applySessionInvalidFromClient, refreshMe } from '@/core/root/session-lifecycle'
import { getAuthSession, type AuthSession } from '@/platform/auth-session'
import { callApi, type ApiAnswer } from '@/platform/call-api'
import {
  applyMeFromLoginResponse,
  clearYouthDisableGrace,
  logYouthModeDiagnostic,
  meUser,
  startYouthDisableGrace,
} from '@/platform/me-record'
import { normalizeMeUser } from '@/platform/me-user'
import { YOUTH_DISABLE_GRACE_MS } from '@/platform/youth-refresh-guard'

export interface YouthModeChangeResult {
  ok: boolean
  error?: string
  status?: number
}

type Action = 'enable' | 'disable'

export const enableYouthMode = (pin: string): Promise<YouthModeChangeResult> => changeYouthMode('enable', pin)

export const disableYouthMode = (pin: string): Promise<YouthModeChangeResult> =>
  changeYouthMode('disable', pin)

/** Asks the server to switch the mode. Never rejects; the new me record is what locks or frees the phone. */
export async function changeYouthMode(action: Action, pin: string): Promise<YouthModeChangeResult> {
  const session = getAuthSession()
  if (!session?.accessToken || !session.userId) return { ok: false, error: 'not_authenticated' }
  const path = `/v1/me/youth-mode/${action}`
  const fail = (error: string, details: { status?: number; message?: string } = {}) => {
    if (action === 'disable') {
      logYouthModeDiagnostic('disable_request_failed', { reason: error, ...details, url: path })
    }
    return { ok: false, error, ...(details.status && { status: details.status }) }
  }

  let answer: ApiAnswer
  try {
    answer = await callApi(path, { method: 'POST', body: { pin } })
  } catch (error) {
    return fail('network_error', { message: error instanceof Error ? error.message : String(error) })
  }
  const { status } = answer
  if (!answer.ok) {
    const code = errorCodeOf(answer.fields)
    if (action === 'disable' && code === 'youth_mode_not_enabled') {
      dropLocalYouthLock(session.userId)
      logYouthModeDiagnostic('disable_sync_server_not_enabled', { status })
      return { ok: true }
    }
    // The answer to an earlier try was lost, or another device was quicker: this phone locks too.
    if (action === 'enable' && code === 'youth_mode_already_enabled') {
      clearYouthDisableGrace(session.userId)
      void refreshMe()
    }
    if (isYouthAuthFailure(code, status)) endRefusedSession(session)
    return fail(code, { status })
  }
  if (!applyMeFromLoginResponse(answer.json, session.userId)) return fail('response_parse_failed', { status })
  if (action === 'enable') {
    clearYouthDisableGrace(session.userId)
  } else {
    startYouthDisableGrace(session.userId)
    logYouthModeDiagnostic('disable_grace_started', { graceMs: YOUTH_DISABLE_GRACE_MS })
  }
  return { ok: true }
}

/** Whether the server had already ended the mode, so that this phone is free now. Never rejects. */
export async function reconcileYouthLockWithServer(): Promise<boolean> {
  const session = getAuthSession()
  if (
    !session?.accessToken ||
    meUser.value?.id !== session.userId ||
    !isYouthLockActive(meUser.value, true)
  ) {
    return false
  }
  try {
    const { ok, status, fields } = await callApi('/v1/me')
    if (isYouthAuthFailure('', status)) endRefusedSession(session)
    if (!ok) return false
    // Anything but this user's own record leaves the lock as it is.
    if (normalizeMeUser(fields.user)?.id !== session.userId || serverReportsYouthMode(fields)) return false
    dropLocalYouthLock(session.userId)
    logYouthModeDiagnostic('lock_reconciled_server_disabled', { status })
    return true
  } catch {
    return false
  }
}

function errorCodeOf(answer: unknown): string {
  const { error, message } = Object(answer) as { error?: unknown; message?: unknown }
  return [error, message].find((each) => typeof each === 'string') ?? 'request_failed'
}

/** A late refusal of an older session doesn't end the present one. */
function endRefusedSession({ accessToken }: AuthSession): void {
  if (getAuthSession()?.accessToken === accessToken) applySessionInvalidFromClient()
}
