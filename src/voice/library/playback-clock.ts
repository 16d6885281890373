/**
 * Turns raw player numbers into clock labels, a seek ratio and a progress percentage, without
 * keeping state. The two guards at the top take care of NaN, infinite and negative input: a length
 * must be above zero to count, while a time falls back to zero.
 */
const isLength = (seconds: number) => Number.isFinite(seconds) && seconds > 0
const isTime = (seconds: number) => (Number.isFinite(seconds) ? Math.max(0, seconds) : 0)

/** 65 seconds read 1:05. */
export function formatPlaybackClock(seconds: number): string {
  const whole = Math.floor(isTime(seconds))
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`
}

/** Before the end there is always a second left. */
export function playbackTimeLabels(
  duration: number,
  elapsed: number,
  ended: boolean,
): { elapsedLabel: string; remainingLabel: string } {
  const total = isLength(duration) ? Math.round(duration) : 0
  if (ended) return { elapsedLabel: formatPlaybackClock(total), remainingLabel: '-0:00' }
  // With 125 s and 61.9 s played, 61 gives 1:01 and the 64 left give -1:04.
  const played = Math.min(total, Math.floor(isTime(elapsed)))
  const shown = played < total ? played : Math.max(0, total - 1)
  return {
    elapsedLabel: formatPlaybackClock(shown),
    remainingLabel: `-${formatPlaybackClock(Math.max(1, total - played))}`,
  }
}

export function seekRatioAt(x: number, left: number, width: number): number {
  if (!isLength(width)) return 0
  // Both positions must be measured from the same origin. For x 30, left 10 and width 40 this is
  // 20, a ratio of 0.5.
  const at = (Number.isFinite(x) ? x : 0) - (Number.isFinite(left) ? left : 0)
  return Math.min(1, Math.max(0, at / width))
}

export function effectivePlaybackDuration(
  hasRealDuration: boolean,
  realDuration: number,
  fallbackDuration: number,
): number {
  if (hasRealDuration && isLength(realDuration)) return realDuration
  return isLength(fallbackDuration) ? fallbackDuration : 0
}

export function playbackProgressPercent(
  elapsed: number,
  duration: number,
  hasRealDuration: boolean,
  ended: boolean,
): number {
  if (ended) return 100
  if (!isLength(duration)) return 0
  const percent = Math.min(100, (isTime(elapsed) / duration) * 100)
  // A length that is merely estimated may run out early, so it stops at 99 and `ended` alone
  // brings 100.
  return hasRealDuration ? percent : Math.min(99, percent)
}
