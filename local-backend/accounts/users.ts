/*
 * Keeps the user records in one slice of the backend's state, by id, beside the password hashes of
 * closed accounts. Lookups by id throw when there is no such user, while searches by other fields
 * return null. Records are changed in place, and each function that writes also reports the change
 * to the state. Closing an account moves its hash under its names and then deletes the record.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { ApiFailure } from '../http'

export type ReplyDelayMode = 'off' | 'fast' | 'natural' | 'slow'

export interface UserRecord {
  id: string
  username: string | null
  displayName: string
  /**
   * Null for an account without a password; closing such an account leaves nothing in `closed`.
   */
  passwordHash: string | null
  email: string | null
  emailVerified: boolean
  /** The device, as long as only it can tell the owner of an unproven address. */
  registeredOn?: string
  pendingEmail: string | null
  phone: string | null
  appleAccount: string | null
  uiPrefs: Record<string, unknown>
  inferenceRoute: 'cloud' | 'edge'
  cloudInferenceProfileId?: string
  autoReply: boolean
  wechatReplyDelayMode: ReplyDelayMode
  autoTranslate: boolean
  youthPinHash: string | null
  realName: VerifiedName | null
  emergencyContact: { name: string; phone: string; relationship: string | null } | null
  youthDisclosureAdultAckAt: string | null
  aiExplicitMarkAckAt: string | null
  suspectedMinorAt: string | null
  createdAt: string
  updatedAt: string
}

/** What remains of an identity check; the name and number themselves are never kept. */
export interface VerifiedName {
  certType: string
  nameMasked: string
  idNumberTail: string
  isAdult: boolean
  verifiedAt: string
}

interface Users {
  byId: Record<string, UserRecord>
  /** Closed accounts by name and address: enough to say so to whoever still knows the password. */
  closed: Record<string, string>
}

/**
 * The slice is asked for anew on each call; the callback supplies the empty form.
 */
const usersIn = (backend: Backend): Users =>
  backend.state.slice<Users>('users', () => ({ byId: {}, closed: {} }))

/**
 * `given` is spread last, so it overrides any default, even `id` and `createdAt`. Uniqueness of
 * names, addresses and phones isn't checked here; that is up to the caller.
 */
export function createUser(backend: Backend, given: Partial<UserRecord>): UserRecord {
  const now = new Date().toISOString()
  const user: UserRecord = {
    id: randomUUID(),
    username: null,
    displayName: given.username ?? '',
    passwordHash: null,
    email: null,
    emailVerified: false,
    pendingEmail: null,
    phone: null,
    appleAccount: null,
    uiPrefs: {},
    inferenceRoute: 'cloud',
    autoReply: true,
    wechatReplyDelayMode: 'off',
    autoTranslate: false,
    youthPinHash: null,
    realName: null,
    emergencyContact: null,
    youthDisclosureAdultAckAt: null,
    aiExplicitMarkAckAt: null,
    suspectedMinorAt: null,
    createdAt: now,
    updatedAt: now,
    ...given,
  }
  usersIn(backend).byId[user.id] = user
  backend.state.changed()
  return user
}

/**
 * Goes through all users and returns the first match, so with duplicates the one met first wins.
 */
export function findUser(backend: Backend, matches: (user: UserRecord) => boolean): UserRecord | null {
  return Object.values(usersIn(backend).byId).find(matches) ?? null
}

export function userOf(backend: Backend, userId: string): UserRecord {
  const { byId } = usersIn(backend)
  // Without the own-property test an id such as `constructor` would find something inherited from
  // Object and pass for a user.
  const user = Object.hasOwn(byId, userId) && byId[userId]
  if (!user) throw new ApiFailure(404, 'user_not_found', '账号不存在')
  return user
}

/**
 * Alters the stored object itself, so a record obtained earlier from userOf shows the new values
 * too. A key present with the value undefined overwrites what was there, so leave out what
 * shouldn't change. `updatedAt` comes last and can't be set by the patch.
 */
export function changeUser(backend: Backend, userId: string, patch: Partial<UserRecord>): UserRecord {
  const user = Object.assign(userOf(backend, userId), patch, { updatedAt: new Date().toISOString() })
  backend.state.changed()
  return user
}

/** Names are compared without regard to capitals, as the log-in form sends them in small letters. */
export const findByUsername = (backend: Backend, username: string): UserRecord | null =>
  findUser(backend, (user) => user.username?.toLowerCase() === username.toLowerCase())

/**
 * Compares exactly, unlike the search by username, so the address must be given in the same
 * capitals as stored.
 */
export const findByEmail = (backend: Backend, email: string): UserRecord | null =>
  findUser(backend, (user) => user.email === email)

export const findByPhone = (backend: Backend, phone: string): UserRecord | null =>
  findUser(backend, (user) => user.phone === phone)

export function closeUser(backend: Backend, userId: string): void {
  const { username, email, emailVerified, passwordHash } = userOf(backend, userId)
  const users = usersIn(backend)
  // An unverified address yields false and is skipped, since it was never shown to belong to this
  // user. With a username and a verified address the same hash is stored twice, once under each.
  for (const name of [username, emailVerified && email]) {
    if (name && passwordHash) users.closed[name.toLowerCase()] = passwordHash
  }
  delete users.byId[userId]
  backend.state.changed()
}

/** Of the closed account with this name or address. */
export function closedPasswordHash(backend: Backend, identifier: string): string | null {
  const { closed } = usersIn(backend)
  // closeUser stores its keys in small letters, so the lookup has to do the same.
  const name = identifier.toLowerCase()
  return (Object.hasOwn(closed, name) && closed[name]) || null
}
