/*
 * Holds the current compliance gates for the whole app in module state, starting from defaults
 * until the server has answered. A fetch replaces the gates as a whole and raises a revision.
 * Readers can take the current value at once or wait for a fetch, which resolves with the last
 * known gates when loading fails.
 */
import { readonly, ref } from 'vue'
import { callApi } from '@/platform/call-api'

/** Rules about minors and paid credit that change without a release. */
export interface ComplianceGates {
  batteryStoreRequiresCompliance: boolean
  youthAdultAckRequiresCompliance: boolean
  youthDisclosureEnabled: boolean
  youthDisclosureDelaySeconds: number
  youthDisclosureReshowIntervalSeconds: number
  youthDisclosureReshowOnColdStart: boolean
  suspectedMinorForceRealName: boolean
  iosNonChinaStorefrontSkipYouthDisclosure: boolean
}

const DEFAULTS: ComplianceGates = {
  batteryStoreRequiresCompliance: false,
  youthAdultAckRequiresCompliance: false,
  youthDisclosureEnabled: false,
  youthDisclosureDelaySeconds: 2,
  youthDisclosureReshowIntervalSeconds: 86_400,
  youthDisclosureReshowOnColdStart: true,
  suspectedMinorForceRealName: false,
  iosNonChinaStorefrontSkipYouthDisclosure: false,
}

const CACHE_MS = 60_000

/**
 * Missing or mistyped flags fall back to their defaults, so only a real `true` switches on a flag
 * that is off by default. Null means that there were no gates at all, which load treats as a
 * failure.
 */
export function normalizeComplianceGates(value: unknown): ComplianceGates | null {
  if (typeof value !== 'object' || value === null) return null
  const raw = value as Record<keyof ComplianceGates, unknown>
  // Number(undefined) is NaN and takes the default, but Number(null) is 0, so an explicit null
  // means no delay.
  const seconds = (key: 'youthDisclosureDelaySeconds' | 'youthDisclosureReshowIntervalSeconds') =>
    Number.isFinite(Number(raw[key])) ? Number(raw[key]) : DEFAULTS[key]
  return {
    batteryStoreRequiresCompliance: raw.batteryStoreRequiresCompliance === true,
    youthAdultAckRequiresCompliance: raw.youthAdultAckRequiresCompliance === true,
    youthDisclosureEnabled: raw.youthDisclosureEnabled === true,
    youthDisclosureDelaySeconds: seconds('youthDisclosureDelaySeconds'),
    youthDisclosureReshowIntervalSeconds: seconds('youthDisclosureReshowIntervalSeconds'),
    youthDisclosureReshowOnColdStart: raw.youthDisclosureReshowOnColdStart !== false,
    suspectedMinorForceRealName: raw.suspectedMinorForceRealName === true,
    iosNonChinaStorefrontSkipYouthDisclosure: raw.iosNonChinaStorefrontSkipYouthDisclosure === true,
  }
}

let gates = { ...DEFAULTS }
let succeededAt = 0
let failedAt = 0
let inFlight: Promise<ComplianceGates> | null = null
/**
 * The gates are a plain variable that Vue doesn't track. A computed value or watcher must read the
 * revision to notice new ones.
 */
const revision = ref(0)

export const complianceGatesRevision = readonly(revision)

export function getComplianceGates(): ComplianceGates {
  return gates
}

/** The current gates; a failure keeps the last known ones. */
export function fetchComplianceGates({
  refresh = false,
}: { refresh?: boolean } = {}): Promise<ComplianceGates> {
  const recent = (at: number) => at > 0 && Date.now() - at < CACHE_MS
  // A recent failure also counts, so an unreachable server is asked at most once a minute unless
  // `refresh` is set.
  if (!refresh && (recent(succeededAt) || recent(failedAt))) return Promise.resolve(gates)
  // Even a refresh joins a request that is already running instead of starting a second one.
  inFlight ??= load().finally(() => {
    inFlight = null
  })
  return inFlight
}

async function load(): Promise<ComplianceGates> {
  try {
    const { ok, fields } = await callApi('/v1/compliance/gates', { token: null })
    const loaded = ok ? normalizeComplianceGates(fields.gates) : null
    if (!loaded) throw new Error('compliance_gates_invalid')
    // The object is replaced, not changed, so gates handed out earlier keep their old values.
    gates = loaded
    succeededAt = Date.now()
    failedAt = 0
    revision.value += 1
  } catch {
    failedAt = Date.now()
  }
  return gates
}
