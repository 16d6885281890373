/*
 * Keeps asking for fresh rows while some are still pending, with one timer at a time. The watcher
 * plans the first lookup from the rows' own times; after that the timer plans its successor until
 * nothing is pending.
 */
import { onBeforeUnmount, watch } from 'vue'
import { isLanguageGatePending, type MeetMessageRow } from '../data/meet-rows'

const LEAST_MS = 250
const WITHOUT_TIME_MS = 60_000
const AGAIN_MS = 5000

/** Lines that the server still prepares are looked up when they should be ready. */
export function useLanguageGateRefresh(
  rows: () => readonly MeetMessageRow[],
  refresh: () => Promise<unknown>,
): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  const pendingRows = () => rows().filter(isLanguageGatePending)

  function schedule(ms: number): void {
    clearTimeout(timer)
    const own = (timer = setTimeout(async () => {
      await refresh().catch(() => undefined) // asked again below
      // A new plan or an unmount during the refresh changes `timer`, so an outdated run stops
      // here.
      if (timer === own && pendingRows().length) schedule(AGAIN_MS)
    }, ms))
  }

  watch(
    () =>
      pendingRows()
        .map((row) => `${row.messageId}|${row.languageGateRefreshAt ?? ''}`)
        .join(),
    (pending) => {
      clearTimeout(timer)
      timer = undefined
      if (!pending) return
      const times = pendingRows()
        .map(({ languageGateRefreshAt }) => Date.parse(languageGateRefreshAt ?? ''))
        .filter((time) => !Number.isNaN(time))
      // A time 2 s ahead gives 2250 ms, a past one 250 ms. Without times the minimum is Infinity,
      // hence the length check below.
      const wait = Math.min(...times) - Date.now() + LEAST_MS
      schedule(times.length ? Math.max(LEAST_MS, wait) : WITHOUT_TIME_MS)
    },
    { immediate: true },
  )
  onBeforeUnmount(() => {
    clearTimeout(timer)
    timer = undefined
  })
}
