/*
 * Counts tries per key over a sliding window. Callers ask isLimitReached first, then countTry, and
 * may call forgetTries after a success.
 */
import type { Backend } from '../context'

export interface Limit {
  times: number
  withinMs: number
}

interface Tries {
  byKey: Record<string, { times: number[]; withinMs: number }>
}

const triesIn = (backend: Backend): Tries['byKey'] =>
  backend.state.slice<Tries>('accountTries', () => ({ byKey: {} })).byKey

export function isLimitReached(backend: Backend, key: string, { times, withinMs }: Limit): boolean {
  const since = Date.now() - withinMs
  // With times at 10, ten tries inside the window block the eleventh until the oldest of them has
  // aged out.
  return (triesIn(backend)[key]?.times.filter((time) => time > since).length ?? 0) >= times
}

export function countTry(backend: Backend, key: string, { withinMs }: Limit): void {
  const all = triesIn(backend)
  const now = Date.now()
  // Clears out old tries under every key, each by its own stored window, so abandoned keys don't
  // pile up.
  for (const [old, tries] of Object.entries(all)) {
    tries.times = tries.times.filter((time) => time > now - tries.withinMs)
    if (!tries.times.length) delete all[old]
  }
  const tries = (all[key] ??= { times: [], withinMs })
  tries.times.push(now)
  backend.state.changed()
}

export function forgetTries(backend: Backend, key: string): void {
  delete triesIn(backend)[key]
  backend.state.changed()
}
