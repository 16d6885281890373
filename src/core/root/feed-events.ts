/*
 * Turns frontend commands into counters that screens watch, together with details of the latest
 * event. The writable refs stay in this module and screens get read-only views. Details are
 * written before their counter rises, so whoever reacts to the rise finds the matching ones. An
 * engagement event also plans further rises by timer, kept per kind and post so that a later event
 * can cancel them.
 */
import { readonly, ref, shallowRef, type Ref } from 'vue'
import type { FrontendCommand } from '@/core/gateway/command-router'
import { trimmedText } from '@/platform/read-values'

type Payload = Record<string, unknown>

const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null)

/** Counters of the short-post feed; a screen that sees one rise reads its part again. */
const x = {
  timelineVersion: ref(0),
  trendingVersion: ref(0),
  searchFeedVersion: ref(0),
  trendingDetailVersion: ref(0),
  commentsVersion: ref(0),
  commentsLastPostId: ref<string | null>(null),
  dmVersion: ref(0),
  dmLastConversationId: ref<string | null>(null),
}

export const xFeedEvents = {
  timelineVersion: readonly(x.timelineVersion),
  trendingVersion: readonly(x.trendingVersion),
  searchFeedVersion: readonly(x.searchFeedVersion),
  trendingDetailVersion: readonly(x.trendingDetailVersion),
  commentsVersion: readonly(x.commentsVersion),
  commentsLastPostId: readonly(x.commentsLastPostId),
  dmVersion: readonly(x.dmVersion),
  dmLastConversationId: readonly(x.dmLastConversationId),
}

/**
 * Commands that also carry a detail have it set in the handler; the map only says which counter
 * rises.
 */
const X_COUNTERS = new Map<string, Ref<number>>([
  ['veridezi.timeline_updated', x.timelineVersion],
  ['veridezi.trending_updated', x.trendingVersion],
  ['veridezi.search_feed_updated', x.searchFeedVersion],
  ['veridezi.trending_detail_updated', x.trendingDetailVersion],
  ['veridezi.comments_updated', x.commentsVersion],
  ['veridezi.dm_messages_created', x.dmVersion],
])

export function handleVerideziCommand({ commandType, payload = {} }: FrontendCommand): void {
  // A post id that is not a string becomes null, which replaces the former id, and the counter
  // still rises.
  if (commandType === 'veridezi.comments_updated') x.commentsLastPostId.value = textOrNull(payload.postId)
  if (commandType === 'veridezi.dm_messages_created') {
    // Only the first message names the conversation. An empty list, or something other than a
    // list, gives null.
    const [first] = Array.isArray(payload.messages) ? (payload.messages as Payload[]) : []
    x.dmLastConversationId.value = textOrNull(first?.dmConversationId)
  }
  const counter = X_COUNTERS.get(commandType)
  if (counter) counter.value += 1
}

export interface ChineseCompanionUpdate {
  entityType: 'post' | 'comment'
  entityId: string
  postId: string
  zhTranslation: string
}

type EngagementKind = 'comment' | 'like' | 'unknown'

const circle = {
  engagementVersion: ref(0),
  engagementLastPostId: ref<string | null>(null),
  engagementKind: ref<EngagementKind>('unknown'),
  chineseCompanionVersion: ref(0),
  chineseCompanionUpdate: shallowRef<ChineseCompanionUpdate | null>(null),
}

export const friendcircleEvents = {
  engagementVersion: readonly(circle.engagementVersion),
  engagementLastPostId: readonly(circle.engagementLastPostId),
  engagementKind: readonly(circle.engagementKind),
  chineseCompanionVersion: readonly(circle.chineseCompanionVersion),
  chineseCompanionUpdate: readonly(circle.chineseCompanionUpdate),
}

/** The feed reads a post again once the server has had time to put it into the display language. */
const REFRESH_OFFSETS_MS = [250, 10_000, 30_000]
/**
 * Keyed by kind and post, such as "comment:p". The entry goes when its last timer fires or when it
 * is cancelled.
 */
const refreshTimers = new Map<string, ReturnType<typeof setTimeout>[]>()

export function handleFriendcircleCommand({ commandType, payload = {} }: FrontendCommand): void {
  if (commandType === 'friendcircle.chinese_companion_updated') noteCompanion(payload)
  if (commandType === 'friendcircle.engagement_updated') noteEngagement(payload)
}

function noteCompanion(payload: Payload): void {
  const { entityType } = payload
  const entityId = trimmedText(payload.entityId)
  const postId = trimmedText(payload.postId)
  const zhTranslation = trimmedText(payload.zhTranslation)
  // An incomplete update is dropped whole: neither the stored update nor the counter changes.
  if ((entityType !== 'post' && entityType !== 'comment') || !entityId || !postId || !zhTranslation) return
  circle.chineseCompanionUpdate.value = { entityType, entityId, postId, zhTranslation }
  circle.chineseCompanionVersion.value += 1
}

function noteEngagement(payload: Payload): void {
  const postId = textOrNull(payload.postId)
  // Only the number 1 counts, and a comment goes before a like: inserted 1 with liked 1 is a
  // comment, while inserted 2 alone is unknown.
  const kind: EngagementKind = payload.inserted === 1 ? 'comment' : payload.liked === 1 ? 'like' : 'unknown'
  // Holds this event's post and kind, so a delayed rise sets them again even if another event has
  // come in between.
  const publish = () => {
    circle.engagementLastPostId.value = postId
    circle.engagementKind.value = kind
    circle.engagementVersion.value += 1
  }
  // The first rise comes at once and needs no post id; only the timed ones do.
  publish()
  if (postId) {
    // Those that follow a like run out.
    cancelRefreshes(`comment:${postId}`)
    // Done whatever the new kind is, so a like also stops the refreshes that a comment on the same
    // post left pending. Other posts are not touched.
    cancelRefreshes(`unknown:${postId}`)
    scheduleRefreshes(`${kind}:${postId}`, Number(payload.languageGateRefreshAfterMs), publish)
  }
  // Stands outside publish, so the text is shown once and not again with each timed rise.
  const toast = trimmedText(payload.toast)
  if (toast) window.__cw_toast?.(toast)
}

function cancelRefreshes(key: string): void {
  // Some of these timers may have fired already; clearing such a one does nothing.
  refreshTimers.get(key)?.forEach(clearTimeout)
  refreshTimers.delete(key)
}

function scheduleRefreshes(key: string, delay: number, publish: () => void): void {
  // A missing delay arrives as NaN and plans nothing, as do zero and negative ones. The caller has
  // cancelled the older refreshes by then.
  if (!Number.isFinite(delay) || delay <= 0) return
  const last = REFRESH_OFFSETS_MS.length - 1
  // A delay of 100 gives timers at 350, 10,100 and 30,100 ms. The last offset has to stay the
  // longest, because its timer removes the entry for the whole group.
  const timers = REFRESH_OFFSETS_MS.map((offset, index) =>
    setTimeout(
      () => {
        if (index === last) refreshTimers.delete(key)
        publish()
      },
      Math.max(250, delay + offset),
    ),
  )
  refreshTimers.set(key, timers)
}
