import { onBeforeUnmount, onMounted, ref, watch } from 'vue'
import type { Letter } from '../data/letter-records'
import { letterCapsuleCountdown } from './capsule-countdown'

/** The server's clock may be a little behind. */
const AFTER_UNLOCK_MS = 200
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
      .map((at) => Math.max(0, at - now.value) + AFTER_UNLOCK_MS)
    const untilRefresh = Math.min(...openings)
    const wait = Math.min(untilLabel, untilRefresh)
    if (!Number.isFinite(wait)) return
    const isRefresh = untilRefresh <= untilLabel && wait <= TIMER_LIMIT_MS
    timer = setTimeout(() => (isRefresh ? void refresh() : schedule()), Math.min(wait, TIMER_LIMIT_MS))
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
