import type { Backend } from '../context'

interface ForegroundTime {
  seconds: number
  lastBeatAt: number
  /** The time after which the user was last reminded. */
  remindedAt: number
}

const timesIn = (backend: Backend) =>
  backend.state.slice<Record<string, ForegroundTime>>('foregroundTime', () => ({}))

export function foregroundTimeOf(backend: Backend, userId: string): ForegroundTime {
  return (timesIn(backend)[userId] ??= { seconds: 0, lastBeatAt: 0, remindedAt: 0 })
}

/** Counts the pause since the last heartbeat, if that one was still believed. */
export function countForegroundTime(backend: Backend, userId: string, ttlSeconds: number): void {
  const time = foregroundTimeOf(backend, userId)
  const passed = (Date.now() - time.lastBeatAt) / 1000
  if (passed <= ttlSeconds) time.seconds += passed
  time.lastBeatAt = Date.now()
  backend.state.changed()
}
