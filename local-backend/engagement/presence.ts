import type { Backend } from '../context'

interface Presence {
  app: { id: string; until: number } | null
  /** Phones that have the app in front, by push device id, and until when that is believed. */
  phones: Map<string, number>
}

const presences = new WeakMap<Backend, Map<string, Presence>>()

function presenceOf(backend: Backend, userId: string): Presence {
  const users = presences.get(backend) ?? new Map<string, Presence>()
  presences.set(backend, users)
  const presence = users.get(userId) ?? { app: null, phones: new Map<string, number>() }
  users.set(userId, presence)
  return presence
}

export function noteActiveApp(backend: Backend, userId: string, id: string, ttlSeconds: number): void {
  presenceOf(backend, userId).app = { id, until: Date.now() + ttlSeconds * 1000 }
}

export function notePhoneInFront(
  backend: Backend,
  userId: string,
  deviceId: string,
  ttlSeconds: number,
): void {
  presenceOf(backend, userId).phones.set(deviceId, Date.now() + ttlSeconds * 1000)
}

/** Whoever puts the phone away no longer looks at an app on it. */
export function notePhoneAway(backend: Backend, userId: string, deviceId: string): void {
  const presence = presenceOf(backend, userId)
  presence.phones.delete(deviceId)
  presence.app = null
}

/** The app that the user has in front of them, null when they are away. */
export function activeAppOf(backend: Backend, userId: string): string | null {
  const { app } = presenceOf(backend, userId)
  return app && app.until > Date.now() ? app.id : null
}

export function isPhoneInFront(backend: Backend, userId: string, deviceId: string): boolean {
  return (presenceOf(backend, userId).phones.get(deviceId) ?? 0) > Date.now()
}
