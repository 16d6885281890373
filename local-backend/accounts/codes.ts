/*
 * Keeps one short-lived code per key in the backend's state, stored only as a hash. issueCode
 * returns the plain code for sending, and redeemCode checks what was typed under the same key.
 */
import type { Backend } from '../context'
import { ApiFailure } from '../http'
import { hashSecret, newCode, secretMatches } from './secrets'

interface Code {
  hash: string
  expiresAt: number
  tries: number
}

const LIFETIME_MS = 5 * 60_000
const MAX_TRIES = 5

const codesIn = (backend: Backend): Record<string, Code> =>
  backend.state.slice<{ byKey: Record<string, Code> }>('accountCodes', () => ({ byKey: {} })).byKey

/** A new code for this key; an older one ends with it. */
export async function issueCode(backend: Backend, key: string): Promise<string> {
  const code = newCode()
  const hash = await hashSecret(code)
  const codes = codesIn(backend)
  // Expired codes stay five more minutes, so redeemCode can answer code_expired instead of
  // code_invalid: one issued at minute 0 expires at 5 and may be dropped after 10.
  for (const [old, { expiresAt }] of Object.entries(codes)) {
    if (expiresAt < Date.now() - LIFETIME_MS) delete codes[old]
  }
  codes[key] = { hash, expiresAt: Date.now() + LIFETIME_MS, tries: 0 }
  backend.state.changed()
  return code
}

/** Uses the code up, or refuses. Of two requests with the same code only one passes. */
export async function redeemCode(backend: Backend, key: string, typed: string): Promise<void> {
  const codes = codesIn(backend)
  const code = codes[key]
  if (!code) throw wrongCode()
  if (code.expiresAt <= Date.now()) throw new ApiFailure(400, 'code_expired', '验证码已过期，请重新获取')
  if (code.tries >= MAX_TRIES) {
    throw new ApiFailure(429, 'too_many_attempts', '验证码尝试次数过多，请重新获取')
  }
  code.tries += 1
  backend.state.changed()
  const matches = await secretMatches(typed, code.hash)
  // While the hash was compared, another request may have used or replaced the code; the identity
  // check then refuses this one.
  if (!matches || codes[key] !== code) throw wrongCode()
  delete codes[key]
  backend.state.changed()
}

const wrongCode = () => new ApiFailure(400, 'code_invalid', '验证码错误')
