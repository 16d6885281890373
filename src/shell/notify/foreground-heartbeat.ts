import {
  heartbeatAndroidForeground,
  heartbeatAndroidForegroundKeepalive,
  heartbeatIosForeground,
  heartbeatIosForegroundKeepalive,
  markAndroidBackgroundKeepalive,
  markIosBackgroundKeepalive,
} from '@/core/engagement/presence-api'

interface Policy {
  intervalMs: number
  ttlSeconds: number
  /** Shorter pauses than this are left out, unless something has changed. Timers are late by some ms now and then. */
  leastPauseMs: number
}

interface PhoneRules {
  policy(held: boolean): Policy
  beat(deviceId: string, ttlSeconds: number): Promise<void>
  beatBehindScreen(deviceId: string, ttlSeconds: number): void
  markAway(deviceId: string): void
}

export const PHONES: Record<'ios' | 'android', PhoneRules> = {
  ios: {
    policy: (held) =>
      held
        ? { intervalMs: 12_000, ttlSeconds: 25, leastPauseMs: 11_000 }
        : { intervalMs: 20_000, ttlSeconds: 30, leastPauseMs: 19_000 },
    beat: heartbeatIosForeground,
    beatBehindScreen: heartbeatIosForegroundKeepalive,
    markAway: markIosBackgroundKeepalive,
  },
  android: {
    policy: () => ({ intervalMs: 12_000, ttlSeconds: 25, leastPauseMs: 11_000 }),
    beat: heartbeatAndroidForeground,
    beatBehindScreen: heartbeatAndroidForegroundKeepalive,
    markAway: markAndroidBackgroundKeepalive,
  },
}

export interface Presence {
  /** The user has the phone in front of them, or is in a call on it. */
  isHere(): boolean
  isActive(): boolean
  /** A call goes on, also with the app away. */
  isHeld(): boolean
  hasSession(): boolean
  deviceId(): string
}

/** Keeps telling the server that the phone app is in front, for as long as it is. */
export function createForegroundHeartbeat(phone: PhoneRules, presence: Presence) {
  let timer: ReturnType<typeof setInterval> | undefined
  let period = 0
  let lastAt = 0

  function stop(): void {
    clearInterval(timer)
    timer = undefined
  }

  function send(forced: boolean): void {
    if (!presence.isHere()) return
    const held = presence.isHeld()
    const { ttlSeconds, leastPauseMs } = phone.policy(held)
    if (!forced && Date.now() - lastAt < leastPauseMs) return
    lastAt = Date.now()
    if (held && !presence.isActive()) phone.beatBehindScreen(presence.deviceId(), ttlSeconds)
    else phone.beat(presence.deviceId(), ttlSeconds).catch(() => undefined)
  }

  function restart(): void {
    if (!presence.isHere()) return stop()
    send(true)
    const { intervalMs } = phone.policy(presence.isHeld())
    if (timer && period === intervalMs) return
    stop()
    period = intervalMs
    timer = setInterval(() => send(false), intervalMs)
  }

  /** After a change that may have taken the user away, which the server then hears at once. */
  function settle(): void {
    if (presence.isHere()) return restart()
    stop()
    if (presence.isHeld() || !presence.hasSession()) return
    lastAt = 0
    phone.markAway(presence.deviceId())
  }

  return { restart, settle, stop }
}
