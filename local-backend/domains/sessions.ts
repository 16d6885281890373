/*
 * Keeps the sessions of signed-in devices in the backend's state, by session id. Opening a session
 * hands its token to the caller once; finding one hashes the token presented and compares. Ending
 * sessions takes them out of the state, closes their sockets and then tells the listeners.
 */
import { randomBytes, randomUUID, createHash } from 'node:crypto'
import { createBackendEvent } from '../backend-event'
import type { Backend } from '../context'

/** A signed-in device. Only the token's hash is kept. */
export interface Session {
  id: string
  userId: string
  tokenHash: string
  deviceId: string
  createdAt: string
}

const sessionEnded = createBackendEvent<[session: Session]>()
export const onSessionEnded = sessionEnded.on

const sessionsOf = (backend: Backend): Record<string, Session> =>
  backend.state.slice<{ byId: Record<string, Session> }>('sessions', () => ({ byId: {} })).byId

export function openSession(backend: Backend, userId: string, deviceId: string): string {
  // 32 random bytes become 43 letters of base64url.
  const token = randomBytes(32).toString('base64url')
  const session = {
    id: randomUUID(),
    userId,
    deviceId,
    tokenHash: hash(token),
    createdAt: new Date().toISOString(),
  }
  sessionsOf(backend)[session.id] = session
  backend.state.changed()
  return token
}

export function findSession(backend: Backend, token: string): Session | null {
  const wanted = hash(token)
  return Object.values(sessionsOf(backend)).find((session) => session.tokenHash === wanted) ?? null
}

/**
 * Gives one entry per session, so a device that signed in twice is listed twice.
 */
export const devicesOf = (backend: Backend, user: string): string[] =>
  Object.values(sessionsOf(backend)).flatMap(({ userId, deviceId }) => (userId === user ? [deviceId] : []))

/** Ends sessions and closes their sockets: one, or all of a user but one. */
export function endSessions(backend: Backend, matches: (session: Session) => boolean): void {
  // The filter builds a list of its own first, so deleting inside the loop skips no session.
  for (const session of Object.values(sessionsOf(backend)).filter(matches)) {
    delete sessionsOf(backend)[session.id]
    backend.hub.closeSession(session.id)
    sessionEnded.emit(backend, session)
  }
  backend.state.changed()
}

function hash(token: string): string {
  return createHash('sha256').update(token).digest('base64url')
}
