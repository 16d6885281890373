/*
 * Looks up the first message within a day's local midnights and hands its id to the caller's
 * openMessage. One opening runs at a time, and a toast tells of an empty day or a failure.
 */
import { onScopeDispose, readonly, ref } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { showCwGlobalToast } from '@/ui/toast/global-toast'
import { dayWindow } from './query-windows'

/** Leads from a day of the calendar to the first message of that day. */
export function useDayOpening(
  conversationLocalId: () => string,
  openMessage: (messageId: string) => Promise<void>,
) {
  const { browseDayFirstMessage } = useWechat()
  const isOpeningDay = ref(false)
  const leaving = new AbortController()
  const { signal } = leaving
  onScopeDispose(() => leaving.abort())

  async function openDay(dayKey: string): Promise<void> {
    if (isOpeningDay.value) return
    isOpeningDay.value = true
    // An invalid day key and a failing openMessage end in the same toast as a failed request.
    try {
      const { messageId } = await browseDayFirstMessage(conversationLocalId(), {
        ...dayWindow(dayKey),
        signal,
      })
      // The answer may still arrive after the scope is gone; it must not navigate or show a toast
      // then.
      if (signal.aborted) return
      if (messageId) await openMessage(messageId)
      else showCwGlobalToast('这天没有可查看的消息')
    } catch {
      if (!signal.aborted) showCwGlobalToast('这条消息已不可用')
    } finally {
      isOpeningDay.value = false
    }
  }

  return { isOpeningDay: readonly(isOpeningDay), openDay }
}
