const LONG_MS = 60_000
const MOST_PERCENT = 98

/** From when on, and from which percentage: quick at first, then ever slower. */
const CURVE = [
  [0, 8],
  [8000, 45],
  [25_000, 75],
  [LONG_MS, 95],
] as const

/** A guess at how far somebody is who is being written. */
export function generationPercent(elapsedMs: number): number {
  const elapsed = Math.max(0, elapsedMs)
  const at = CURVE.findIndex(
    ([from], index) => elapsed >= from && elapsed < (CURVE[index + 1]?.[0] ?? Infinity),
  )
  const [from, percent] = CURVE[at]!
  const next = CURVE[at + 1]
  if (next) return percent + ((next[1] - percent) * (elapsed - from)) / (next[0] - from)
  return Math.min(MOST_PERCENT, percent + Math.log(1 + (elapsed - from) / 20_000))
}

export function generationMessage(elapsedMs: number): string {
  if (elapsedMs >= LONG_MS) return '生成还在继续，请稍等片刻…'
  if (elapsedMs >= 25_000) return '快好了，正在做最后整理…'
  return elapsedMs >= 8000 ? '正在补全TA的经历和说话方式…' : '正在整理角色设定…'
}

/** Whoever has waited a minute isn't in a hurry any more. */
export const pollDelay = (elapsedMs: number): number => (elapsedMs >= LONG_MS ? 3500 : 1200)
