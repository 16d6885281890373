/*
 * Resets a forgotten password in two requests that need no session. The first limits how often an
 * identifier may ask, looks up the account and sends a link with a token to its verified address.
 * The second redeems that token, stores the new hash, revokes the remaining reset tokens and ends
 * the user's sessions. The token alone ties the two together: the user id comes from it and not
 * from the body.
 */
import type { CreateDomain } from '../context'
import { endSessions } from '../domains/sessions'
import { ApiFailure, readJson, text } from '../http'
import { isEmail, readNewPassword } from './credentials'
import { deliver, shownToDeveloper } from './delivery'
import { pageAddress } from './email-links'
import { countTry, isLimitReached } from './limits'
import { entitle, redeem, revokeEntitlements } from './links'
import { hashSecret, newToken } from './secrets'
import { changeUser, findByEmail, findByUsername } from './users'

const REQUESTS = { times: 1, withinMs: 60_000 }

export const passwordReset: CreateDomain = (backend) => ({
  open: ['/v1/auth/request-password-reset', '/v1/auth/reset-password'],
  routes(app) {
    app.post('/v1/auth/request-password-reset', async (context) => {
      const identifier = text((await readJson(context)).identifier).toLowerCase()
      if (!identifier) throw new ApiFailure(400, 'identifier_required', '请输入用户名或邮箱')
      // The identifier is already in small letters, so other capitals don't open a second
      // allowance.
      const key = `reset:${identifier}`
      if (isLimitReached(backend, key, REQUESTS)) {
        throw new ApiFailure(429, 'too_many_attempts', '重置链接刚刚已发送，请 1 分钟后再试')
      }
      // Counted before the lookup, so unknown names use up their allowance just like existing
      // ones.
      countTry(backend, key, REQUESTS)

      const user = isEmail(identifier)
        ? findByEmail(backend, identifier)
        : findByUsername(backend, identifier)
      // An unverified address counts as no address, even when the account was found by it.
      const email = user?.emailVerified ? user.email : null
      // Without an address to write to the answer looks the same, and its link leads nowhere.
      const token =
        user && email
          ? entitle(backend, { kind: 'reset-password', userId: user.id, subject: email })
          : newToken()
      const link = pageAddress(context, `reset-password?token=${token}`)
      if (email) deliver(email, `请点击链接重置密码 ${link}`)
      else deliver(identifier, '没有已激活的邮箱，未发送重置链接')
      return context.json(shownToDeveloper(backend, { devVerificationUrl: link }))
    })

    app.post('/v1/auth/reset-password', async (context) => {
      const body = await readJson(context)
      // Read before the token is redeemed, so a password that is refused here never gets as far as
      // using the link.
      const newPassword = readNewPassword(body.newPassword)
      const { userId } = redeem(backend, text(body.token), ['reset-password'])
      changeUser(backend, userId, { passwordHash: await hashSecret(newPassword) })
      revokeEntitlements(backend, userId, ['reset-password'])
      // Matches by user, so every device has to log in again, including the one that asked for the
      // reset.
      endSessions(backend, (session) => session.userId === userId)
      return context.json({})
    })
  },
})
