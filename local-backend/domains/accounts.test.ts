// @vitest-environment node
import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { createLocalBackend, type LocalBackend } from '../server'

/**
 * One shape for all answers. The cast in `call` isn't checked, so a field that a route doesn't
 * send is undefined in spite of its type. The `dev` fields depend on `showsCodes`.
 */
interface Answer {
  status: number
  error?: string
  accessToken: string
  devCode: string
  devVerificationUrl: string
  verificationToken: string
  user: Record<string, unknown> & { id: string }
}

const ORIGIN = 'http://localhost:5173'
/**
 * Has to pass the server's rules, which the refusals below show: long enough, and not letters
 * alone.
 */
const PASSWORD = 'warm paper 1'

/**
 * The helpers read these when they are called, so a test may close the server and put another in
 * its place.
 */
let server: LocalBackend
let stateDir: string

beforeEach(() => {
  // Fakes the date alone. Timers stay real, so whatever waits for one still goes on, while the
  // tests move expiry times at will.
  vi.useFakeTimers({ toFake: ['Date'] })
  vi.spyOn(console, 'info').mockReturnValue(undefined)
  // A fresh directory for each test, so no account is left over from the one before.
  stateDir = fs.mkdtempSync(path.join(os.tmpdir(), 'accounts-'))
  server = createLocalBackend({ stateDir, instant: true, showsCodes: true })
})
afterEach(() => {
  // The server goes first, so that it isn't still using the directory when that is removed.
  server.close()
  fs.rmSync(stateDir, { recursive: true })
  vi.useRealTimers()
})

/**
 * Moves the clock without running any timer; what expires does so when the server next compares
 * dates.
 */
const passMinutes = (minutes: number) => vi.setSystemTime(Date.now() + minutes * 60_000)

/**
 * Takes the method and the path in one string, as in "GET me", and calls the server's `fetch`
 * directly, with no port or network. `deviceId` stands before the body, so a test can pass another
 * or an empty one. A GET sends no body, since `Request` throws if it has one.
 */
async function call(route: string, body?: object, token?: string): Promise<Answer> {
  const [method, address] = route.split(' ') as [string, string]
  const response = await server.fetch(
    new Request(`${ORIGIN}/v1/${address}`, {
      method,
      headers: token ? { authorization: `Bearer ${token}` } : {},
      body: method === 'GET' ? undefined : JSON.stringify({ deviceId: 'phone', ...body }),
    }),
  )
  // The HTTP status goes first, so a `status` field in the answer's body would replace it.
  return { status: response.status, ...(await response.json()) }
}

const register = (username: string, email?: string) =>
  call('POST auth/register', { username, password: PASSWORD, email })
const logIn = (identifier: string, password = PASSWORD) => call('POST auth/login', { identifier, password })
const isSignedIn = async (token: string) => (await call('GET me', undefined, token)).status === 200
/**
 * Returns the query of the redirect, where the result of a link is told. The redirect isn't
 * followed. An answer without a location makes `new URL('')` throw and so fails the test.
 */
const resultOfLink = async (url: string) =>
  new URL((await server.fetch(new Request(url))).headers.get('location') ?? '').search

test('codes and links go out by mail and message only, unless the developer wants to see them', async () => {
  // The server from `beforeEach` shows codes; this one runs on the same directory without that
  // option.
  server.close()
  server = createLocalBackend({ stateDir, instant: true })
  const answers = [
    await register('anna', 'anna@example.com'),
    await call('POST auth/start-email-login', { email: 'anna@example.com' }),
    await call('POST auth/start-phone-login', { phone: '13800138000' }),
    await call('POST auth/request-password-reset', { identifier: 'anna' }),
  ]
  for (const answer of answers) {
    expect(answer.status).toBe(200)
    // Checks by prefix, so that a new `dev` field would be caught without being listed here.
    expect(Object.keys(answer).filter((key) => key.startsWith('dev'))).toEqual([])
  }
})

test('registers, finds the name whatever its capitals, and says what is wrong with the rest', async () => {
  const { accessToken, user } = await register('Anna', 'Anna@Example.com')
  // The name keeps its capitals while the address is stored in small letters.
  expect(user).toMatchObject({ username: 'Anna', email: 'anna@example.com', emailVerified: false })
  expect(user).toMatchObject({ hasPassword: true, activeMaskCharacterId: null })
  expect((await logIn('anna')).user.id).toBe(user.id)
  expect(await isSignedIn(accessToken)).toBe(true)

  // The cases share one server and run in turn. The name `ben` can be used again and again because
  // each of its registrations is refused. `constructor` is there because plain objects inherit a
  // property of that name: a careless lookup would find something where no account is.
  const refusals: [string, object, string][] = [
    ['register', { username: 'ANNA', password: PASSWORD }, 'username_taken'],
    ['register', { username: 'a', password: PASSWORD }, 'username_invalid'],
    ['register', { username: 'ben', password: 'short1' }, 'password_too_short'],
    ['register', { username: 'ben', password: 'onlyletters' }, 'password_too_weak'],
    ['register', { username: 'ben', password: PASSWORD, email: 'ben' }, 'email_invalid'],
    [
      'register',
      { username: 'ben', password: PASSWORD, email: 'anna@example.com' },
      'email_already_registered',
    ],
    ['register', { username: 'ben', password: PASSWORD, deviceId: '' }, 'device_id_required'],
    ['login', { identifier: 'anna', password: 'wrong' }, 'invalid_credentials'],
    ['login', { identifier: 'anna@example.com', password: PASSWORD }, 'email_not_verified'],
    ['login', { identifier: 'a b', password: PASSWORD }, 'identifier_invalid'],
    ['login', { identifier: 'constructor', password: PASSWORD }, 'invalid_credentials'],
    ['login', { identifier: 'anna' }, 'password_required'],
  ]
  for (const [path, body, code] of refusals) {
    expect(await call(`POST auth/${path}`, body)).toMatchObject({ error: code })
  }
})

test('answers unknown names like known ones', async () => {
  await register('anna')
  for (let count = 0; count < 11; count++) {
    // Compares the whole answers, so both names must also reach the limit on attempts in the same
    // round.
    expect(await logIn('nobody')).toEqual(await logIn('anna', 'wrong'))
  }
  // The right password is refused as well while the limit holds, and works again 16 minutes later.
  expect(await logIn('anna')).toMatchObject({ error: 'too_many_attempts' })
  passMinutes(16)
  expect((await logIn('anna')).status).toBe(200)

  const [known, unknown] = await Promise.all(
    ['anna', 'nobody'].map((identifier) => call('POST auth/request-password-reset', { identifier })),
  )
  // The values may differ, as each request can have its own, so only the names of the fields are
  // compared: a field missing for the unknown name would give it away.
  expect(Object.keys(known!)).toEqual(Object.keys(unknown!))
})

test('a code serves once, for five minutes and five guesses, and makes the account on first use', async () => {
  const phone = '13800138000'
  const verify = (code: string) => call('POST auth/verify-phone-login', { phone, code })
  const { devCode } = await call('POST auth/start-phone-login', { phone })
  expect(await call('POST auth/start-phone-login', { phone })).toMatchObject({ error: 'sms_recently_sent' })

  // Sent together, to show that two requests at once can't both use the code. Either may win,
  // hence the sorting and the search for the one with 200.
  const both = await Promise.all([verify(devCode), verify(devCode)])
  expect(both.map(({ status }) => status).sort()).toEqual([200, 400])
  const user = both.find(({ status }) => status === 200)?.user
  expect(user).toMatchObject({ hasPhone: true, maskedPhone: '138****8000' })

  // A new code was refused right after the first; two minutes later it is granted.
  passMinutes(2)
  const second = await call('POST auth/start-phone-login', { phone })
  // A fixed wrong code could happen to be the right one, so a second is kept for that case.
  const wrong = second.devCode === '000000' ? '000001' : '000000'
  for (let count = 0; count < 5; count++) expect(await verify(wrong)).toMatchObject({ error: 'code_invalid' })
  // The sixth try carries the right code and still fails, since five wrong ones have used it up.
  expect(await verify(second.devCode)).toMatchObject({ error: 'too_many_attempts' })

  passMinutes(2)
  const third = await call('POST auth/start-phone-login', { phone })
  // Six minutes are just past the five for which a code holds.
  passMinutes(6)
  expect(await verify(third.devCode)).toMatchObject({ error: 'code_expired' })
  const fourth = await call('POST auth/start-phone-login', { phone })
  // The same id as at the start: the first login made the account and this one finds it.
  expect((await verify(fourth.devCode)).user.id).toBe(user?.id)
})

test('who registered with somebody else’s address is out once its owner comes; the same device keeps all', async () => {
  // Both register from the default device "phone" and neither address is confirmed yet, so the
  // device is what tells the two cases apart.
  const own = await register('anna', 'anna@example.com')
  const claimed = await register('mallory', 'ben@example.com')
  const logInByCode = async (email: string, deviceId: string) => {
    const { devCode: code } = await call('POST auth/start-email-login', { email })
    return call('POST auth/verify-email-login', { email, code, deviceId })
  }
  expect((await logInByCode('anna@example.com', 'phone')).user.id).toBe(own.user.id)
  // The code proves who owns the address, and it comes from a device other than the one that
  // registered.
  expect((await logInByCode('ben@example.com', 'of-ben')).status).toBe(200)
  expect([await isSignedIn(own.accessToken), await isSignedIn(claimed.accessToken)]).toEqual([true, false])
  expect((await logIn('anna')).status).toBe(200)
  // Losing the session is not enough: the password set by the first claimant stops working too.
  expect(await logIn('mallory')).toMatchObject({ error: 'invalid_credentials' })
})

test('a reset link works once within a day and signs out every device', async () => {
  const { accessToken, devVerificationUrl } = await register('anna', 'anna@example.com')
  expect(await resultOfLink(devVerificationUrl)).toBe('?verified=1')
  const askForToken = async () => {
    const { devVerificationUrl: link } = await call('POST auth/request-password-reset', {
      identifier: 'anna',
    })
    // Each request moves the clock by two minutes, so the next isn't made at the same moment.
    passMinutes(2)
    return new URL(link).searchParams.get('token')
  }
  const reset = (token: string | null, newPassword = 'butter yellow 2') =>
    call('POST auth/reset-password', { token, newPassword })

  // Both links are open at once, the first one asked for before the second.
  const [first, second] = [await askForToken(), await askForToken()]
  // A password that is refused doesn't use up the token, as the next line succeeds with the same
  // one.
  expect(await reset(first, 'weak')).toMatchObject({ error: 'password_too_short' })
  expect((await reset(first)).status).toBe(200)
  expect(await isSignedIn(accessToken)).toBe(false)
  expect((await logIn('anna', 'butter yellow 2')).status).toBe(200)
  expect(await reset(first)).toMatchObject({ error: 'token_consumed' })
  // `token_invalid`, not `token_consumed`: the second link was never used, but the reset through
  // the first put an end to it.
  expect(await reset(second)).toMatchObject({ error: 'token_invalid' })
  const late = await askForToken()
  // With the two minutes inside `askForToken`, the link is now 1442 minutes old, just over the
  // 1440 of a day.
  passMinutes(24 * 60)
  expect(await reset(late)).toMatchObject({ error: 'token_expired' })
})

test('a new address counts from the moment its link is opened, unless it was withdrawn or taken', async () => {
  const { accessToken: anna } = await register('anna')
  const { accessToken: ben } = await register('ben')
  const ask = async (newEmail: string, token: string) =>
    (await call('POST me/email', { newEmail }, token)).devVerificationUrl

  // Two users may wait for the same address; asking doesn't reserve it. Whoever opens the link
  // first gets it, so the other's link fails below.
  const annas = await ask('shared@example.com', anna)
  const bens = await ask('shared@example.com', ben)
  expect((await call('GET me', undefined, anna)).user).toMatchObject({
    email: null,
    pendingEmail: 'shared@example.com',
  })
  expect(await resultOfLink(annas)).toBe('?emailChanged=1')
  expect(await resultOfLink(annas)).toBe('?emailError=token_consumed')
  expect(await resultOfLink(bens)).toBe('?emailError=email_already_registered')

  const next = await ask('next@example.com', anna)
  // One call takes away both the bound address and the pending one: the link fails next, and a
  // second call finds nothing bound.
  expect((await call('DELETE me/email', {}, anna)).status).toBe(200)
  expect(await resultOfLink(next)).toBe('?emailError=token_invalid')
  expect(await call('DELETE me/email', {}, anna)).toMatchObject({ error: 'email_not_bound' })
})

test('the proof of a number counts only for its user and purpose', async () => {
  const { accessToken: anna } = await register('anna')
  const { accessToken: ben } = await register('ben')
  const asked = { purpose: 'bind_phone', phone: '13900139000' }
  const { devCode: code } = await call('POST me/phone/start-code', asked, anna)
  // The right code from the wrong user fails as if it were wrong, and doesn't spoil it for its
  // owner, who uses it next.
  expect(await call('POST me/phone/verify-code', { ...asked, code }, ben)).toMatchObject({
    error: 'code_invalid',
  })
  const { verificationToken } = await call('POST me/phone/verify-code', { ...asked, code }, anna)
  // The token that proves the number is tied to its user as well, so having it is not enough.
  const stolen = await call('POST me/phone', { purpose: 'bind_phone', verificationToken }, ben)
  expect(stolen).toMatchObject({ error: 'phone_verification_token_invalid' })

  passMinutes(2)
  const again = await call('POST me/phone/start-code', asked, anna)
  const proof = await call('POST me/phone/verify-code', { ...asked, code: again.devCode }, anna)
  // The whole answer is spread into the body; what matters in it is `verificationToken`.
  const bound = await call('POST me/phone', { ...proof, purpose: 'bind_phone' }, anna)
  expect(bound.user).toMatchObject({ maskedPhone: '139****9000' })
  expect(await call('POST me/phone/start-code', asked, ben)).toMatchObject({ error: 'phone_already_bound' })
})

test('a new password keeps this device signed in, a closed account none', async () => {
  const { accessToken: first } = await register('anna')
  const { accessToken: second } = await logIn('anna')
  // `JSON.stringify` leaves out undefined, so `change()` sends no current password at all. The
  // request runs on the second session, which is the one that must survive.
  const change = (currentPassword?: string) =>
    call('POST me/password', { currentPassword, newPassword: 'butter yellow 2' }, second)
  expect(await change()).toMatchObject({ error: 'password_required' })
  expect(await change('wrong')).toMatchObject({ error: 'invalid_credentials' })
  expect((await change(PASSWORD)).status).toBe(200)
  expect([await isSignedIn(first), await isSignedIn(second)]).toEqual([false, true])

  expect((await call('DELETE me', {}, second)).status).toBe(200)
  expect(await isSignedIn(second)).toBe(false)
  // Whoever knows the password learns that the account was closed; with a wrong one the answer is
  // the same as for any failed login.
  expect(await logIn('anna', 'butter yellow 2')).toMatchObject({ error: 'user_deleted' })
  expect(await logIn('anna')).toMatchObject({ error: 'invalid_credentials' })
})

test('preferences are merged, and only the PIN ends youth mode', async () => {
  const { accessToken: token } = await register('anna')
  const switchOff = (pin: string) => call('POST me/youth-mode/disable', { pin }, token)
  expect(await switchOff('1234')).toMatchObject({ error: 'youth_mode_not_enabled' })
  await call('PATCH me', { uiPrefs: { colorScheme: 'dark' } }, token)
  await call('POST me/youth-mode/enable', { pin: '1234' }, token)
  // Tries to end youth mode by way of the preferences. The rest of the patch is taken over, while
  // `youthMode` stays on and the earlier `colorScheme` is kept.
  const uiPrefs = { haptics: { enabled: false }, youthMode: { enabled: false } }
  const { user } = await call('PATCH me', { uiPrefs, autoReply: false }, token)
  expect(user).toMatchObject({
    autoReply: false,
    uiPrefs: { colorScheme: 'dark', haptics: { enabled: false }, youthMode: { enabled: true } },
  })

  for (let count = 0; count < 5; count++) {
    expect(await switchOff('9999')).toMatchObject({ error: 'youth_mode_pin_incorrect' })
  }
  // After five wrong tries even the right PIN is refused. The lock ends at exactly 15 minutes.
  expect(await switchOff('1234')).toMatchObject({ error: 'youth_mode_pin_locked' })
  passMinutes(15)
  expect((await switchOff('1234')).user.uiPrefs).toMatchObject({ youthMode: { enabled: false } })
})

test('an identity is checked and then forgotten but for a mask; nothing secret lies in the file', async () => {
  // 16:30 UTC is half past midnight on the 10th in Shanghai, eight hours ahead. The person in this
  // test was born on 2008-03-10 and turns 18 that day; counted in UTC it would still be the 9th,
  // and `realNameIsAdult` would be false.
  vi.setSystemTime('2026-03-09T16:30:00Z') // the 10th in Shanghai
  const { accessToken: token } = await register('anna')
  const verify = (idNumber: string) =>
    call('POST me/real-name/verify', { certType: 'mainland_id_card', realName: '欧阳 安娜', idNumber }, token)
  // Differs from the number below in its last character alone, a check digit that follows from the
  // other seventeen: here 3, not X.
  expect(await verify('11010520080310001X')).toMatchObject({ error: 'real_name_mismatch' })
  // Spaces within the number are accepted, and the next call, without them, meets an identity that
  // is already verified.
  const { user } = await verify('110105 20080310 0013')
  expect(user).toMatchObject({ realNameMasked: '欧***', idNumberTail: '0013', realNameIsAdult: true })
  expect(await verify('110105200803100013')).toMatchObject({ error: 'real_name_already_verified' })

  const contact = { name: '林夏', phone: '+86 137-0013-7000', relationship: 'friend' }
  const saved = await call('PUT me/emergency-contact', contact, token)
  expect(saved.user).toMatchObject({ emergencyContactPhoneMasked: '137****7000' })
  // The number comes back without country code and dashes; the user record shows it masked.
  expect(await call('GET me/emergency-contact/dial-phone', undefined, token)).toMatchObject({
    phone: '13700137000',
  })

  // Closed first, so that the file is read in its final state; `afterEach` closes the server once
  // more.
  server.close()
  const file = fs.readFileSync(path.join(stateDir, 'state.json'), 'utf8')
  // Looks for plain text: the password, the session token, the given name and the birth date out
  // of the identity number. The mask and the last four digits may stay.
  for (const secret of [PASSWORD, token, '安娜', '20080310']) expect(file).not.toContain(secret)
})
