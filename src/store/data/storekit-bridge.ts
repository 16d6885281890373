/*
 * Wraps the native BatteryStore plugin, through which the app reaches StoreKit. Outside the native
 * iOS app, asking for products, buying and finishing reject, while looking for open or incoming
 * purchases simply yields nothing. A purchase has to pass three checks before the plugin is
 * called. Its transaction goes back to the caller, who later ends it with
 * finishStoreKitTransaction.
 */
import { addPluginListener, detectPlatformRuntime, getPlugin } from '@/platform/bridge'
import { isCanonicalUuid } from './orders'

export interface StoreKitProductInfo {
  id: string
  displayName: string
  description: string
  /** As the App Store shows it here, with its currency. */
  displayPrice: string
  price: number
}

export interface StoreKitTransaction {
  transactionId: string
  productId: string
  /** As signed by the App Store; the server checks it. */
  signedTransactionInfo: string
  purchaseDate?: string
}

export interface StoreKitError {
  message?: string
  code?: string | number
}

export interface StoreKitPurchaseResult {
  status: 'success' | 'userCancelled' | 'pending' | 'failed'
  /**
   * Optional whatever the status says, so check for it even after 'success'.
   */
  transaction?: StoreKitTransaction
  diagnostics?: unknown
  storeKitError?: StoreKitError
}

export interface BatteryStoreCapabilities {
  schemaVersion?: number
  appleUserUuidCheckout?: number
  appleOfferCodeRedemption?: number
  appleOfferCodeRedemptionReason?: string
}

interface BatteryStorePlugin {
  getProducts(options: { productIds: string[] }): Promise<{
    /**
     * Comes from native code and is typed as unknown for that reason; getStoreKitProducts turns
     * anything but an array into an empty list.
     */
    products?: unknown
    diagnostics?: unknown
    storeKitError?: StoreKitError
  }>
  getCapabilities(): Promise<BatteryStoreCapabilities>
  purchase(options: { productId: string; appAccountToken: string }): Promise<StoreKitPurchaseResult>
  getUnfinished(options: { productIds: string[] }): Promise<{ transactions?: StoreKitTransaction[] }>
  finishTransaction(options: { transactionId: string }): Promise<void>
  redeemOfferCode(): Promise<{ status?: string; transaction?: StoreKitTransaction }>
}

export const batteryStorePlugin = (): BatteryStorePlugin => getPlugin('BatteryStore')

/**
 * The platform alone isn't enough: without the native shell there is no plugin to call.
 */
export function isStoreKitAvailable(): boolean {
  const { nativeShell, platform } = detectPlatformRuntime()
  return nativeShell && platform === 'ios'
}

function requireStoreKit(): void {
  if (!isStoreKitAvailable()) throw new Error('battery_store_unavailable')
}

/**
 * An error that StoreKit reports comes back as storeKitError beside the products and doesn't
 * reject, so an empty list alone doesn't tell whether the lookup worked.
 */
export async function getStoreKitProducts(productIds: string[]) {
  requireStoreKit()
  const { products, diagnostics, storeKitError } = await batteryStorePlugin().getProducts({ productIds })
  return {
    products: Array.isArray(products) ? (products as StoreKitProductInfo[]) : [],
    diagnostics,
    storeKitError,
  }
}

/** Older phone apps can't tie a purchase to an order. */
export async function ensureAppleCheckoutSupported(): Promise<void> {
  // A failed capability call arrives here as an empty object; undefined isn't 1, so it ends in the
  // same upgrade error as an old app. Both numbers must match exactly: a schemaVersion of 2 is
  // refused too.
  const { schemaVersion, appleUserUuidCheckout } = await readCapabilities()
  if (schemaVersion !== 1 || appleUserUuidCheckout !== 1) throw new Error('apple_client_upgrade_required')
}

/** Empty when the phone can't say. */
export async function readCapabilities(): Promise<BatteryStoreCapabilities> {
  try {
    return (await batteryStorePlugin().getCapabilities()) ?? {}
  } catch {
    return {}
  }
}

export async function purchaseStoreKitProduct(
  productId: string,
  appAccountToken: unknown,
): Promise<StoreKitPurchaseResult> {
  requireStoreKit()
  // All checks must come before purchase(), since that call can charge the user. The token has to
  // be a UUID because StoreKit accepts no other form; it is what links the transaction to the
  // account.
  if (!isCanonicalUuid(appAccountToken)) throw new Error('apple_account_token_required')
  await ensureAppleCheckoutSupported()
  return batteryStorePlugin().purchase({ productId, appAccountToken })
}

/** Purchases that the App Store still holds open for the app to finish. */
export async function getUnfinishedTransactions(productIds: string[]): Promise<StoreKitTransaction[]> {
  // Returns nothing instead of throwing, so this can be called on any platform.
  if (!isStoreKitAvailable()) return []
  return (await batteryStorePlugin().getUnfinished({ productIds })).transactions ?? []
}

/**
 * StoreKit stops offering a transaction once it is finished, so call this only after the purchase
 * has been credited; until then getUnfinishedTransactions can still find it.
 */
export async function finishStoreKitTransaction(transactionId: string): Promise<void> {
  requireStoreKit()
  await batteryStorePlugin().finishTransaction({ transactionId })
}

/** Purchases that come about outside a purchase call. Resolves with what ends the listening, or null. */
export async function onStoreKitPurchaseUpdated(
  callback: (transaction: StoreKitTransaction) => void,
): Promise<{ remove: () => void } | null> {
  if (!isStoreKitAvailable()) return null
  // Events without a transaction are dropped, so the callback can rely on getting one.
  const remove = await addPluginListener<{ transaction?: StoreKitTransaction } | undefined>(
    'BatteryStore',
    'purchaseUpdated',
    (event) => event?.transaction && callback(event.transaction),
  )
  return { remove }
}
