/*
 * Issues identity tokens and accepts them for logging in, with one map in memory shared by both
 * handlers. The control handler stores the account with a hash of the nonce; the log-in handler
 * takes the entry out, checks it, finds or creates the user and answers through admit, like the
 * other log-ins.
 */
import type { CreateDomain } from '../context'
import { ApiFailure, readJson, text } from '../http'
import { readDeviceId } from './credentials'
import { admit } from './log-in'
import { hashToken, newToken } from './secrets'
import { createUser, findUser } from './users'

interface Identity {
  appleAccount: string
  nonceHash: string
  expiresAt: number
}

const LIFETIME_MS = 10 * 60_000

/**
 * Both sides of an Apple log-in: `/local/apple/identity` plays Apple, which vouches for an account to the
 * simulated iPhone, and the log-in accepts only what was issued there, once and with the same nonce.
 */
export const appleLogIn: CreateDomain = (backend) => {
  // Kept outside backend.state, so tokens not yet used are gone after a restart.
  const issued = new Map<string, Identity>()
  return {
    open: ['/v1/auth/apple-login'],
    control(app) {
      app.post('/apple/identity', async (context) => {
        const { appleAccount, nonce } = await readJson(context)
        const identityToken = newToken()
        issued.set(identityToken, {
          appleAccount: text(appleAccount),
          nonceHash: hashToken(text(nonce)),
          expiresAt: Date.now() + LIFETIME_MS,
        })
        return context.json({ identityToken })
      })
    },
    routes(app) {
      app.post('/v1/auth/apple-login', async (context) => {
        const body = await readJson(context)
        const deviceId = readDeviceId(body.deviceId)
        const token = text(body.identityToken)
        const nonce = text(body.nonce)
        if (!token) throw new ApiFailure(400, 'apple_identity_token_required')
        if (!nonce) throw new ApiFailure(400, 'apple_nonce_required')
        const identity = issued.get(token)
        // Removed before the checks, so even a failed attempt spends the token and the phone has
        // to fetch a new one.
        issued.delete(token)
        if (!identity?.appleAccount || identity.expiresAt <= Date.now()) {
          throw new ApiFailure(400, 'apple_identity_token_invalid')
        }
        // Only the hash was stored, so the nonce sent now is hashed the same way before comparing.
        if (identity.nonceHash !== hashToken(nonce)) throw new ApiFailure(400, 'apple_nonce_invalid')
        const { appleAccount } = identity
        // The first log-in with an Apple account creates its user; later ones find it by the same
        // account.
        const user =
          findUser(backend, (each) => each.appleAccount === appleAccount) ??
          createUser(backend, { appleAccount })
        return context.json(admit(backend, user.id, deviceId))
      })
    },
  }
}
