import { onBeforeUnmount, onMounted, ref, watch } from 'vue'
import type { Letter } from '../data/letter-records'
import { letterCapsuleCountdown } from './capsule-countdown'

/** The server's clock may be a little behind. */
const AFTER_UNLOCK_MS = 200
/** A moment that has passed and still stands, since the line is down or the clocks differ, is asked about again. */
const RETRY_MS = 5000
/** The longest that a timer can wait. */
const TIMER_LIMIT_MS = 2 ** 31 - 1

/** Keeps the countdowns of capsules current and reads the list again when one opens. */
export function useLetterUnlockRefresh(
  letters: () => Letter[],
  active: () => boolean,
  refresh: () => unknown,
  nextDeliverAt: () => string | null | undefined = () => null,
): (letter: Letter) => string {
  const now = ref(Date.now())
  let timer: ReturnType<typeof setTimeout> | undefined
  let refreshedAt = 0

  function schedule(): void {
    clearTimeout(timer)
    if (!active() || document.visibilityState === 'hidden') return
    now.value = Date.now()
    const locked = letters().filter((letter) => letter.locked)
    const untilLabel = Math.min(
      ...locked.map((letter) => letterCapsuleCountdown(letter, now.value).nextChangeIn),
    )
    const openings = [...locked.map(({ refreshAt }) => refreshAt), Date.parse(nextDeliverAt() ?? '')]
      .filter((at): at is number => Number.isFinite(at))
      .map((at) => (at > refreshedAt ? at + AFTER_UNLOCK_MS : refreshedAt + RETRY_MS))
      .map((at) => Math.max(AFTER_UNLOCK_MS, at - now.value))
    const untilRefresh = Math.min(...openings)
    const wait = Math.min(untilLabel, untilRefresh)
    if (!Number.isFinite(wait)) return
    const isRefresh = untilRefresh <= untilLabel && wait <= TIMER_LIMIT_MS
    timer = setTimeout(isRefresh ? refreshNow : schedule, Math.min(wait, TIMER_LIMIT_MS))
  }
  function refreshNow(): void {
    refreshedAt = Date.now()
    void refresh()
    schedule()
  }

  watch([letters, active, nextDeliverAt], schedule)
  onMounted(() => {
    schedule()
    document.addEventListener('visibilitychange', schedule)
  })
  onBeforeUnmount(() => {
    clearTimeout(timer)
    document.removeEventListener('visibilitychange', schedule)
  })
  return (letter) => letterCapsuleCountdown(letter, now.value).label
}
