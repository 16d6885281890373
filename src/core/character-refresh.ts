/*
 * Works out which capabilities a trigger makes due for a character, submits them together and
 * remembers what the server accepted. The manifest names the capabilities with their triggers and
 * schedules; it is kept in memory for a while and in storage as a fallback. For each capability a
 * stored receipt holds the last accepted period, and a capability is due when its current period
 * differs. Receipts outlast the requester if the storage does, while backoffs and running requests
 * live in memory only.
 */
import type { SignalSubmitter } from '@/core/gateway/signal-submitter'
import { callApi } from '@/platform/call-api'
import { calendarDay } from './calendar-day'

interface KeyValueStorage {
  getItem(key: string): string | null
  setItem(key: string, value: string): void
}

type Schedule = { type: 'calendar_day'; timeZone: string } | { type?: undefined; seconds: number }

export interface RefreshCapability {
  key: string
  version: number
  triggers: string[]
  schedule: Schedule
}

interface DueRequest {
  triggerKey: string
  characterId: string
  now?: number
}

const MANIFEST_KEY = 'cw.character-refresh.manifest.v1'
const FRESH_MS = 300_000
const RETRY_MS = 30_000
const EMPTY_ACCEPT_BACKOFF_MS = 300_000

/** The period in which a capability is due once: a calendar day or a number of seconds. */
export function characterRefreshBucket(schedule: Schedule, now: number): string {
  if (schedule.type === 'calendar_day') return calendarDay(now, schedule.timeZone)
  // Periods count from the epoch, not from the last request: with 3600 seconds, 7,199,999 ms falls
  // into "1" and 7,200,000 ms into "2". The length is rounded down and is at least one second,
  // which avoids dividing by zero.
  return String(Math.floor(now / (Math.max(1, Math.floor(schedule.seconds)) * 1000)))
}

/** Asks the server to refresh parts of a character when they are due. */
export class CharacterRefreshRequester {
  private manifest: RefreshCapability[] | null = null
  private manifestPromise: Promise<RefreshCapability[]> | null = null
  private manifestRefreshAfter = 0
  private readonly inFlightByTarget = new Map<string, Promise<{ requested: string[] }>>()
  private readonly emptyAcceptBackoffUntil = new Map<string, number>()

  constructor(
    private readonly signal: SignalSubmitter,
    private readonly storage: KeyValueStorage,
    private readonly httpBase: string,
    private readonly getAccessToken: () => string | null = () => null,
  ) {}

  /**
   * An empty store parses as null and gives an empty list, and so does text that isn't JSON.
   */
  cachedManifest(): RefreshCapability[] {
    try {
      const stored: unknown = JSON.parse(this.storage.getItem(MANIFEST_KEY) ?? 'null')
      return capabilitiesOf(stored)
    } catch {
      return []
    }
  }

  /**
   * Callers that come while a fetch is running share it. The promise is cleared once it settles,
   * so a later call fetches anew.
   */
  refreshManifest(): Promise<RefreshCapability[]> {
    this.manifestPromise ??= this.fetchManifest().finally(() => {
      this.manifestPromise = null
    })
    return this.manifestPromise
  }

  private async fetchManifest(): Promise<RefreshCapability[]> {
    const path = `${this.httpBase.replace(/\/$/, '')}/v1/character-refresh/manifest`
    try {
      const { ok, status, json } = await callApi(path, { token: this.getAccessToken() })
      if (!ok) throw new Error(`character_refresh_manifest_${status}`)
      this.manifest = capabilitiesOf(json)
      this.manifestRefreshAfter = Date.now() + FRESH_MS
      this.keep(MANIFEST_KEY, JSON.stringify({ capabilities: this.manifest }))
    } catch {
      // A failure doesn't reject: the last stored list stands in, and the next try comes after 30
      // seconds instead of five minutes.
      this.manifest = this.cachedManifest()
      this.manifestRefreshAfter = Date.now() + RETRY_MS
    }
    return this.manifest
  }

  private keep(key: string, value: string): void {
    try {
      this.storage.setItem(key, value)
    } catch {
      // A full store only costs a request that wasn't due yet.
    }
  }

  /**
   * The version is part of the key, so a new version is due at once even if the old one was
   * accepted in this period.
   */
  receiptKey(userId: string, characterId: string, { key, version }: RefreshCapability): string {
    return `cw.character-refresh.requested.v1:${userId}:${characterId}:${key}:${version}`
  }

  emptyBackoffKey(userId: string, characterId: string, triggerKey: string): string {
    return `${userId}:${characterId}:${triggerKey}`
  }

  async requestDue({
    triggerKey,
    characterId,
    now = Date.now(),
  }: DueRequest): Promise<{ requested: string[] }> {
    const userId = this.signal.userId.trim()
    const character = characterId.trim()
    if (!userId || !character) return { requested: [] }
    const target = this.emptyBackoffKey(userId, character, triggerKey)
    const running = this.inFlightByTarget.get(target)
    // One request per user, character and trigger runs at a time. Without this, two calls could
    // both read the receipts before either had written one, and submit the same capabilities
    // twice. A caller that joins gets the running result, even if its own `now` differs.
    if (running) return running
    const work = this.requestDueUnlocked(userId, character, triggerKey, now)
    this.inFlightByTarget.set(target, work)
    // Runs after a failure too, so a rejected submit, which reaches the caller and leaves neither
    // receipt nor backoff, can be tried again.
    return work.finally(() => this.inFlightByTarget.delete(target))
  }

  private async requestDueUnlocked(userId: string, characterId: string, triggerKey: string, now: number) {
    const target = this.emptyBackoffKey(userId, characterId, triggerKey)
    // Backoff and manifest age go by the real clock, while `now` only decides the period.
    if (Date.now() < (this.emptyAcceptBackoffUntil.get(target) ?? 0)) return { requested: [] }
    const fresh = this.manifest && Date.now() < this.manifestRefreshAfter
    // An empty list is truthy, so a fresh manifest without capabilities is used and not fetched
    // again.
    const capabilities = (fresh && this.manifest) || (await this.refreshManifest())

    const due = capabilities
      .filter((capability) => isUsable(capability) && capability.triggers.includes(triggerKey))
      .map((capability) => ({
        capability,
        receipt: this.receiptKey(userId, characterId, capability),
        bucket: characterRefreshBucket(capability.schedule, now),
      }))
      .filter(({ receipt, bucket }) => this.storage.getItem(receipt) !== bucket)
    if (!due.length) return { requested: [] }

    const ack = await this.signal.submit(
      'rerazozivuriv',
      'rerazozivuriv.character_refresh',
      {
        characterId,
        triggerKey,
        capabilities: due.map(({ capability: { key, version } }) => ({ key, version })),
      },
      undefined,
      { mode: 'resilient' },
    )
    const accepted = ack.characterRefreshAccepted ?? []
    // Key and version must both match. What the server leaves out gets no receipt and stays due.
    const confirmed = due.filter(({ capability: { key, version } }) =>
      accepted.some((each) => each.key === key && each.version === version),
    )
    for (const { receipt, bucket } of confirmed) this.keep(receipt, bucket)
    if (accepted.length) {
      this.emptyAcceptBackoffUntil.delete(target)
    } else {
      this.emptyAcceptBackoffUntil.set(target, Date.now() + EMPTY_ACCEPT_BACKOFF_MS)
      // An empty acceptance may mean that the manifest is out of date, so the next request that
      // needs it fetches it again, whichever character it is for.
      this.manifestRefreshAfter = 0
    }
    return { requested: confirmed.map(({ capability }) => capability.key) }
  }
}

/**
 * Serves the server's answer and the stored copy, which share one shape. Only the list itself is
 * tested here; isUsable tests the fields of its entries later.
 */
function capabilitiesOf(answer: unknown): RefreshCapability[] {
  const { capabilities } = (answer ?? {}) as { capabilities?: unknown }
  return Array.isArray(capabilities) ? capabilities : []
}

function isUsable({ key, version, triggers, schedule }: Partial<RefreshCapability>): boolean {
  return (
    typeof key === 'string' &&
    Number.isInteger(version) &&
    Array.isArray(triggers) &&
    typeof schedule === 'object' &&
    schedule !== null
  )
}
