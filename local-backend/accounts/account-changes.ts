/*
 * Lets a signed-in user change the email address, password and phone number of the account. A new
 * address waits as pendingEmail until the mailed link is opened. A new number takes three calls in
 * order: start-code sends a code, verify-code trades it for a token, and the last call trades the
 * token for the binding. Refusals are thrown as ApiFailure, and the checks come before the user
 * record is changed.
 */
import type { Backend, CreateDomain } from '../context'
import { endSessions } from '../domains/sessions'
import { ApiFailure, readJson, text } from '../http'
import { redeemCode } from './codes'
import { readEmail, readNewPassword } from './credentials'
import { shownToDeveloper } from './delivery'
import { sendEmailLink } from './email-links'
import { countTry, forgetTries, isLimitReached } from './limits'
import { entitle, redeem, revokeEntitlements } from './links'
import { meRecordOf } from './me-record'
import { readPhone, sendPhoneCode } from './phone-codes'
import { hashSecret, secretMatches } from './secrets'
import { changeUser, findByEmail, findByPhone, userOf } from './users'

const PASSWORD_TRIES = { times: 10, withinMs: 15 * 60_000 }
/**
 * The token from verify-code has to be spent within ten minutes; without this value entitle would
 * grant a day.
 */
const PHONE_TOKEN_MS = 10 * 60_000

/** What a signed-in user changes about the ways into the account. */
export const accountChanges: CreateDomain = (backend) => ({
  routes(app) {
    app.post('/v1/me/email', async (context) => {
      const { userId } = context.get('session')
      const newEmail = readEmail((await readJson(context)).newEmail)
      const user = userOf(backend, userId)
      // An address that is bound but not yet verified may be asked for again, which sends a new
      // link.
      if (user.email === newEmail && user.emailVerified) {
        throw new ApiFailure(400, 'email_same_as_current', '新邮箱与当前绑定相同')
      }
      const owner = findByEmail(backend, newEmail)
      if (owner && owner.id !== userId) {
        throw new ApiFailure(409, 'email_already_registered', '该邮箱已被其它账号使用')
      }
      // Has to come before sendEmailLink, since it deletes the user's open change-email tokens and
      // would otherwise take the new one too. Only the link in the latest mail stays usable.
      revokeEntitlements(backend, userId, ['change-email'])
      changeUser(backend, userId, { pendingEmail: newEmail })
      const link = sendEmailLink(backend, context, { kind: 'change-email', userId, subject: newEmail })
      return context.json({
        pendingEmail: newEmail,
        ...shownToDeveloper(backend, { devVerificationUrl: link }),
      })
    })
    app.delete('/v1/me/email', (context) => {
      const { userId } = context.get('session')
      if (!userOf(backend, userId).email) throw new ApiFailure(400, 'email_not_bound', '当前账号未绑定邮箱')
      changeUser(backend, userId, { email: null, emailVerified: false, pendingEmail: null })
      // Without this, a link mailed earlier could still be opened and would bind an address to the
      // account again.
      revokeEntitlements(backend, userId, ['verify-email', 'change-email', 'reset-password'])
      return context.json({})
    })

    app.post('/v1/me/password', async (context) => {
      const session = context.get('session')
      await changePassword(backend, session.userId, await readJson(context))
      // Signs the user out everywhere except in the session that asked for the change. It runs
      // only after changePassword has succeeded, because a refusal there throws.
      endSessions(backend, (each) => each.userId === session.userId && each.id !== session.id)
      return context.json({})
    })

    app.post('/v1/me/phone/start-code', async (context) => {
      const { userId } = context.get('session')
      const body = await readJson(context)
      const phone = readFreePhone(backend, userId, body.phone)
      // Also refuses an unknown purpose, or a change when no number is bound, before any message
      // goes out.
      const key = phoneKey(backend, userId, { purpose: body.purpose, phone })
      const devCode = await sendPhoneCode(backend, { phone, sender: userId, key })
      return context.json(shownToDeveloper(backend, { devCode }))
    })
    app.post('/v1/me/phone/verify-code', async (context) => {
      const { userId } = context.get('session')
      const body = await readJson(context)
      const phone = readPhone(body.phone)
      // Builds the same key as start-code did, so a code asked for with another purpose, number or
      // user isn't found. The code is used up here, and from then on the token carries the proof.
      await redeemCode(backend, phoneKey(backend, userId, { purpose: body.purpose, phone }), text(body.code))
      const purpose = text(body.purpose)
      // The kind is bind-phone for both purposes; the purpose field is what tells binding from
      // changing when the token comes back.
      const proven = { kind: 'bind-phone', userId, subject: phone, purpose } as const
      return context.json({ verificationToken: entitle(backend, proven, PHONE_TOKEN_MS) })
    })
    app.post('/v1/me/phone', async (context) => {
      const { userId } = context.get('session')
      const body = await readJson(context)
      const phone = readProvenPhone(backend, userId, body)
      // Checks again that the number is free, because another account may have taken it since
      // start-code. The token is already spent by then, so a refusal here means verifying anew.
      changeUser(backend, userId, { phone: readFreePhone(backend, userId, phone) })
      return context.json({ user: meRecordOf(backend, userId) })
    })
  },
})

async function changePassword(
  backend: Backend,
  userId: string,
  body: Record<string, unknown>,
): Promise<void> {
  const { passwordHash } = userOf(backend, userId)
  const { currentPassword } = body
  // An account without a password, such as one created by a phone log-in, sets its first one
  // without being asked for a current one.
  if (passwordHash) {
    const key = `password:${userId}`
    if (typeof currentPassword !== 'string' || !currentPassword) {
      throw new ApiFailure(400, 'password_required', '请输入当前密码')
    }
    if (isLimitReached(backend, key, PASSWORD_TRIES)) {
      throw new ApiFailure(429, 'too_many_attempts', '尝试次数过多，请 15 分钟后再试')
    }
    // Counted before the slow comparison, so that requests running side by side can't all slip in
    // under the limit. A correct password clears the count again.
    countTry(backend, key, PASSWORD_TRIES)
    if (!(await secretMatches(currentPassword, passwordHash))) {
      throw new ApiFailure(400, 'invalid_credentials', '当前密码错误')
    }
    forgetTries(backend, key)
  }
  const newPassword = readNewPassword(body.newPassword)
  if (passwordHash && newPassword === currentPassword) {
    throw new ApiFailure(400, 'password_same_as_current', '新密码不能与当前密码相同')
  }
  changeUser(backend, userId, { passwordHash: await hashSecret(newPassword) })
  // A reset link mailed before the change must not be able to replace the new password.
  revokeEntitlements(backend, userId, ['reset-password'])
}

function readFreePhone(backend: Backend, userId: string, value: unknown): string {
  const phone = readPhone(value)
  const owner = findByPhone(backend, phone)
  // Tells the user's own number from one held by somebody else, since the two get different
  // answers.
  if (owner?.id === userId) throw new ApiFailure(400, 'phone_same_as_current', '新手机号与当前绑定相同')
  if (owner) throw new ApiFailure(409, 'phone_already_bound', '该手机号已绑定其它账号')
  return phone
}

/** A code counts only for the user, purpose and number for which it was sent. */
function phoneKey(backend: Backend, userId: string, asked: { purpose: unknown; phone: string }): string {
  const purpose = text(asked.purpose)
  if (purpose !== 'bind_phone' && purpose !== 'change_phone') throw new ApiFailure(400, 'purpose_invalid')
  if (purpose === 'change_phone' && !userOf(backend, userId).phone) {
    throw new ApiFailure(400, 'phone_not_bound', '请先绑定手机号')
  }
  // For user u1 and number N this gives bind_phone:u1:N, the key under which the code is both
  // stored and looked up.
  return `${purpose}:${userId}:${asked.phone}`
}

function readProvenPhone(backend: Backend, userId: string, body: Record<string, unknown>): string {
  try {
    const proven = redeem(backend, text(body.verificationToken), ['bind-phone'])
    // A token of another user or purpose isn't returned and falls through to the final refusal.
    if (proven.userId === userId && proven.purpose === text(body.purpose)) return proven.subject
  } catch (error) {
    if (error instanceof ApiFailure && error.code === 'token_expired') {
      throw new ApiFailure(400, 'phone_verification_token_expired', '手机号验证已失效，请重新验证')
    }
    // Other refusals by redeem, such as an unknown or used token, end in the one answer below; an
    // unexpected error is passed on as it is.
    if (!(error instanceof ApiFailure)) throw error
  }
  throw new ApiFailure(400, 'phone_verification_token_invalid', '手机号验证已失效，请重新验证')
}
