import { fnv1a32 } from '../data/rules/fnv1a32'

/** How long the server's word that somebody writes is good for. */
export const TYPING_WINDOW_MS = 10_000

const FNV_OFFSET = 2_166_136_261
const LEAD_MS = 4000
/** The title is there again this long before the window ends. */
const TAIL_MS = 1200
const BURST = { least: 1200, most: 2600 }
const SHORT_PAUSE = { least: 400, most: 900 }
const LONG_PAUSE = { least: 1400, most: 2200 }
const LONG_PAUSE_START = { least: 6000, most: 8000 }

export type RandomSource = () => number

/** Milliseconds since the window began; `toMs` isn't part of it. */
export interface TypingSegment {
  fromMs: number
  toMs: number
  on: boolean
}

/** A burst of typing, a short pause, another burst, a long pause. */
export interface TypingGapPlan {
  pre: number
  off: number
  gap: number
  long: number
}

export interface TypingTicket {
  ticketId: string
  expiresAt: number
}

/** The same numbers for the same ticket, whenever the chat is drawn. */
export function seededTypingRandom(ticketId: string): RandomSource {
  let state = fnv1a32(ticketId, FNV_OFFSET)
  return () => {
    state = (state + 1_831_565_813) >>> 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

export function randomIntInclusive(random: RandomSource, lo: number, hi: number): number {
  if (hi <= lo) return lo
  const drawn = Math.min(1, Math.max(0, random()))
  return Math.min(hi, lo + Math.floor(drawn * (hi - lo + 1)))
}

/** None when the window is too short for two pauses. */
export function planTypingGaps(random: RandomSource, windowMs: number): TypingGapPlan | null {
  const limit = windowMs - TAIL_MS
  if (LEAD_MS + 2 * BURST.least + SHORT_PAUSE.least + LONG_PAUSE.least > limit) return null
  const draw = ({ least, most }: typeof BURST) => randomIntInclusive(random, least, most)
  const off = draw(SHORT_PAUSE)
  let pre = draw(BURST)
  let gap = draw(BURST)
  let long = draw(LONG_PAUSE)
  const longStart = () => LEAD_MS + pre + off + gap
  const startBy = (latest: number) => {
    const excess = Math.max(0, longStart() - latest)
    const fromGap = Math.min(excess, gap - BURST.least)
    gap -= fromGap
    pre -= Math.min(excess - fromGap, pre - BURST.least)
  }

  startBy(Math.min(LONG_PAUSE_START.most, limit - long))
  if (longStart() + long > limit) {
    long = Math.max(LONG_PAUSE.least, limit - longStart())
    if (longStart() + long > limit) {
      startBy(Math.min(LONG_PAUSE_START.most, limit - LONG_PAUSE.least))
      long = limit - longStart()
    }
  }
  long = Math.min(long, LONG_PAUSE.most)
  const start = longStart()
  const isValid =
    long >= LONG_PAUSE.least &&
    start >= LONG_PAUSE_START.least &&
    start <= LONG_PAUSE_START.most &&
    start + long <= limit
  return isValid ? { pre, off, gap, long } : null
}

/** When the title shows, from the start of the window to its end. */
export function buildTypingTimeline(random: RandomSource, windowMs: number): TypingSegment[] {
  if (windowMs <= 0) return []
  const plan = windowMs > LEAD_MS ? planTypingGaps(random, windowMs) : null
  if (!plan) return [{ fromMs: 0, toMs: windowMs, on: true }]
  const shortPause = LEAD_MS + plan.pre
  const secondBurst = shortPause + plan.off
  const longPause = secondBurst + plan.gap
  const lastBurst = longPause + plan.long
  return [
    { fromMs: 0, toMs: shortPause, on: true },
    { fromMs: shortPause, toMs: secondBurst, on: false },
    { fromMs: secondBurst, toMs: longPause, on: true },
    { fromMs: longPause, toMs: lastBurst, on: false },
    { fromMs: lastBurst, toMs: windowMs, on: true },
  ]
}

const segmentAt = (elapsedMs: number, timeline: readonly TypingSegment[]) =>
  timeline.find(({ toMs }) => toMs > Math.max(0, elapsedMs))

export function isTypingVisibleAt(
  elapsedMs: number,
  timeline: readonly TypingSegment[],
  windowMs: number,
): boolean {
  return elapsedMs >= windowMs || (segmentAt(elapsedMs, timeline)?.on ?? true)
}

/** When to look again; null once the window is over. */
export function nextTypingBoundary(
  elapsedMs: number,
  timeline: readonly TypingSegment[],
  windowMs: number,
): number | null {
  return elapsedMs >= windowMs ? null : (segmentAt(elapsedMs, timeline)?.toMs ?? windowMs)
}

/** Of several answers on their way the title follows the one that is the latest to expire. */
export function pickTypingTicket(
  entries: readonly (TypingTicket & { npcCharacterIds: readonly string[] })[],
  actingCharacterId: string | null,
): TypingTicket | null {
  const [latest] = entries
    .filter(
      ({ ticketId, expiresAt, npcCharacterIds }) =>
        ticketId &&
        Number.isFinite(expiresAt) &&
        npcCharacterIds.some((id) => id && id !== actingCharacterId),
    )
    .sort((a, b) => b.expiresAt - a.expiresAt || (a.ticketId < b.ticketId ? 1 : -1))
  return latest ? { ticketId: latest.ticketId, expiresAt: latest.expiresAt } : null
}
