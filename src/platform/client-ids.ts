import { LocalStorageAdapter, SessionStorageAdapter } from './storage'

const DEVICE_ID_KEY = 'corvane_device_id_v1'
const ANONYMOUS_ID_KEY = 'corvane_anonymous_id_v1'

/** A fresh UUID. */
export function newClientId(): string {
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID()
  // Pages on plain http and old web views have random bytes, but no UUIDs.
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  bytes[6] = (bytes[6]! & 0x0f) | 0x40
  bytes[8] = (bytes[8]! & 0x3f) | 0x80
  const digits = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
  return digits.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-')
}

/** One id per installation, kept in two stores so that losing one doesn't lose it. */
export function getOrCreateDeviceId(): string {
  const lasting = new LocalStorageAdapter()
  const session = new SessionStorageAdapter()
  const kept = lasting.getItem(DEVICE_ID_KEY)?.trim()
  if (kept) {
    session.setItem(DEVICE_ID_KEY, kept)
    return kept
  }
  const id = session.getItem(DEVICE_ID_KEY)?.trim() || newClientId()
  lasting.setItem(DEVICE_ID_KEY, id)
  session.setItem(DEVICE_ID_KEY, id)
  return id
}

/** Names the visitor to telemetry before, during and after any login. */
export function getOrCreateAnonymousId(): string {
  if (typeof window === 'undefined') return `anon-${newClientId()}`
  const known = storedAnonymousId()
  if (known) return known
  const id = `anon-${newClientId()}`
  localStorage.setItem(ANONYMOUS_ID_KEY, id)
  return id
}

export function storedAnonymousId(): string {
  return localStorage.getItem(ANONYMOUS_ID_KEY) ?? ''
}
