/*
 * Sorts the server's answer about a character's schedule into three outcomes: a complete tick,
 * null when the character has no schedule, or an error that carries the HTTP status and a code.
 * The refusal is judged first, and the fields are read only from a successful answer.
 */
import { textOf } from '@/platform/read-values'
import { type JsonAnswer } from './characters-http'

/** When a character will next do something of its own accord. */
export interface LivingNextTick {
  nextTickAt: string
  status: string
  proactiveChannelPaused: boolean
  proactiveBatteryPaused: boolean
  proactiveEnabled?: boolean
}

export class CharacterLivingNextTickError extends Error {
  constructor(
    readonly statusCode: number,
    readonly code: string,
  ) {
    super(code)
    this.name = 'CharacterLivingNextTickError'
  }
}

/** Null for a character without a schedule. */
export function readLivingNextTick({ ok, status: statusCode, body }: JsonAnswer): LivingNextTick | null {
  if (!ok) {
    // A 404 without this exact error code still throws, so a wrong route isn't mistaken for a
    // character without a schedule.
    const code = typeof body.error === 'string' ? body.error : 'living_unavailable'
    if (statusCode === 404 && code === 'living_instance_not_found') return null
    throw new CharacterLivingNextTickError(statusCode, code)
  }
  const { proactiveChannelPaused, proactiveBatteryPaused, proactiveEnabled } = body
  const nextTickAt = textOf(body.nextTickAt)
  const status = textOf(body.status)
  // Date.parse gives NaN for a text that it can't read. The two pause flags must be real booleans,
  // so a missing one fails instead of passing for "not paused".
  if (
    Number.isNaN(Date.parse(nextTickAt)) ||
    !status ||
    typeof proactiveChannelPaused !== 'boolean' ||
    typeof proactiveBatteryPaused !== 'boolean'
  ) {
    throw new CharacterLivingNextTickError(statusCode, 'invalid_living_next_tick_response')
  }
  const tick = { nextTickAt, status, proactiveChannelPaused, proactiveBatteryPaused }
  // The key is left out when the server didn't send a boolean, so callers can tell "not said" from
  // false.
  return typeof proactiveEnabled === 'boolean' ? { ...tick, proactiveEnabled } : tick
}
