/*
 * Looks up App Store products and remembers the answers, so that many callers need few native
 * calls. A lookup is answered from the snapshot while that is fresh, else by joining a running
 * lookup that covers its ids, else by asking StoreKit. Refreshes and rechecks skip both shortcuts.
 * Whichever way StoreKit was asked, its answer is merged into the shared snapshot, from which the
 * synchronous readers take availability and price.
 */
import type { StoreKitAvailability } from './products'
import { shortErrorText } from './store-diagnostics'
import { storeKitDisplayPrices, trackStoreEvent, type StoreVisit } from './store-telemetry'
import {
  getStoreKitProducts,
  isStoreKitAvailable,
  type StoreKitError,
  type StoreKitProductInfo,
} from './storekit-bridge'

export interface StoreKitLookupResult {
  requestedProductIds: string[]
  returnedProductIds: string[]
  missingProductIds: string[]
  productsById: Record<string, StoreKitProductInfo>
  nativeDiagnostics?: unknown
  /**
   * May come along with an otherwise normal result; the snapshot then isn't fresh, and the next
   * lookup asks again.
   */
  storeKitError?: StoreKitError
  /** True only when nobody was asked. */
  fromCache?: boolean
}

interface StoreKitProductSnapshot {
  startedAt: number
  /** Absent after a lookup with an error. */
  completedAt?: number
  productIds: string[]
  returnedProductIds: string[]
  missingProductIds: string[]
  productsById: Record<string, StoreKitProductInfo>
  nativeDiagnostics?: unknown
  storeKitError?: StoreKitError
}

interface RunningLookup {
  startedAt: number
  productIds: string[]
  answer: Promise<StoreKitLookupResult>
}

export const STOREKIT_CACHE_TTL_MS = 300_000
/** Nobody joins a lookup that has run longer: it may never answer. */
const SHARED_MS = 5000

/** What the App Store has said since the app started. */
let snapshot: StoreKitProductSnapshot | null = null
/**
 * One slot per lane, so that a campaign lookup and a general one don't push each other out.
 */
const running: Partial<Record<'campaign' | 'general', RunningLookup>> = {}

/**
 * Keeps the order of first appearance: [' a ', 'b', 'a', ''] gives ['a', 'b'].
 */
export const uniqueIds = (ids: readonly (string | undefined)[]): string[] => [
  ...new Set(ids.map((id) => id?.trim() ?? '').filter(Boolean)),
]

/** Null where the App Store doesn't sell, or without ids. */
export async function lookupStoreKitProducts(
  productIds: readonly string[],
  trigger = 'unknown',
): Promise<StoreKitLookupResult | null> {
  const ids = uniqueIds(productIds)
  if (!isStoreKitAvailable() || !ids.length) return null
  const known = freshSnapshot()
  // Compares with the ids that were asked for, not those returned, so an id known to be missing is
  // answered from memory as well.
  if (known && includesAll(known.productIds, ids)) return { ...restrictedTo(ids, known), fromCache: true }

  const lane = trigger === 'campaign_load' ? 'campaign' : 'general'
  const shared = running[lane]
  const isYoung = shared && Date.now() - shared.startedAt < SHARED_MS
  // After 4999 ms a running lookup is still joined, after 5000 no longer. Whoever joins also gets
  // its rejection if it fails.
  if (isYoung && includesAll(shared.productIds, ids)) return restrictedTo(ids, await shared.answer)

  const lookup: RunningLookup = { startedAt: Date.now(), productIds: ids, answer: askStoreKit(ids) }
  // There is no await between reading the lane and setting it, so a second caller right behind
  // this one finds the entry and can join.
  running[lane] = lookup
  try {
    return await lookup.answer
  } finally {
    // After five seconds, or for other ids, a newer lookup may have taken the lane. The comparison
    // keeps an older one from deleting that entry when it ends.
    if (running[lane] === lookup) delete running[lane]
  }
}

/** Always asks the App Store. */
export async function refreshStoreKitProducts(
  productIds: readonly string[],
): Promise<StoreKitLookupResult | null> {
  const ids = uniqueIds(productIds)
  // Isn't entered in a lane, so other lookups can't join it, but its answer still updates the
  // snapshot.
  return isStoreKitAvailable() && ids.length ? askStoreKit(ids) : null
}

/** The same, and says how it went. */
export async function recheckStoreKitProducts(
  recheck: StoreVisit & { productIds: readonly string[]; trigger: string; productId?: string },
): Promise<StoreKitLookupResult | null> {
  const { trigger, productId, pageSessionId, usesAppleIap } = recheck
  const requestedProductIds = uniqueIds(recheck.productIds)
  if (!isStoreKitAvailable() || !requestedProductIds.length) return null
  const startedAt = performance.now()
  const report = (outcome: 'succeeded' | 'failed', fields: object) =>
    trackStoreEvent({
      pageSessionId,
      usesAppleIap,
      eventName: `battery_store.storekit_recheck_${outcome}`,
      payload: {
        trigger,
        productId,
        requestedProductIds,
        elapsedMs: Math.round(performance.now() - startedAt),
        ...fields,
      },
    })
  try {
    const result = await refreshStoreKitProducts(requestedProductIds)
    if (!result) return null
    const { returnedProductIds, missingProductIds, productsById, nativeDiagnostics } = result
    // Failure here means that ids are missing and nothing at all came back; one of three returned
    // counts as succeeded. The result goes to the caller either way.
    report(returnedProductIds.length || !missingProductIds.length ? 'succeeded' : 'failed', {
      returnedProductIds,
      missingProductIds,
      storeKitDisplayPrices: storeKitDisplayPrices(productsById),
      nativeDiagnostics,
    })
    return result
  } catch (error) {
    report('failed', {
      returnedProductIds: [],
      missingProductIds: requestedProductIds,
      storeKitDisplayPrices: [],
      error: shortErrorText(error),
    })
    // The event doesn't replace error handling: the caller still gets the rejection.
    throw error
  }
}

export function storeKitAvailabilityOf(productId: string): StoreKitAvailability {
  const known = freshSnapshot()
  if (!productId || !known) return 'unknown'
  if (known.returnedProductIds.includes(productId)) return 'available'
  // Reached only for ids that weren't returned: asked for means 'missing', never asked for means
  // 'unknown'.
  return known.productIds.includes(productId) ? 'missing' : 'unknown'
}

export function cachedStoreKitProduct(productId: string): StoreKitProductInfo | null {
  return freshSnapshot()?.productsById[productId] ?? null
}

function freshSnapshot(): StoreKitProductSnapshot | null {
  // After an answer with an error completedAt is undefined, which puts the whole snapshot out of
  // use, earlier prices included, until an answer without one arrives.
  const isFresh =
    snapshot?.completedAt !== undefined && Date.now() - snapshot.completedAt < STOREKIT_CACHE_TTL_MS
  return isFresh ? snapshot : null
}

const includesAll = (all: readonly string[], some: readonly string[]) => some.every((id) => all.includes(id))

type Answer = StoreKitProductSnapshot | StoreKitLookupResult

/**
 * Cuts a wider answer down to the caller's ids and works out the missing ones anew. From an answer
 * for a, b and gone, a caller who wants b gets b as returned and nothing as missing.
 */
function restrictedTo(ids: string[], answer: Answer): StoreKitLookupResult {
  const { returnedProductIds, productsById, nativeDiagnostics, storeKitError } = answer
  return {
    requestedProductIds: ids,
    returnedProductIds: returnedProductIds.filter((id) => ids.includes(id)),
    missingProductIds: ids.filter((id) => !returnedProductIds.includes(id)),
    productsById: Object.fromEntries(Object.entries(productsById).filter(([id]) => ids.includes(id))),
    nativeDiagnostics,
    storeKitError,
  }
}

async function askStoreKit(ids: string[]): Promise<StoreKitLookupResult> {
  const startedAt = Date.now()
  // If this rejects, the snapshot stays as it was.
  const { products, diagnostics, storeKitError } = await getStoreKitProducts(ids)
  const productsById: Record<string, StoreKitProductInfo> = {}
  // Keyed by id, so of two products with the same id the later one stays.
  for (const { id, displayName, description, displayPrice, price } of products) {
    productsById[id] = { id, displayName, description, displayPrice, price }
  }
  const returnedProductIds = Object.keys(productsById)
  const result: StoreKitLookupResult = {
    requestedProductIds: ids,
    returnedProductIds,
    missingProductIds: ids.filter((id) => !returnedProductIds.includes(id)),
    productsById,
    nativeDiagnostics: diagnostics,
    storeKitError,
  }
  // Reads the snapshot only now, after the await, so that an answer which arrived in the meantime
  // is added to and not overwritten.
  snapshot = merged(snapshot, result, startedAt)
  return result
}

/** Ids and products add up; how fresh all of it is depends on the last answer alone. */
function merged(
  earlier: StoreKitProductSnapshot | null,
  result: StoreKitLookupResult,
  startedAt: number,
): StoreKitProductSnapshot {
  // If a was returned and b missing, and a new answer returns b, both are now returned and none is
  // missing.
  const productIds = uniqueIds([...(earlier?.productIds ?? []), ...result.requestedProductIds])
  const returnedProductIds = uniqueIds([...(earlier?.returnedProductIds ?? []), ...result.returnedProductIds])
  // A good answer four minutes after the first keeps the products of both fresh until minute nine.
  // Where both have a product, the newer one wins.
  return {
    startedAt,
    completedAt: result.storeKitError ? undefined : Date.now(),
    productIds,
    returnedProductIds,
    missingProductIds: productIds.filter((id) => !returnedProductIds.includes(id)),
    productsById: { ...earlier?.productsById, ...result.productsById },
    nativeDiagnostics: result.nativeDiagnostics ?? earlier?.nativeDiagnostics,
    storeKitError: result.storeKitError,
  }
}
