/*
 * Decides what becomes of an incoming notification and holds the one toast that is shown. The
 * handler asks for a verdict based on the current route and the state of the services in use: show
 * it, drop it, or mark it read without a toast. A shown notification about an image review also
 * starts rereads of whatever may still hold the picture. The toast is module-wide state, replaced
 * by the next one and emptied on a change of user.
 */
import { readonly, shallowRef } from 'vue'
import { addWishReadyNotification, isWishCreatorVisible } from '@/creator/data/wish-notices'
import { markRead } from '@/core/engagement/notifications-api'
import { dispatchUgcImageReviewReverted } from '@/core/notices/image-review-reverted'
import { forgetOnUserChange, getAccessToken } from '@/core/session/access'
import { getActingVirtualAccountId } from '@/core/session/acting-identity'
import { activeChatConversationId, chatPageStack } from '@/shell/navigation/chat-page-stack'
import { CHAT_APP_ID } from '@/shell/navigation/route-entry'
import { currentRoute } from '@/shell/navigation/route-stack'
import { serviceInUse } from './app-services'
import { refreshMe } from './session-lifecycle'
import { currentShellMaskId, loadShell } from './shell-profile'

type Fields = Record<string, unknown>

/** What the notification toast shows. */
export interface NotificationToastItem {
  notificationId: string
  source: string
  title: string
  body: string
  imageUrl: string | null
  action: Fields
}

const toast = shallowRef<NotificationToastItem | null>(null)

export function useNotificationToast() {
  return { toast: readonly(toast) }
}

forgetOnUserChange(() => {
  toast.value = null
})

/**
 * Null, lists and plain values become an empty object, so reading a field of a malformed event
 * gives undefined instead of throwing.
 */
const fieldsOf = (value: unknown): Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : {}
/**
 * Only null and undefined become empty text; the number 0 becomes "0".
 */
const textOf = (value: unknown): string => (value === null || value === undefined ? '' : String(value))
const trimmedOf = (value: unknown): string => textOf(value).trim()

export function markNotificationRead(notificationId: string): void {
  // Without a token or an id nothing is sent. A failure is swallowed, as callers do not wait for
  // the result.
  if (getAccessToken() && notificationId) markRead(notificationId).catch(() => undefined)
}

export function handleNotificationEvent(event: Fields): void {
  // Comes before the verdict, because judging can itself store a wish notice. A silent event is
  // not marked read either.
  if (event.silent) return
  const verdict = judge(event)
  if (verdict === 'read') markNotificationRead(trimmedOf(event.notificationId))
  if (verdict !== 'show') return
  // The icon steps in only when the picture is null or undefined. A blank picture address keeps
  // its place and ends as null below.
  const image = event.imageUrl ?? event.iconUrl
  toast.value = {
    notificationId: textOf(event.notificationId),
    source: textOf(event.source),
    title: textOf(event.title),
    body: textOf(event.body),
    imageUrl: typeof image === 'string' && image.trim() ? image.trim() : null,
    action: fieldsOf(event.action),
  }
  // Events that were silent, dropped or only marked read have returned above and start no rereads.
  if (event.source === 'ugc_image_review') refreshAfterImageReview(fieldsOf(event.data))
}

/** Whoever already looks at the place that it leads to needs no toast. */
function judge(event: Fields): 'show' | 'drop' | 'read' {
  const { target, params: rawParams } = fieldsOf(event.action)
  const params = fieldsOf(rawParams)
  const route = currentRoute.value
  const props = fieldsOf(route.props)
  // Two missing ids are not the same: with nothing to compare the answer is false, and the
  // notification is shown. " o " and "o" are the same.
  const same = (value: unknown, shown: unknown) =>
    Boolean(trimmedOf(value)) && trimmedOf(value) === trimmedOf(shown)

  // "drop" leaves the notification unread on the server, while "read" marks it there. Targets not
  // listed are shown.
  switch (target) {
    case 'wechat_chat':
      return route.appId === CHAT_APP_ID ? 'drop' : 'show'
    case 'character_moment':
      return isTalkingWith(trimmedOf(params.characterId)) ? 'drop' : 'show'
    case 'corvaneletter_reader':
      return route.appId === 'corvaneletter' ? 'drop' : 'show'
    case 'friendcircle_character':
    case 'friendcircle_post':
      return route.appId === 'vidavodidoraredezid' ? 'drop' : 'show'
    case 'jianmian_session': {
      // The session id comes from the meeting's state, not from the route. Without that service,
      // or with a meeting that is not active, the notification is shown.
      const meet = serviceInUse('meet')?.store.getState()
      const open =
        route.appId === 'jianmian' && meet?.status === 'active' && same(params.sessionId, meet.sessionId)
      return open ? 'read' : 'show'
    }
    case 'veridezi_dm': {
      const open = route.appId === 'veridezi' && route.pageName === 'DmConversation'
      return open && same(params.conversationId, props.dmConversationId) ? 'drop' : 'show'
    }
    case 'tarvo_thread': {
      const open = route.appId === 'tarvo' && route.pageName === 'Thread'
      // Only "rider" is told apart, so "cook" and a missing role count as the same thread.
      const sameRole = (params.role === 'rider') === (props.role === 'rider')
      return open && sameRole && same(params.orderId, props.orderId) ? 'read' : 'show'
    }
    case 'tuijian_wish_records':
      // This verdict has a side effect: it may store a wish notice, so an event must be judged
      // only once.
      return judgeWish(event, trimmedOf(params.draftId))
    default:
      return 'show'
  }
}

/** Her news would lie over the chat and read like a message. */
function isTalkingWith(characterId: string): boolean {
  const chat = serviceInUse('chat')?.store.getState()
  // Without the chat service, or with another app in front, nobody is talking with her and the
  // toast may come.
  if (!characterId || !chat || currentRoute.value.appId !== CHAT_APP_ID) return false
  const open = activeChatConversationId(chatPageStack.value, () => chat.activeConversationId)
  const friend = chat.friendships.find(({ peerCharacterId }) => peerCharacterId === characterId)
  // The account id must equal a whole part of the conversation id between colons: "a1" is found in
  // "x:a1" but not in "x:a12". A character missing from the friendships is never a match.
  return Boolean(open && friend && open.split(':').includes(friend.peerVirtualAccountId))
}

function judgeWish(event: Fields, draftId: string): 'show' | 'drop' | 'read' {
  const notificationId = trimmedOf(event.notificationId)
  const ready = event.category === 'tuijian_wish_ready'
  // With the maker open there is no toast and no stored notice. A finished wish is marked read if
  // it has an id; anything else is dropped.
  if (isWishCreatorVisible()) return ready && notificationId ? 'read' : 'drop'
  // Both ids are needed for the stored notice. Without one of them the toast still comes, but
  // nothing is kept.
  if (ready && notificationId && draftId) addWishReadyNotification(notificationId, draftId)
  return 'show'
}

/** A review took back a picture that the user supplied: read again whatever may show it. */
function refreshAfterImageReview(data: Fields): void {
  // Each reread runs on its own: a rejected one is swallowed and does not keep the others from
  // running.
  const quietly = (work: Promise<unknown> | undefined) => void work?.catch(() => undefined)
  quietly(refreshMe())
  if (currentShellMaskId.value) quietly(loadShell(currentShellMaskId.value))
  const chat = serviceInUse('chat')
  // For a wallpaper the chat is left alone; the user, the shell and the closing notice are still
  // served.
  if (chat && data.purpose !== 'wallpaper') {
    const { activeConversationId, groupRosterByGroupId } = chat.store.getState()
    const account = getActingVirtualAccountId()?.trim()
    // The friend graph, conversations and rosters are read per account and are skipped without
    // one. The open conversation's messages need only its id.
    if (account) {
      quietly(chat.actions.loadFriendGraph(account))
      quietly(chat.actions.refreshConversations(account))
      // Only groups whose roster is already in the state are read again.
      for (const groupId of Object.keys(groupRosterByGroupId))
        quietly(chat.actions.loadGroupRoster(groupId, account))
    }
    if (activeConversationId) chat.actions.refreshMessagesBestEffort(activeConversationId)
  }
  // Sent without waiting for the rereads, so listeners may hear it while those are still running.
  dispatchUgcImageReviewReverted(data)
}
