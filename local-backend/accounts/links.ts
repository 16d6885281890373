import type { Backend } from '../context'
import { ApiFailure } from '../http'
import { hashToken, newToken } from './secrets'

/** What a random token, sent in a link or handed to the page, entitles to; once and for a time. */
export interface Entitlement {
  kind: 'reset-password' | 'verify-email' | 'change-email' | 'bind-phone'
  userId: string
  /** The address or number that was proven or is to be. */
  subject: string
  purpose?: string
}

interface Entry extends Entitlement {
  expiresAt: number
  used: boolean
}

const DAY_MS = 24 * 60 * 60_000

const entriesIn = (backend: Backend): Record<string, Entry> =>
  backend.state.slice<{ byHash: Record<string, Entry> }>('accountLinks', () => ({ byHash: {} })).byHash

export function entitle(backend: Backend, given: Entitlement, lifetimeMs = DAY_MS): string {
  const token = newToken()
  const entries = entriesIn(backend)
  for (const [hash, { expiresAt }] of Object.entries(entries)) {
    if (expiresAt < Date.now() - 7 * DAY_MS) delete entries[hash]
  }
  entries[hashToken(token)] = { ...given, expiresAt: Date.now() + lifetimeMs, used: false }
  backend.state.changed()
  return token
}

export function redeem(backend: Backend, token: string, kinds: Entitlement['kind'][]): Entitlement {
  const entry = entriesIn(backend)[hashToken(token)]
  if (!entry || !kinds.includes(entry.kind))
    throw new ApiFailure(400, 'token_invalid', '链接无效，请重新申请')
  if (entry.used) throw new ApiFailure(400, 'token_consumed', '链接已被使用，请重新申请')
  if (entry.expiresAt <= Date.now()) throw new ApiFailure(400, 'token_expired', '链接已过期，请重新申请')
  entry.used = true
  backend.state.changed()
  return entry
}

/** Takes back what is still open of these kinds, as after a password reset or when an address is removed. */
export function revokeEntitlements(backend: Backend, userId: string, kinds: Entitlement['kind'][]): void {
  const entries = entriesIn(backend)
  for (const [hash, entry] of Object.entries(entries)) {
    if (entry.userId === userId && !entry.used && kinds.includes(entry.kind)) delete entries[hash]
  }
  backend.state.changed()
}
