import { computed, readonly, shallowRef } from 'vue'

/** A character made from a wish is ready; the notice waits until its draft is opened. */
export interface WishNotice {
  draftId: string
  notificationId: string
}

interface NotificationLike {
  category?: unknown
  action?: unknown
}

const notices = shallowRef<readonly WishNotice[]>([])
let creatorVisible = false

export const wishReadyNotices = readonly(notices)
export const hasWishReadyNotices = computed(() => notices.value.length > 0)

export function wishDraftIdFromNotification({ category, action }: NotificationLike): string {
  const { target, params } = (action ?? {}) as { target?: unknown; params?: unknown }
  if (category !== 'tuijian_wish_ready' || target !== 'tuijian_wish_records') return ''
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

export function setWishCreatorVisible(visible: boolean): void {
  creatorVisible = visible
}

export function isWishCreatorVisible(): boolean {
  return creatorVisible
}
