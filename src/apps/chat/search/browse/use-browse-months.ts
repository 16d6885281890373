/*
 * Keeps a reactive map of months with the days that hold messages. ensureMonth enters a month and
 * starts its first load; loadMonth refreshes one already entered, so it also serves as the retry.
 * Each month has its own abort controller, and disposal of the scope aborts them.
 */
import { onScopeDispose, reactive } from 'vue'
import { useWechat } from '@/core/root/use-wechat'
import { monthDayQueryWindows } from './query-windows'

export interface BrowseMonthState {
  /** The days that hold messages, ascending. */
  days: string[]
  loading: boolean
  error: string
}

/** Which days hold messages, month by month, for as long as the calendar is there. */
export function useBrowseMonths(conversationLocalId: string) {
  const { browseMessageDays } = useWechat()
  const months = reactive(new Map<string, BrowseMonthState>())
  const requests = new Map<string, AbortController>()
  onScopeDispose(() => requests.forEach((request) => request.abort()))

  async function loadMonth(month: string): Promise<void> {
    // Read from the reactive map, the state is a proxy, so the assignments below reach the view.
    const state = months.get(month)
    if (!state) return
    requests.get(month)?.abort()
    const request = new AbortController()
    requests.set(month, request)
    Object.assign(state, { loading: true, error: '' })
    const { signal } = request
    try {
      const answers = await Promise.all(
        monthDayQueryWindows(month).map((window) =>
          browseMessageDays(conversationLocalId, { ...window, signal }),
        ),
      )
      // A day split between two windows can be named by both, hence the set; day keys like
      // "2026-02-09" sort correctly as text.
      const days = [...new Set(answers.flatMap((answer) => answer.days))].sort()
      // An aborted request must not write, because a newer one may own the state by now.
      if (!signal.aborted) Object.assign(state, { days, loading: false })
    } catch {
      // The days are left alone, so those of an earlier load remain visible beside the error.
      if (!signal.aborted) Object.assign(state, { loading: false, error: '这个月读取失败' })
    }
  }

  function ensureMonth(month: string): void {
    if (months.has(month)) return
    months.set(month, { days: [], loading: false, error: '' })
    void loadMonth(month)
  }

  return { months, ensureMonth, loadMonth }
}
