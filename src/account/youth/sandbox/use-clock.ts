/*
 * Keeps a time and a day text current by replacing one shared Date at intervals, until the calling
 * scope ends.
 */
import { computed, onScopeDispose, ref } from 'vue'

const TICK_MS = 30_000

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** The time as in "08:05" and the day as in "2026年3月1日". */
export function useClock() {
  // A new Date is assigned each time, because changing the old one in place would not trigger the
  // computed texts.
  const now = ref(new Date())
  const timer = setInterval(() => (now.value = new Date()), TICK_MS)
  onScopeDispose(() => clearInterval(timer))
  // Months count from zero, so March is 2 and needs the + 1.
  return {
    time: computed(() => `${twoDigits(now.value.getHours())}:${twoDigits(now.value.getMinutes())}`),
    day: computed(() => `${now.value.getFullYear()}年${now.value.getMonth() + 1}月${now.value.getDate()}日`),
  }
}
