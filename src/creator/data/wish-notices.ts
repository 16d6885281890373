import { computed, readonly, shallowRef } from 'vue'
import { fetchNotifications, markRead } from '@/core/engagement/notifications-api'
import { forgetOnUserChange } from '@/core/session/access'

/** A character made from a wish is ready; the notice waits until its draft is opened. */
export interface WishNotice {
  draftId: string
  notificationId: string
}

interface NotificationLike {
  category?: unknown
  action?: unknown
}

/** From the first wish on the phone can show it over any page. */
export const hasWished = shallowRef(false)

const WISH_READY = 'tuijian_wish_ready'

const notices = shallowRef<readonly WishNotice[]>([])
let creatorVisible = false

export const wishReadyNotices = readonly(notices)
export const hasWishReadyNotices = computed(() => notices.value.length > 0)

export function wishDraftIdFromNotification({ category, action }: NotificationLike): string {
  const { target, params } = (action ?? {}) as { target?: unknown; params?: unknown }
  if (category !== WISH_READY || target !== 'tuijian_wish_records') return ''
  const { draftId } = (Array.isArray(params) ? {} : (params ?? {})) as { draftId?: unknown }
  return typeof draftId === 'string' ? draftId.trim() : ''
}

export function addWishReadyNotification(notificationId: string, draftId: string): void {
  const notice = { draftId: draftId.trim(), notificationId: notificationId.trim() }
  if (!notice.draftId || !notice.notificationId) return
  notices.value = [...notices.value.filter((each) => each.draftId !== notice.draftId), notice]
}

export function hasWishReadyNotice(draftId: string): boolean {
  return notices.value.some((notice) => notice.draftId === draftId.trim())
}

export function clearWishReadyNotifications(): void {
  notices.value = []
}
forgetOnUserChange(clearWishReadyNotifications)

/** Takes over what the server still has unread, unless something has changed here meanwhile. */
export async function loadWishReadyNotifications(): Promise<void> {
  // A list of its own, which tells an earlier load that it's late.
  const before = (notices.value = [...notices.value])
  const { items } = await fetchNotifications({ limit: 50, unreadOnly: true, category: WISH_READY })
  if (notices.value !== before) return
  notices.value = items.flatMap((item) => {
    const draftId = item.readAt ? '' : wishDraftIdFromNotification(item)
    return draftId && item.id ? [{ draftId, notificationId: item.id }] : []
  })
}

/** The notice stays when the server can't be told. */
export async function markWishReadyNotificationRead(draftId: string): Promise<void> {
  const id = draftId.trim()
  const notice = notices.value.find((each) => each.draftId === id)
  if (!notice) return
  try {
    await markRead(notice.notificationId)
  } catch (error) {
    const isGone = error instanceof Error && error.message.endsWith(' 404')
    if (!isGone) return
  }
  notices.value = notices.value.filter((each) => each.draftId !== id)
}

export function setWishCreatorVisible(visible: boolean): void {
  creatorVisible = visible
}

export function isWishCreatorVisible(): boolean {
  return creatorVisible
}
