/*
 * Works out which slice of the rows is in the document and how the view reacts when the rows
 * change. The functions keep no state: they take a window and a row count and give back a new
 * window, a policy or null. A window starts with the newest 100 rows, and its size is capped at
 * 500 when it is clamped or pinned.
 */
import type { MeetMessageRow } from '../data/meet-rows'

export const STAGE_DOM_CAP = 500
export const STAGE_FIRST_ROWS = 100
export const STAGE_STEP_ROWS = 80

/** The rows that are in the document. */
export interface StageWindow {
  startIndex: number
  windowSize: number
}

/**
 * 250 rows at size 100 give start 150. With no rows the size stays 100 instead of 0, so the first
 * rows to come already fit in.
 */
const tailWindow = (count: number, size: number): StageWindow => ({
  startIndex: Math.max(0, count - size),
  windowSize: Math.min(size, count) || size,
})

export const resetStageWindow = (count: number): StageWindow => tailWindow(count, STAGE_FIRST_ROWS)

export function clampStageWindow({ startIndex, windowSize }: StageWindow, count: number): StageWindow {
  // A start past the end can't be kept, so the window falls back to the last 100 rows or, with
  // fewer, to 0.
  const start = startIndex > count ? Math.max(0, count - STAGE_FIRST_ROWS) : startIndex
  const size = Math.min(STAGE_DOM_CAP, Math.max(1, windowSize), count - start)
  // A start equal to the count leaves a size of 0, which is reset as well.
  return count && size >= 1 ? { startIndex: start, windowSize: size } : resetStageWindow(count)
}

/** With the newest row in it, and no more rows than before where that can be. */
export function pinStageWindow({ startIndex, windowSize }: StageWindow, count: number): StageWindow {
  if (!count) return resetStageWindow(0)
  const toEnd = count - startIndex
  const reachesEnd = startIndex + windowSize >= count && toEnd > 0
  // The start stays where it is while the rows from there to the end fit under the cap; otherwise
  // the window becomes the last 500 rows.
  if (reachesEnd && toEnd <= STAGE_DOM_CAP) return { startIndex, windowSize: toEnd }
  return tailWindow(count, STAGE_DOM_CAP)
}

export function advanceStageWindow({
  startIndex,
  windowSize,
  messageCount,
  step = STAGE_STEP_ROWS,
}: StageWindow & { messageCount: number; step?: number }): StageWindow | null {
  const end = Math.min(messageCount, startIndex + windowSize)
  if (end >= messageCount) return null
  // The step is cut to the rows left after the window: with 100 of 150 shown it is 50 and not 80.
  return { startIndex: startIndex + Math.min(step, messageCount - end), windowSize }
}

export type StageScrollPolicy = 'place_tail' | 'pin_tail' | 'expand' | 'clamp'

export function stageScrollPolicy({
  flushWithPrevEnd,
  windowSize,
  domCap,
  isInitialBatch,
  followLatest,
  windowReplaced,
}: {
  flushWithPrevEnd: boolean
  windowSize: number
  domCap: number
  isInitialBatch: boolean
  followLatest: boolean
  windowReplaced: boolean
}): StageScrollPolicy {
  // Comes before the question of following, since a first batch or a replaced list has no old
  // position worth keeping.
  if (isInitialBatch || windowReplaced) return 'place_tail'
  if (followLatest) return 'pin_tail'
  // The window grows only if it reached the former end; otherwise the new rows stay outside until
  // the reader gets there.
  return flushWithPrevEnd && windowSize < domCap ? 'expand' : 'clamp'
}

export function stageFollowAdjustment({
  followLatest,
  windowStartChanged,
  sameSlotMorph,
}: {
  followLatest: boolean
  windowStartChanged: boolean
  sameSlotMorph: boolean
}): 'pin_tail' | 'height_delta' | 'none' {
  if (!followLatest) return 'none'
  return !windowStartChanged && sameSlotMorph ? 'height_delta' : 'pin_tail'
}

/** Nothing of what the server had told is there any more. */
export function isStageWindowReplaced(
  before: readonly MeetMessageRow[] | undefined,
  now: readonly MeetMessageRow[] | undefined,
): boolean {
  // Rows with a negative round or without a key can't prove a change; if there are no others, the
  // answer is false.
  const known = (before ?? []).filter(({ round, renderKey }) => round >= 0 && renderKey)
  if (!known.length || !now) return false
  const keys = new Set(now.map(({ renderKey }) => renderKey))
  return !known.some(({ renderKey }) => keys.has(renderKey))
}
