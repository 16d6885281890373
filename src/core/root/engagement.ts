/*
 * Keeps the unread summary and the unread moments per character in module-wide state, so every
 * screen that uses the two composables sees the same values. A summary arrives either as the
 * answer to an HTTP request or as a gateway event, and both end in the same apply step. That step
 * replaces the summary, sets the native badge and reads again the moment counts of the characters
 * asked about so far. A change of user empties all of it, and answers to requests begun for the
 * former user are dropped.
 */
import { readonly, shallowRef } from 'vue'
import type { MomentUnreadEntry } from '@/characters/life/data/character-moment-api'
import { readEngagementSummary, type EngagementSummary } from '@/core/engagement/engagement-summary'
import { setNativeAppBadgeCount } from '@/core/engagement/launcher-badge'
import type { GatewayFrame } from '@/core/gateway/gateway-transport'
import { deviceTimeZone } from '@/core/profile/device-time-zone'
import { forgetOnUserChange, getAccessToken, getSessionUserId } from '@/core/session/access'
import { callApi } from '@/platform/call-api'

const NOTHING: EngagementSummary = { unreadCount: 0, badges: [], iosHomeBadgeCount: 0 }

const summary = shallowRef(NOTHING)
const momentUnread = shallowRef<Readonly<Record<string, MomentUnreadEntry>>>({})
/**
 * Grows with each refresh and is emptied only on a change of user, so a later summary also covers
 * characters whose screen has been left.
 */
const trackedMomentCharacterIds = new Set<string>()

function applyEngagementSummary(next: EngagementSummary): void {
  summary.value = next
  setNativeAppBadgeCount(next.iosHomeBadgeCount)
  // The summary is already applied here, so a failed reread is swallowed and the old counts stay.
  // With no tracked character the call returns before it loads the moment API.
  refreshMomentUnread([...trackedMomentCharacterIds]).catch(() => undefined)
}

export async function fetchEngagementSummary(accessToken: string): Promise<void> {
  if (!accessToken) throw new Error('engagement_summary_missing_access_token')
  // Taken before the request, to be compared after it: the user may change while the answer is
  // under way.
  const userId = getSessionUserId()
  const { ok, status, json } = await callApi('/v1/engagement/summary', {
    token: accessToken,
    headers: { 'X-User-Timezone': deviceTimeZone() },
  })
  if (!ok) throw new Error(`engagement_summary_http_${status}`)
  // A payload that the reader refuses throws here, before anything is applied, and the previous
  // summary stays.
  const next = readEngagementSummary(json)
  if (getSessionUserId() === userId) applyEngagementSummary(next)
}

export function refreshEngagementSummary(): Promise<void> {
  return fetchEngagementSummary(getAccessToken() ?? '')
}

export function handleEngagementSummaryEvent(event: GatewayFrame): void {
  try {
    applyEngagementSummary(readEngagementSummary(event))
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

/** Loaded with the first page that asks for moments. */
const momentApi = async () => (await import('./use-character-moment-api')).useCharacterMomentApi()

async function refreshMomentUnread(characterIds: unknown[]): Promise<void> {
  // Ids are trimmed, and blanks and duplicates fall out: [' a ', 'a', null] becomes ['a'].
  const ids = [...new Set(characterIds.map((id) => String(id ?? '').trim()).filter(Boolean))]
  if (!ids.length) return
  // Tracked before the request, so that ids whose first read fails are tried again with the next
  // summary.
  for (const id of ids) trackedMomentCharacterIds.add(id)
  const userId = getSessionUserId()
  const rows = await (await momentApi()).fetchUnreadSummary(ids)
  if (getSessionUserId() !== userId) return
  // Zeros go in first and the server's rows after them, and the later entry wins. For a and b with
  // one row saying b has 2, the result is a 0 and b 2. Characters not asked about keep their
  // counts.
  const none = ids.map((characterId) => ({ characterId, unreadCount: 0, latestUnreadAt: null }))
  const read = [...none, ...rows].map((row) => [row.characterId, row] as const)
  momentUnread.value = { ...momentUnread.value, ...Object.fromEntries(read) }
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
      await (await momentApi()).markRecordRead(characterId, recordId)
      // The count is read again, not lowered locally. If marking fails, this is not reached and
      // the caller gets the rejection.
      await refreshMomentUnread([characterId])
    },
    async markAllRead(characterId: string) {
      await (await momentApi()).markAllRead(characterId)
      await refreshMomentUnread([characterId])
    },
  }
}

forgetOnUserChange(() => {
  summary.value = NOTHING
  momentUnread.value = {}
  trackedMomentCharacterIds.clear()
})
