/*
 * Decides when missing App Store prices count as a failure, and which dialogs and retry actions
 * belong to that case. The functions keep no state and read no clock: callers pass in the times,
 * which must come from the same clock.
 */
import type { ClientDialog } from './client-dialogs'
import type { StoreKitLookupResult } from './storekit-products'

/** How long the App Store may take before missing prices count as a failure. */
export const PRICE_WAIT_MS = 5000

export const PAY_DISPLAY_FAILED_SCENE = 'ios.battery_store.pay_display_failed'
export const PRICE_UNAVAILABLE_SCENE = 'battery_store.product_price_unavailable'

export type PayDisplayFailure = 'storekit_error' | 'timeout_empty'

/**
 * A price of nothing but spaces counts as no price.
 */
export const hasAnyStoreKitPrice = (products: readonly { storeKitDisplayPrice?: string }[]): boolean =>
  products.some(({ storeKitDisplayPrice }) => storeKitDisplayPrice?.trim())

/**
 * With a start at 1000 and now at 3000, 5000 - 2000 = 3000 ms remain; from 6000 on it is 0. A
 * start that is absent, zero, negative or NaN gives the full wait.
 */
export function remainingPriceWaitMs(startedAt: unknown, now: number): number {
  if (typeof startedAt !== 'number' || !(startedAt > 0)) return PRICE_WAIT_MS
  return Math.max(0, PRICE_WAIT_MS - (now - startedAt))
}

/**
 * One price is enough to rule out a failure. A thrown error counts at once, without waiting; an
 * empty answer counts from 5000 ms on, so 4999 is still too early.
 */
export function evaluatePayDisplayFailure(state: {
  usesAppleIap: boolean
  hasAnyPrice: boolean
  storeKitThrew: boolean
  elapsedMs: number
}): { evaluate: boolean; reason?: PayDisplayFailure } {
  if (!state.usesAppleIap || state.hasAnyPrice) return { evaluate: false }
  if (state.storeKitThrew) return { evaluate: true, reason: 'storekit_error' }
  if (state.elapsedMs >= PRICE_WAIT_MS) return { evaluate: true, reason: 'timeout_empty' }
  return { evaluate: false }
}

export function isShowableClientDialog(dialog: ClientDialog | null): dialog is ClientDialog {
  return Boolean(dialog?.title.trim() && dialog.body.trim())
}

export const isStoreKitRetryAction = (action: string): boolean => action === 'retry_storekit'
export const isPriceRetryAction = (action: string): boolean =>
  action === 'retry_price' || isStoreKitRetryAction(action)

/** Not one that was remembered. */
export const isFreshStoreKitError = (result: StoreKitLookupResult | null): boolean =>
  Boolean(result?.storeKitError) && result?.fromCache !== true
