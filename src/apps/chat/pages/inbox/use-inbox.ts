/*
 * Keeps a paged list of notices and the state of its loading. All fetching goes through `load`,
 * which lets one request run at a time: a first page replaces the list, a further one is appended
 * from `nextCursor`. Loading starts at once and again when the unread count rises, after a
 * successful clear, or when the page asks. Opening and removing change the local list without
 * waiting for the server.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import {
  clearRead,
  deleteNotification,
  fetchNotifications,
  type EngagementNotification,
} from '@/core/engagement/notifications-api'
import { applyNotificationAction } from '@/core/root/apply-notification-action'
import { useEngagement } from '@/core/root/engagement'
import { markNotificationRead } from '@/core/root/notifications'

/** Stays unread until the wish itself has been looked at. */
const WISH_READY = 'tuijian_wish_ready'

/** The notices that the server keeps, page by page. */
export function useInbox() {
  const { summary } = useEngagement()
  const items = shallowRef<readonly EngagementNotification[]>([])
  const nextCursor = ref<string | null>(null)
  const isLoading = ref(false)
  const hasLoaded = ref(false)
  const failure = ref<string | null>(null)
  let isFirstPageDue = false

  async function load(append = false): Promise<void> {
    if (isLoading.value) {
      // What has changed since may be missing in the running answer.
      isFirstPageDue ||= !append
      return
    }
    isLoading.value = true
    failure.value = null
    try {
      const page = await fetchNotifications({ cursor: append ? nextCursor.value : null })
      items.value = append ? [...items.value, ...page.items] : page.items
      nextCursor.value = page.nextCursor
      hasLoaded.value = true
    } catch (error) {
      // Takes three digits from the very end of the error text: "Error: engagement API 503" gives
      // "503", "Error: offline" gives "". The empty text still means a failure; only null means
      // none.
      failure.value = /\d{3}$/.exec(String(error))?.[0] ?? ''
    } finally {
      isLoading.value = false
    }
    if (!isFirstPageDue) return
    // Lowered before the call, or the repeated load would find it still set and start yet another
    // one. A request for a further page that came during the run isn't made up for.
    isFirstPageDue = false
    await load()
  }

  function open(notice: EngagementNotification): void {
    if (!notice.readAt && notice.category !== WISH_READY) {
      markNotificationRead(notice.id)
      const readAt = new Date().toISOString()
      // A shallow ref notices only a new array, so the notice is replaced by a copy instead of
      // being changed in place.
      items.value = items.value.map((each) => (each === notice ? { ...notice, readAt } : each))
    }
    void applyNotificationAction(notice.action)
  }

  function remove(notice: EngagementNotification): void {
    deleteNotification(notice.id).catch(() => undefined)
    items.value = items.value.filter(({ id }) => id !== notice.id)
  }

  async function clear(): Promise<void> {
    const isCleared = await clearRead().then(
      () => true,
      () => false,
    )
    if (isCleared) await load()
  }

  // Only a rise can mean new notices; a falling count leaves the list as it is.
  watch(
    () => summary.value.unreadCount,
    (count, before) => count > before && void load(),
  )
  void load()

  return {
    items,
    isLoading,
    /** The status of the answer, as far as there was one, while nothing could ever be read. */
    failure: computed(() => (hasLoaded.value ? null : failure.value)),
    hasRead: computed(() => items.value.some(({ readAt }) => readAt)),
    load,
    loadNext: () => void (nextCursor.value && !isLoading.value && load(true)),
    open,
    remove,
    clear,
  }
}
