/*
 * Signs in with a simulated Apple account in two steps: a local endpoint issues an identity token,
 * which then goes to the app's own login endpoint. One sign-in runs at a time, and the owner has
 * to agree first. Failures are thrown as errors that carry a code.
 */
import { askOwner } from '../owner-question'
import { phonePlugin, type Options } from '../phone-plugin'

/** Whom this phone belongs to, as Apple knows them. */
const ACCOUNT_KEY = 'local-phone.apple-account'
const QUESTION = {
  label: '通过 Apple 登录',
  question: '使用这台模拟 iPhone 的 Apple 账户登录 Velmora？',
  yes: '继续',
  no: '取消',
}

/** Lets the phone's owner be vouched for and signs in with the back end, as a real iPhone does by itself. */
export default phonePlugin({
  name: 'AppleAuth',
  only: 'ios',
  create() {
    let running = false
    return {
      async signInAndLogin({ deviceId, apiBaseUrl, anonymousId }) {
        // Thrown before the try block, so a refused second call does not reset the flag of the
        // sign-in still running.
        if (running) throw refusal('apple_auth_in_progress')
        running = true
        try {
          if (!(await askOwner(QUESTION))) throw refusal('apple_auth_cancelled')
          // The same nonce goes into the token request and the login, which lets the back end
          // match the two.
          const nonce = crypto.randomUUID()
          // Made at the first sign-in and stored, so later ones use the same account.
          const appleAccount = localStorage.getItem(ACCOUNT_KEY) ?? crypto.randomUUID()
          localStorage.setItem(ACCOUNT_KEY, appleAccount)
          const { identityToken } = await post('/local/apple/identity', { appleAccount, nonce })
          const logIn = { identityToken, nonce, deviceId, clientPlatform: 'ios' }
          return await post(`${String(apiBaseUrl)}/v1/auth/apple-login`, logIn, anonymousId)
        } finally {
          running = false
        }
      },
    }
  },
})

async function post(url: string, body: Options, anonymousId?: unknown): Promise<Options> {
  const response = await fetch(url, {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      ...(anonymousId ? { 'X-Corvane-Anonymous-Id': String(anonymousId) } : {}),
    },
    body: JSON.stringify(body),
  }).catch(() => {
    // Covers a request that gets no response at all; an answer with an error status is handled
    // below.
    throw refusal('apple_login_unreachable')
  })
  const answer = (await response.json()) as Options
  // The body is read before the status is checked, because a refusal carries its code and message
  // there.
  if (!response.ok) throw refusal(String(answer.error), String(answer.message))
  return answer
}

const refusal = (code: string, message = code) => Object.assign(new Error(message), { code })
