/*
 * Turns the server's untyped answer into a checked summary, or throws an error whose message names
 * the part at fault. The badges are checked one by one, and the checked list is then what the
 * icon's number is summed from when the server sends no finite count of its own.
 */
import { LAUNCHER_BADGE_SCOPES } from './badge-scopes'

/** How much waits at one place of the phone. */
export interface EngagementBadge {
  scope: string
  value: number
  updatedAt: string
}

export interface EngagementSummary {
  unreadCount: number
  badges: EngagementBadge[]
  /** What the app's icon shows, on Android as well. */
  iosHomeBadgeCount: number
}

type RawSummary = { [Field in keyof EngagementSummary]?: unknown }

/** Throws what is wrong with it: half a summary would take badges away that still stand for something. */
export function readEngagementSummary(answer: unknown): EngagementSummary {
  // Object() makes an empty object of null or undefined, so such an answer fails at the first
  // check and not in the destructuring.
  const { unreadCount, badges, iosHomeBadgeCount } = Object(answer) as RawSummary
  if (typeof unreadCount !== 'number') throw new Error('engagement_summary_invalid_unread_count')
  if (!Array.isArray(badges)) throw new Error('engagement_summary_invalid_badges')
  const normalized = badges.map(normalizeEngagementBadge)
  return {
    unreadCount,
    badges: normalized,
    iosHomeBadgeCount: resolveIosHomeBadgeCount(normalized, iosHomeBadgeCount),
  }
}

export function normalizeEngagementBadge(value: unknown): EngagementBadge {
  if (typeof value !== 'object' || value === null) throw new Error('engagement_summary_invalid_badge')
  const { scope, value: count, updatedAt } = value as Partial<EngagementBadge>
  if (typeof scope !== 'string' || !scope.trim()) throw new Error('engagement_summary_invalid_badge_scope')
  if (typeof count !== 'number') throw new Error('engagement_summary_invalid_badge_value')
  if (typeof updatedAt !== 'string' || !updatedAt.trim()) {
    throw new Error('engagement_summary_invalid_badge_updated_at')
  }
  // The scope keeps its outer spaces here; sumShellBadgeCount trims it for its lookup.
  return { scope, value: count, updatedAt }
}

export function resolveIosHomeBadgeCount(badges: EngagementBadge[], count: unknown): number {
  // A finite count from the server wins, even 0. It is cut to a whole number and held at zero or
  // above: 7.9 gives 7, -3 gives 0.
  if (typeof count === 'number' && Number.isFinite(count)) return Math.max(0, Math.trunc(count))
  return sumShellBadgeCount(badges)
}

export function sumShellBadgeCount(badges: EngagementBadge[]): number {
  // A Map keeps the last value of a repeated key, so badges of one scope replace each other and
  // aren't added up: 9 and then 2 count as 2.
  const values = new Map(badges.map(({ scope, value }) => [scope.trim(), value]))
  return LAUNCHER_BADGE_SCOPES.reduce((sum, scope) => sum + (values.get(scope) ?? 0), 0)
}
