/*
 * Checks the account calls against a mocked `fetch`: how a refusal becomes an error, which answers
 * a log-in rejects, and what body and headers go out. `answerWith` sets the coming answers, and
 * `sent` reads the last request back.
 */
import { expect, test, vi } from 'vitest'
import {
  deleteAccount,
  loginWithPassword,
  registerAccount,
  startPhoneLogin,
  unbindEmail,
  validateLoginResponse,
} from './auth-api'

function answerWith(body: string, status = 200) {
  // Builds a new Response for each call, because a body can be read only once.
  return vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(body, { status }))
}
const sent = (fetched: ReturnType<typeof answerWith>) => {
  const [, init] = fetched.mock.lastCall!
  return { headers: new Headers(init?.headers), body: JSON.parse(String(init?.body)) }
}
const phone = { phone: '13800138000', deviceId: 'd' }
const login = { identifier: 'anna', password: ' p ', deviceId: 'd' }

// A JSON refusal keeps its own code and message; plain text becomes 'http_error' with the text
// under `raw`, and an empty body leaves no detail.
test.each([
  [
    '{"error":"code_invalid","message":"不对"}',
    400,
    { code: 'code_invalid', message: '不对', detail: { error: 'code_invalid', message: '不对' } },
  ],
  ['Bad gateway', 502, { code: 'http_error', message: 'HTTP 502', detail: { raw: 'Bad gateway' } }],
  ['', 500, { code: 'http_error', message: 'HTTP 500', detail: undefined }],
])('a refusal %j tells code, message and body', async (body, status, error) => {
  answerWith(body, status)
  await expect(startPhoneLogin(phone)).rejects.toMatchObject({ ...error, status })
})

test('a log-in answer without token or user is an error; a registration answer comes as it is', async () => {
  answerWith('')
  expect(await startPhoneLogin(phone)).toEqual({})
  // Status 0 marks an answer that came through but can't be used: the empty body reads as {} and
  // has no token.
  await expect(loginWithPassword(login)).rejects.toMatchObject({ code: 'auth_response_invalid', status: 0 })
  // Each value breaks one condition: no object, a token that isn't text, a user without an id.
  for (const answer of [null, { accessToken: 1, user: { id: 'u' } }, { accessToken: 't', user: {} }]) {
    expect(() => validateLoginResponse(answer)).toThrow('登录响应异常')
  }
  answerWith('{"user":{}}')
  expect(await registerAccount({ username: 'anna', password: 'p', deviceId: 'd' })).toEqual({ user: {} })
})

test('each call sends what belongs to it', async () => {
  const fetched = answerWith('{}')
  // The empty `email` must be missing from the body, not sent empty.
  await registerAccount({ username: 'anna', password: 'p', email: '', deviceId: 'd' })
  expect(sent(fetched).body).toEqual({
    username: 'anna',
    password: 'p',
    deviceId: 'd',
    clientPlatform: 'web',
  })
  await startPhoneLogin(phone)
  expect(sent(fetched).body).toEqual(phone)
  expect(sent(fetched).headers.get('X-Corvane-Anonymous-Id')).toMatch(/^anon-/)
  for (const remove of [() => unbindEmail({}, 'token'), () => deleteAccount('token')]) {
    await remove()
    expect(sent(fetched).headers.get('Authorization')).toBe('Bearer token')
    expect(sent(fetched).headers.has('X-Corvane-Anonymous-Id')).toBe(false)
  }
})
