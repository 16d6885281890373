/*
 * Keeps one notification on show and a short queue behind it. An arrival is shown at once when
 * nothing is on show or when it belongs to the same thread; otherwise it waits. Hiding, by timer
 * or by the caller, starts a gap after which the next one comes up.
 */
import { onScopeDispose, shallowRef, type Ref } from 'vue'
import type { NotificationToastItem } from '@/core/root/notifications'

const SHOWN_MS = 4500
const GAP_MS = 350
const LIMIT = 3

function threadOf({ action }: NotificationToastItem, key: string): string {
  // `Object` turns null or undefined params into an empty object, so a missing key gives ''.
  const params = Object(action.params) as Record<string, unknown>
  return String(params[key] ?? '').trim()
}

/** News of the same conversation, or of the same character's moments. */
function isSameThread(a: NotificationToastItem, b: NotificationToastItem): boolean {
  const same = (key: string) => threadOf(a, key) !== '' && threadOf(a, key) === threadOf(b, key)
  const moments = a.source === 'character_moment' && b.source === 'character_moment'
  return (moments && same('characterId')) || same('conversationId')
}

/** Shows one notification after the other, each for a while. */
export function useNotificationQueue(): {
  current: Readonly<Ref<NotificationToastItem | null>>
  arrive: (item: NotificationToastItem) => void
  hide: () => void
} {
  const current = shallowRef<NotificationToastItem | null>(null)
  let queue: NotificationToastItem[] = []
  let hideTimer: ReturnType<typeof setTimeout> | undefined
  let nextTimer: ReturnType<typeof setTimeout> | undefined

  function show(item: NotificationToastItem): void {
    // The copy is a new object, so watchers of the shallow ref run even when the same item arrives
    // again.
    current.value = { ...item }
    clearTimeout(hideTimer)
    hideTimer = setTimeout(hide, SHOWN_MS)
  }

  function hide(): void {
    clearTimeout(hideTimer)
    clearTimeout(nextTimer)
    current.value = null
    nextTimer = setTimeout(() => {
      // Something may have arrived during the gap. The queue is then left untouched and goes on
      // after the next hide.
      const next = current.value ? undefined : queue.shift()
      if (next) show(next)
    }, GAP_MS)
  }

  function arrive(item: NotificationToastItem): void {
    if (!current.value || isSameThread(current.value, item)) show(item)
    else queue = [...queue, item].slice(-LIMIT)
  }

  onScopeDispose(() => {
    clearTimeout(hideTimer)
    clearTimeout(nextTimer)
  })
  return { current, arrive, hide }
}
