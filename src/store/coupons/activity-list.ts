import { detectPlatformRuntime } from '@/platform/bridge'
import { listMarketingActivities } from './marketing-api'
import type { MarketingActivityEntry, PayChannel } from './marketing-records'

/** How far the activities of one way of paying are read. */
export interface ActivityChannelCursor {
  channel: PayChannel
  cursor: string | null
  hasMore: boolean
  failed: boolean
}

export interface FoundActivity extends MarketingActivityEntry {
  discoveryChannel: PayChannel
}

export function activityChannels(): ActivityChannelCursor[] {
  const { nativeShell, platform } = detectPlatformRuntime()
  const channels: PayChannel[] = ['WECHAT', 'ALIPAY']
  if (nativeShell && platform === 'ios') channels.unshift('APPLE_IAP')
  return channels.map((channel) => ({ channel, cursor: null, hasMore: true, failed: false }))
}

/** What the next page brings; after a failure the same page comes next. */
export async function readNextActivities(from: ActivityChannelCursor): Promise<FoundActivity[]> {
  if (!from.hasMore) return []
  try {
    const page = await listMarketingActivities(from.channel, from.cursor)
    Object.assign(from, { cursor: page.nextAfterId, hasMore: page.hasMore, failed: false })
    return page.records.map((entry) => ({ ...entry, discoveryChannel: from.channel }))
  } catch {
    from.failed = true
    return []
  }
}

/** Each activity once, where it first stood; what the App Store's list says of it holds. */
export function mergeActivities(known: readonly FoundActivity[], found: readonly FoundActivity[]) {
  const byId = new Map<string, FoundActivity>()
  for (const entry of [...known, ...found]) {
    const { activityId } = entry.activity
    if (!byId.has(activityId) || entry.discoveryChannel === 'APPLE_IAP') byId.set(activityId, entry)
  }
  return [...byId.values()]
}
