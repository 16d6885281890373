/*
 * Builds the store's events and hands them to trackJourneyEvent. The specific trackers put
 * together a payload, and trackStoreEvent adds the visit and the client's environment. No state is
 * kept here: callers pass the same StoreVisit each time, and its pageSessionId ties the events of
 * a visit together.
 */
import { clientEnvironmentSnapshot, trackJourneyEvent } from '@/platform/journey-events'
import type { BatteryProduct } from './products'
import { shortErrorText } from './store-diagnostics'
import type { StoreKitProductInfo } from './storekit-bridge'

/** Which visit to the store an event belongs to. */
export interface StoreVisit {
  pageSessionId: string
  usesAppleIap: boolean
}

export type DisabledReason = 'none' | 'purchasing' | 'price_loading'

export type TrackedProduct = Pick<
  BatteryProduct,
  'bundleId' | 'productId' | 'assetType' | 'assetAmount' | 'storeKitAvailability'
> & { disabledReason: DisabledReason }

export interface OrderFields {
  orderNo?: string
  bundleId?: string
  productId?: string
  transactionId?: string
  channel?: string
  stage?: string
}

type Payload = Record<string, unknown>

/**
 * The time alone could be the same for two visits, so a random 32-bit number follows, as eight hex
 * digits: 255 becomes 000000ff.
 */
export function newStorePageSessionId(): string {
  const [random = 0] = crypto.getRandomValues(new Uint32Array(1))
  return `bs-${Date.now()}-${random.toString(16).padStart(8, '0')}`
}

export function trackStoreEvent(event: StoreVisit & { eventName: string; payload?: Payload }): void {
  const { eventName, pageSessionId, usesAppleIap, payload } = event
  const { surface, buildId, apiEnv, apiBase } = clientEnvironmentSnapshot()
  // The payload is spread last, so a key in it that matches a visit or environment field replaces
  // that field.
  trackJourneyEvent(eventName, {
    pageSessionId,
    usesAppleIap,
    surface,
    buildId,
    apiEnv,
    apiBase,
    ...payload,
  })
}

/** Without the fields that nobody knows yet. */
export function storeOrderFields(fields: OrderFields): OrderFields {
  // Drops empty strings as well as undefined, so an event has no key without a value.
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value))
}

/**
 * Products without a price are left out, and without a map the list is empty.
 */
export function storeKitDisplayPrices(productsById: Readonly<Record<string, StoreKitProductInfo>> = {}) {
  return Object.entries(productsById)
    .filter(([, { displayPrice }]) => displayPrice)
    .map(([productId, { displayPrice }]) => ({ productId, displayPrice }))
}

export function trackButtonState(
  visit: StoreVisit,
  context: string,
  products: readonly TrackedProduct[],
): void {
  // Starts each reason at 0 so that the event has all three counts even when no product has that
  // reason. A new DisabledReason needs its entry here, or its count would become NaN.
  const disabledReasonCounts = { none: 0, purchasing: 0, price_loading: 0 }
  for (const { disabledReason } of products) disabledReasonCounts[disabledReason] += 1
  // With one product available, one missing and one unknown, the event has a productCount of 3, an
  // available count of 1 and one missing id; the unknown one shows up in the total alone.
  const being = (availability: string) =>
    products.filter(({ storeKitAvailability }) => storeKitAvailability === availability)
  trackStoreEvent({
    ...visit,
    eventName: 'battery_store.button_state',
    payload: {
      context,
      productCount: products.length,
      storeKitAvailableCount: being('available').length,
      disabledReasonCounts,
      storeKitMissingProductIds: being('missing').map(({ productId }) => productId),
    },
  })
}

export function trackTapAttempt(visit: StoreVisit, product: TrackedProduct): void {
  trackStoreEvent({ ...visit, eventName: 'battery_store.tap_attempt', payload: { ...product } })
}

export function trackStoreKitChecked(
  visit: StoreVisit,
  check: {
    requestedProductIds: string[]
    returnedProductIds: string[]
    storeKitDisplayPrices?: object[]
    elapsedMs: number
    nativeDiagnostics?: unknown
  },
): void {
  const { requestedProductIds, returnedProductIds } = check
  // Asked for a and b with only a returned, b is missing. A returned id that wasn't asked for has
  // no effect on this list.
  const missingProductIds = requestedProductIds.filter((id) => !returnedProductIds.includes(id))
  trackStoreEvent({
    ...visit,
    eventName: 'battery_store.storekit_checked',
    payload: { storeKitDisplayPrices: [], ...check, missingProductIds },
  })
}

export function trackStoreKitFailed(
  visit: StoreVisit,
  failure: { requestedProductIds: string[]; elapsedMs: number; error: unknown; nativeDiagnostics?: unknown },
): void {
  // The text has to come after the spread, or the raw error would be sent in its place.
  trackStoreEvent({
    ...visit,
    eventName: 'battery_store.storekit_failed',
    payload: { ...failure, error: shortErrorText(failure.error) },
  })
}
