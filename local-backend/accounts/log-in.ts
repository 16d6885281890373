/*
 * Holds the ways into an account by password, phone code and email code, along with registration,
 * email links and logging out. Each log-in first proves who is asking, then calls admit, which
 * opens a session for the device and returns the user's record. The code log-ins create the
 * account when the proven number or address is new. Paths listed under open include everything
 * here but logout, which needs the session it ends.
 */
import type { Backend, CreateDomain } from '../context'
import { endSessions, openSession } from '../domains/sessions'
import { ApiFailure, readJson, text } from '../http'
import { issueCode, redeemCode } from './codes'
import { isEmail, isUsername, readDeviceId, readEmail, readNewPassword } from './credentials'
import { deliver, shownToDeveloper } from './delivery'
import { EMAIL_LINK_PATH, openEmailLink, sendEmailLink } from './email-links'
import { countTry, forgetTries, isLimitReached } from './limits'
import { meRecordOf } from './me-record'
import { readPhone, sendPhoneCode } from './phone-codes'
import { hashSecret, secretMatches } from './secrets'
import {
  changeUser,
  closedPasswordHash,
  createUser,
  findByEmail,
  findByPhone,
  findByUsername,
  type UserRecord,
} from './users'

const PASSWORD_TRIES = { times: 10, withinMs: 15 * 60_000 }
/**
 * At most ten code mails an hour to one address. Successful log-ins don't clear this count, unlike
 * that for passwords.
 */
const MAILS = { times: 10, withinMs: 60 * 60_000 }

/** The answer of every way in. */
export function admit(backend: Backend, userId: string, deviceId: string) {
  return { accessToken: openSession(backend, userId, deviceId), user: meRecordOf(backend, userId) }
}

export const logIn: CreateDomain = (backend) => ({
  open: [
    '/v1/auth/register',
    '/v1/auth/login',
    '/v1/auth/start-phone-login',
    '/v1/auth/verify-phone-login',
    '/v1/auth/start-email-login',
    '/v1/auth/verify-email-login',
    EMAIL_LINK_PATH,
  ],
  routes(app) {
    app.post('/v1/auth/register', async (context) => {
      const body = await readJson(context)
      // Read before registering, so a request without a device id fails before an account is
      // created.
      const deviceId = readDeviceId(body.deviceId)
      const { id, email } = await register(backend, body, deviceId)
      // Without an address this is null, and the spread below then adds nothing to the answer.
      const link =
        email && sendEmailLink(backend, context, { kind: 'verify-email', userId: id, subject: email })
      return context.json({
        ...admit(backend, id, deviceId),
        ...(link && {
          emailVerificationRequired: true,
          ...shownToDeveloper(backend, { devVerificationUrl: link }),
        }),
      })
    })
    app.post('/v1/auth/login', async (context) => {
      const body = await readJson(context)
      const deviceId = readDeviceId(body.deviceId)
      // Lower case keeps differently typed forms of one name or address under the same count of
      // tries.
      const { id } = await checkPassword(backend, text(body.identifier).toLowerCase(), body.password)
      return context.json(admit(backend, id, deviceId))
    })

    app.post('/v1/auth/start-phone-login', async (context) => {
      const body = await readJson(context)
      const phone = readPhone(body.phone)
      const sender = readDeviceId(body.deviceId)
      // The device stands as sender here because nobody is signed in yet; account changes pass the
      // user id instead.
      const devCode = await sendPhoneCode(backend, { phone, sender, key: `log-in:${phone}` })
      return context.json(shownToDeveloper(backend, { devCode }))
    })
    app.post('/v1/auth/verify-phone-login', async (context) => {
      const body = await readJson(context)
      const phone = readPhone(body.phone)
      const deviceId = readDeviceId(body.deviceId)
      // Has to pass before the lookup, since what follows creates an account for a number that has
      // none.
      await redeemCode(backend, `log-in:${phone}`, text(body.code))
      const { id } = findByPhone(backend, phone) ?? createUser(backend, { phone })
      return context.json(admit(backend, id, deviceId))
    })

    app.post('/v1/auth/start-email-login', async (context) => {
      const email = readEmail((await readJson(context)).email)
      if (isLimitReached(backend, `mail:${email}`, MAILS)) {
        throw new ApiFailure(429, 'too_many_attempts', '验证码请求过于频繁，请稍后再试')
      }
      countTry(backend, `mail:${email}`, MAILS)
      const devCode = await issueCode(backend, `log-in:${email}`)
      deliver(email, `验证码 ${devCode}`)
      return context.json(shownToDeveloper(backend, { devCode }))
    })
    app.post('/v1/auth/verify-email-login', async (context) => {
      const body = await readJson(context)
      const email = readEmail(body.email)
      const deviceId = readDeviceId(body.deviceId)
      await redeemCode(backend, `log-in:${email}`, text(body.code))
      // A new account gets this device as registeredOn, so the check below doesn't treat its owner
      // as a stranger.
      const user = findByEmail(backend, email) ?? createUser(backend, { email, registeredOn: deviceId })
      const { id } = user
      // Example: an account was registered with this address on device A and never verified. If
      // the code is now redeemed on device B, the password and all sessions are dropped. This must
      // come before admit, or the session just opened would end as well.
      if (!user.emailVerified && user.registeredOn !== deviceId) shutOutStrangers(backend, id)
      // Typing the mailed code proves the address as well as opening a link does, so later
      // password log-ins by email are let through.
      changeUser(backend, id, { emailVerified: true })
      return context.json(admit(backend, id, deviceId))
    })
    app.get(EMAIL_LINK_PATH, (context) => openEmailLink(backend, context))

    app.post('/v1/auth/logout', (context) => {
      const { id } = context.get('session')
      // Ends this one session; the user's other devices stay signed in.
      endSessions(backend, (session) => session.id === id)
      return context.json({})
    })
  },
})

/** Whoever registered with an address that wasn't theirs has no way in once its owner comes. */
function shutOutStrangers(backend: Backend, userId: string): void {
  changeUser(backend, userId, { passwordHash: null })
  endSessions(backend, (session) => session.userId === userId)
}

async function register(
  backend: Backend,
  body: Record<string, unknown>,
  registeredOn: string,
): Promise<UserRecord> {
  const username = text(body.username)
  if (!isUsername(username)) throw new ApiFailure(400, 'username_invalid', '用户名格式不正确')
  const password = readNewPassword(body.password)
  // The address is optional, but one that is given has to be valid.
  const email = text(body.email) ? readEmail(body.email) : null
  const passwordHash = await hashSecret(password)
  // After the pause, so that of two people who want one name only the first gets it.
  if (findByUsername(backend, username)) throw new ApiFailure(409, 'username_taken', '该用户名已被占用')
  if (email && findByEmail(backend, email)) {
    throw new ApiFailure(409, 'email_already_registered', '该邮箱已注册')
  }
  return createUser(backend, { username, passwordHash, email, registeredOn })
}

/** Who has this name or address, if the password is theirs. An unknown name is refused like a wrong password. */
async function checkPassword(backend: Backend, identifier: string, typed: unknown): Promise<UserRecord> {
  if (!identifier) throw new ApiFailure(400, 'identifier_required', '请输入用户名或邮箱')
  if (!isEmail(identifier) && !isUsername(identifier)) {
    throw new ApiFailure(400, 'identifier_invalid', '用户名或邮箱格式不正确')
  }
  if (typeof typed !== 'string' || !typed) throw new ApiFailure(400, 'password_required', '请输入密码')
  const key = `password:${identifier}`
  if (isLimitReached(backend, key, PASSWORD_TRIES)) {
    throw new ApiFailure(429, 'too_many_attempts', '尝试次数过多，请 15 分钟后再试')
  }
  // Counted before the comparison pauses, so parallel guesses can't all pass the limit check
  // first.
  countTry(backend, key, PASSWORD_TRIES)

  const user = isEmail(identifier) ? findByEmail(backend, identifier) : findByUsername(backend, identifier)
  // Looked up only when no user was found, so that somebody who closed the account and types its
  // old password can be told so.
  const closed = user ? null : closedPasswordHash(backend, identifier)
  if (!(await secretMatches(typed, user?.passwordHash ?? closed))) {
    throw new ApiFailure(400, 'invalid_credentials', '用户名 / 邮箱或密码错误')
  }
  forgetTries(backend, key)
  // No user at this point means the password matched the hash of a closed account. Anyone with a
  // wrong password has already had the general refusal.
  if (!user) throw new ApiFailure(403, 'user_deleted', '该账号已注销')
  // Applies to logging in by address only; the username of the same account works before the
  // address is verified. Coming after the password check, it tells the state of the address only
  // to those who know the password.
  if (isEmail(identifier) && !user.emailVerified) {
    throw new ApiFailure(403, 'email_not_verified', '该邮箱尚未激活')
  }
  return user
}
