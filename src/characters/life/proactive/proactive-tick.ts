/*
 * Turns the server's answer into a state to show, and the remaining time into a fill level with a
 * matching subtitle. The functions keep no state; the caller passes in the current time.
 */
import type { LivingNextTick } from '@/characters/data/living-next-tick'

/** What is said while nothing counts down. */
export const TICK_TEXTS = {
  loading: '正在读取互动时间…',
  disabled: '请点击右上角「⋯」打开主动行为',
  paused: '主动互动已暂停',
  unscheduled: '暂时没有互动计划',
  'character-missing': '角色不存在',
  unavailable: '信号异常，无法获取状态',
} as const

export type ProactiveTickState = { kind: keyof typeof TICK_TEXTS } | { kind: 'scheduled'; nextTickMs: number }

export const TICK_WINDOW_MS = 15 * 60 * 1000

export function classifyLivingNextTick(tick: LivingNextTick | null): ProactiveTickState {
  // Order decides: a missing or inactive plan comes before the pause flags. Only an explicit false
  // in proactiveEnabled counts as switched off, not an absent field.
  if (!tick || tick.status === 'inactive' || tick.proactiveEnabled === false) return { kind: 'unscheduled' }
  if (tick.status === 'paused' || tick.proactiveChannelPaused || tick.proactiveBatteryPaused) {
    return { kind: 'paused' }
  }
  const nextTickMs = Date.parse(tick.nextTickAt)
  // An unknown status or an unreadable date ends as 'unavailable', so a scheduled state carries a
  // real number.
  const isKnown = tick.status === 'enabled' && !Number.isNaN(nextTickMs)
  return isKnown ? { kind: 'scheduled', nextTickMs } : { kind: 'unavailable' }
}

/** How near the moment is, and how it feels. */
export function proactiveTickProgress(
  nextTickMs: number,
  now: number,
): { progress: number; subtitle: string } {
  const progress = Math.min(1, Math.max(0, 1 - (nextTickMs - now) / TICK_WINDOW_MS))
  return { progress, subtitle: subtitleOf(progress) }
}

function subtitleOf(progress: number): string {
  if (progress === 1) return '此时此刻'
  if (progress >= 0.8) return '也许应该行动'
  return progress >= 0.5 ? '产生联系的念头' : '满心时会自主行动'
}
