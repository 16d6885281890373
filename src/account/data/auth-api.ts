/*
 * Wraps the server's account endpoints in typed calls. Each exported request goes through
 * `postAuthJson` or `deleteAuthJson` to `requestAuthJson`, which sends it by `callApi` and turns a
 * refusal into an `AuthApiError`. Successful answers are then narrowed: log-ins must pass
 * `validateLoginResponse`, optional texts are picked by `readTexts`, and calls without a useful
 * answer resolve to nothing. `registerAccount` is the exception and returns the answer unchecked.
 */
import { detectPlatformRuntime } from '@/platform/bridge'
import { callApi, type ApiCall } from '@/platform/call-api'
import { getOrCreateAnonymousId } from '@/platform/client-ids'
import { isDictionary, type Dictionary } from '@/platform/read-values'

/** What every way in answers. There is no refresh token. */
export interface LoginResponse {
  accessToken: string
  /** The me record as the server wrote it. */
  user: { id: string }
  /** After a registration: the given address still waits for its activation. */
  emailVerificationRequired?: boolean
}

export type PhoneChangePurpose = 'bind_phone' | 'change_phone'

/** The server's refusal of an account request, or its useless answer to a log-in. */
export class AuthApiError extends Error {
  override readonly name = 'AuthApiError'

  /**
   * `status` is the HTTP status, or 0 when an answer arrived but wasn't a valid log-in. `detail`
   * holds the server's body if there was one.
   */
  constructor(
    readonly code: string,
    message: string,
    readonly status: number,
    readonly detail?: unknown,
  ) {
    super(message)
  }
}

/**
 * Adds the anonymous id to each POST, with or without a token; the DELETE way doesn't send it. A
 * missing token is passed on as an explicit null.
 */
export async function postAuthJson(
  path: string,
  body?: Dictionary,
  accessToken?: string,
  { once }: Pick<ApiCall, 'once'> = {},
): Promise<Dictionary> {
  return requestAuthJson('POST', path, {
    body,
    once,
    token: accessToken ?? null,
    headers: { 'X-Corvane-Anonymous-Id': getOrCreateAnonymousId() },
  })
}

export async function deleteAuthJson(
  path: string,
  body: Dictionary,
  accessToken: string,
): Promise<Dictionary> {
  return requestAuthJson('DELETE', path, { body, token: accessToken })
}

/** The answer itself; whoever stores it checks it with `validateLoginResponse` first. */
export const registerAccount = (input: {
  username: string
  password: string
  email?: string
  deviceId: string
}): Promise<Dictionary> => {
  // An empty address is taken out of the body altogether, so { email: '' } sends the same as no
  // email.
  const { email, ...rest } = input
  return postAuthJson('/v1/auth/register', withClientPlatform(email ? { ...rest, email } : rest))
}

export const loginWithPassword = (input: {
  identifier: string
  password: string
  deviceId: string
}): Promise<LoginResponse> =>
  postAuthJson('/v1/auth/login', withClientPlatform(input)).then(validateLoginResponse)

/**
 * Resolves to {} when the server names no `devCode`; a refusal rejects instead.
 */
export const startPhoneLogin = (input: { phone: string; deviceId: string }): Promise<{ devCode?: string }> =>
  postAuthJson('/v1/auth/start-phone-login', input).then((answer) => readTexts(answer, 'devCode'))

export const verifyPhoneLogin = (input: {
  phone: string
  code: string
  deviceId: string
}): Promise<LoginResponse> =>
  postAuthJson('/v1/auth/verify-phone-login', withClientPlatform(input)).then(validateLoginResponse)

export const startEmailLogin = (input: { email: string }): Promise<{ devCode?: string }> =>
  postAuthJson('/v1/auth/start-email-login', input).then((answer) => readTexts(answer, 'devCode'))

export const verifyEmailLogin = (input: {
  email: string
  code: string
  deviceId: string
}): Promise<LoginResponse> =>
  postAuthJson('/v1/auth/verify-email-login', withClientPlatform(input)).then(validateLoginResponse)

export async function logoutRequest(accessToken: string): Promise<void> {
  await postAuthJson('/v1/auth/logout', {}, accessToken)
}

export const requestPasswordReset = (identifier: string): Promise<{ devVerificationUrl?: string }> =>
  postAuthJson('/v1/auth/request-password-reset', { identifier }).then((answer) =>
    readTexts(answer, 'devVerificationUrl'),
  )

export async function resetPassword(input: { token: string; newPassword: string }): Promise<void> {
  await postAuthJson('/v1/auth/reset-password', input)
}

export const changeEmail = (
  input: { newEmail: string },
  accessToken: string,
): Promise<{ pendingEmail?: string }> =>
  postAuthJson('/v1/me/email', input, accessToken).then((answer) => readTexts(answer, 'pendingEmail'))

export async function unbindEmail(input: Record<string, never>, accessToken: string): Promise<void> {
  await deleteAuthJson('/v1/me/email', input, accessToken)
}

export async function changePassword(
  input: { newPassword: string; currentPassword?: string },
  accessToken: string,
): Promise<void> {
  await postAuthJson('/v1/me/password', input, accessToken)
}

export const startPhoneChangeCode = (
  input: { purpose: PhoneChangePurpose; phone: string },
  accessToken: string,
): Promise<{ devCode?: string }> =>
  postAuthJson('/v1/me/phone/start-code', input, accessToken).then((answer) => readTexts(answer, 'devCode'))

export async function verifyPhoneChangeCode(
  input: { purpose: PhoneChangePurpose; phone: string; code: string },
  accessToken: string,
): Promise<{ verificationToken: string }> {
  const answer = await postAuthJson('/v1/me/phone/verify-code', input, accessToken)
  // The default stands first in the spread, so a token that the server sent as text replaces it,
  // and the result has the field either way.
  return { verificationToken: '', ...readTexts(answer, 'verificationToken') }
}

export async function bindPhone(
  input: { purpose: PhoneChangePurpose; verificationToken: string },
  accessToken: string,
): Promise<void> {
  // The only call here that passes `once`. The number itself isn't sent again, just the token that
  // `verifyPhoneChangeCode` got for it.
  await postAuthJson('/v1/me/phone', input, accessToken, { once: true })
}

export async function deleteAccount(accessToken: string): Promise<void> {
  await deleteAuthJson('/v1/me', {}, accessToken)
}

/**
 * Hands the same object back, now typed, or throws. { accessToken: 't', user: {} } fails, because
 * `user.id` must be text as well.
 */
export function validateLoginResponse(value: unknown): LoginResponse {
  if (isLoginResponse(value)) return value
  throw new AuthApiError('auth_response_invalid', '登录响应异常，请确认 API 地址配置', 0)
}

function isLoginResponse(value: unknown): value is LoginResponse {
  return (
    isDictionary(value) &&
    typeof value.accessToken === 'string' &&
    isDictionary(value.user) &&
    typeof value.user.id === 'string'
  )
}

/**
 * `clientPlatform` stands last, so it would replace a field of that name in the body.
 */
const withClientPlatform = (body: Dictionary): Dictionary => ({
  ...body,
  clientPlatform: detectPlatformRuntime().platform,
})

async function requestAuthJson(
  method: 'POST' | 'DELETE',
  path: string,
  { body = {}, ...call }: Pick<ApiCall, 'token' | 'headers' | 'once'> & { body?: Dictionary },
): Promise<Dictionary> {
  const { ok, status, text, json, fields } = await callApi(path, { method, body, ...call })
  // An empty answer with a good status counts as success and gives {}, so required fields have to
  // be checked by the caller.
  if (ok) return fields
  const { error, message } = fields
  // A 502 with 'Bad gateway' gives code 'http_error', message 'HTTP 502' and detail { raw: 'Bad
  // gateway' }; a JSON refusal keeps the server's own code, message and body.
  throw new AuthApiError(
    typeof error === 'string' ? error : 'http_error',
    typeof message === 'string' ? message : `HTTP ${status}`,
    status,
    json ?? (text ? { raw: text } : undefined),
  )
}

/**
 * Copies only the named fields that hold text: { devCode: 123 } gives {}, so the caller sees a
 * missing field and not a wrong type.
 */
function readTexts<Name extends string>(answer: Dictionary, ...names: Name[]): Partial<Record<Name, string>> {
  const texts: Partial<Record<Name, string>> = {}
  for (const name of names) {
    const value = answer[name]
    if (typeof value === 'string') texts[name] = value
  }
  return texts
}
