import { readonly, shallowRef } from 'vue'
import type { GatewayFrame } from '@/core/gateway/gateway-transport'
import { deviceTimeZone } from '@/core/profile/device-time-zone'
import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
import { getPlugin, isPluginAvailable } from '@/platform/bridge'
import { useCharacterMomentApi } from './use-character-moment-api'

export interface EngagementBadge {
  scope: string
  value: number
  updatedAt: string
}

export interface EngagementSummary {
  unreadCount: number
  badges: EngagementBadge[]
  iosHomeBadgeCount: number
}

export interface MomentUnread {
  characterId: string
  unreadCount: number
  latestUnreadAt: string | null
}

/** Scopes that the launcher badge adds up when the server sends no count of its own. */
const LAUNCHER_SCOPES = [
  'shell.app.wechat',
  'shell.app.char_manager',
  'shell.app.veridezi',
  'shell.app.vidavodidoraredezid',
  'shell.app.jianmian',
  'shell.app.tarvo',
  'shell.app.corvaneletter',
  'settings.feedback',
  'settings.post-link-rewards',
  'settings.official-code-rewards',
  'settings.update-notes',
  'settings.daily-login-reward',
]

const NOTHING: EngagementSummary = { unreadCount: 0, badges: [], iosHomeBadgeCount: 0 }

const summary = shallowRef<EngagementSummary>(NOTHING)
const momentUnread = shallowRef<Readonly<Record<string, MomentUnread>>>({})
const trackedMomentCharacterIds = new Set<string>()

export function sumShellBadgeCount(badges: EngagementBadge[]): number {
  const values = new Map(badges.map(({ scope, value }) => [scope.trim(), Number(value) || 0]))
  return LAUNCHER_SCOPES.reduce((sum, scope) => sum + (values.get(scope) ?? 0), 0)
}

export function resolveIosHomeBadgeCount(badges: EngagementBadge[], count: unknown): number {
  if (typeof count === 'number' && Number.isFinite(count)) return Math.max(0, Math.trunc(count))
  return sumShellBadgeCount(badges)
}

export function normalizeEngagementBadge(value: unknown): EngagementBadge {
  if (typeof value !== 'object' || value === null) throw new Error('engagement_summary_invalid_badge')
  const { scope, value: count, updatedAt } = value as Partial<EngagementBadge>
  if (typeof scope !== 'string' || !scope.trim()) throw new Error('engagement_summary_invalid_badge_scope')
  if (typeof count !== 'number') throw new Error('engagement_summary_invalid_badge_value')
  if (typeof updatedAt !== 'string' || !updatedAt.trim()) {
    throw new Error('engagement_summary_invalid_badge_updated_at')
  }
  return { scope, value: count, updatedAt }
}

type RawSummary = { unreadCount?: unknown; badges?: unknown; iosHomeBadgeCount?: unknown }

function readSummary({ unreadCount, badges, iosHomeBadgeCount }: RawSummary): EngagementSummary {
  if (typeof unreadCount !== 'number') throw new Error('engagement_summary_invalid_unread_count')
  if (!Array.isArray(badges)) throw new Error('engagement_summary_invalid_badges')
  const normalized = badges.map(normalizeEngagementBadge)
  return {
    unreadCount,
    badges: normalized,
    iosHomeBadgeCount: resolveIosHomeBadgeCount(normalized, iosHomeBadgeCount),
  }
}

function applyEngagementSummary(next: EngagementSummary): void {
  summary.value = next
  setNativeAppBadgeCount(next.iosHomeBadgeCount)
  if (trackedMomentCharacterIds.size)
    refreshMomentUnread([...trackedMomentCharacterIds]).catch(() => undefined)
}

export async function fetchEngagementSummary(accessToken: string): Promise<void> {
  if (!accessToken) throw new Error('engagement_summary_missing_access_token')
  const response = await fetch(apiUrl('/v1/engagement/summary'), {
    headers: { Authorization: `Bearer ${accessToken}`, 'X-User-Timezone': deviceTimeZone() },
  })
  if (!response.ok) throw new Error(`engagement_summary_http_${response.status}`)
  const next = readSummary((await response.json()) as RawSummary)
  // The answer may come after its user has left.
  if (getAccessToken() === accessToken) applyEngagementSummary(next)
}

export function refreshEngagementSummary(): Promise<void> {
  return fetchEngagementSummary(getAccessToken() ?? '')
}

export function handleEngagementSummaryEvent(event: GatewayFrame): void {
  try {
    applyEngagementSummary(readSummary(event as RawSummary))
  } catch (error) {
    const { message } = error as Error
    if (message === 'engagement_summary_invalid_unread_count') {
      console.warn('[cw-engagement] invalid ws summary unreadCount', event)
    } else if (message === 'engagement_summary_invalid_badges') {
      console.warn('[cw-engagement] invalid ws summary badges', event)
    } else {
      console.warn('[cw-engagement] invalid ws summary badge item', error)
    }
  }
}

export function useEngagement() {
  return {
    summary: readonly(summary),
    getBadgeValue: (scope: string) => summary.value.badges.find((badge) => badge.scope === scope)?.value ?? 0,
  }
}

interface NativeAppBadgePlugin {
  setBadgeCount(options: { count: number }): Promise<unknown>
}

export function setNativeAppBadgeCount(count: number): void {
  if (!isPluginAvailable('NativeAppBadge')) return
  const whole = Number.isFinite(count) ? Math.min(99_999, Math.max(0, Math.trunc(count))) : 0
  getPlugin<NativeAppBadgePlugin>('NativeAppBadge')
    .setBadgeCount({ count: whole })
    .catch((error: unknown) => console.warn('[native-app-badge] setBadgeCount failed', error))
}

async function refreshMomentUnread(characterIds: unknown[]): Promise<void> {
  const ids = [...new Set(characterIds.map((id) => String(id ?? '').trim()).filter(Boolean))]
  if (!ids.length) return
  for (const id of ids) trackedMomentCharacterIds.add(id)
  const rows = await useCharacterMomentApi().fetchUnreadSummary(ids)
  const next: Record<string, MomentUnread> = { ...momentUnread.value }
  for (const characterId of ids) next[characterId] = { characterId, unreadCount: 0, latestUnreadAt: null }
  for (const row of rows) next[row.characterId] = row
  momentUnread.value = next
}

/** How many of a character's moments the user hasn't seen. */
export function useCharacterMomentUnread() {
  const unreadCount = (characterId: string) => momentUnread.value[characterId.trim()]?.unreadCount ?? 0
  return {
    byCharacterId: readonly(momentUnread),
    refresh: refreshMomentUnread,
    unreadCount,
    hasUnread: (characterId: string) => unreadCount(characterId) > 0,
    async markRecordRead(characterId: string, recordId: string) {
      await useCharacterMomentApi().markRecordRead(characterId, recordId)
      await refreshMomentUnread([characterId])
    },
    async markAllRead(characterId: string) {
      await useCharacterMomentApi().markAllRead(characterId)
      await refreshMomentUnread([characterId])
    },
  }
}

/** The next user starts with a clean phone. */
export function resetEngagement(): void {
  summary.value = NOTHING
  momentUnread.value = {}
  trackedMomentCharacterIds.clear()
}
