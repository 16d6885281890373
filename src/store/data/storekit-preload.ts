/*
 * Fills the price cache of the StoreKit lookups ahead of the store's opening. The shelf's products
 * are fetched first, then the campaigns are started on the side while the shelf's ids are looked
 * up. Just the shelf's lookup is reported, as started and then succeeded or failed, all under one
 * session id made for this preload.
 */
import { listBatteryProducts, listPurchaseCampaigns } from './products'
import { shortErrorText } from './store-diagnostics'
import { newStorePageSessionId, storeKitDisplayPrices, trackStoreEvent } from './store-telemetry'
import { isStoreKitAvailable } from './storekit-bridge'
import { lookupStoreKitProducts, uniqueIds } from './storekit-products'

const TRIGGER = 'settings_home'

/** Asks the App Store for its prices before the user opens the store. Never fails. */
export async function preloadStoreKitProducts(): Promise<void> {
  if (!isStoreKitAvailable()) return
  const pageSessionId = newStorePageSessionId()
  const startedAt = performance.now()
  // Without the product list there are no ids to ask for, so the preload ends here without an
  // event.
  const products = await listBatteryProducts().catch(() => null)
  if (!products) return
  // Not awaited, so slow campaigns don't hold up the shelf. Its errors must be caught here, as
  // nobody else would handle the rejection.
  preloadCampaigns().catch((error: unknown) => console.debug('[cw-store] campaign prices not loaded', error))

  const requestedProductIds = uniqueIds(products.map(({ productId }) => productId))
  if (!requestedProductIds.length) return
  // The empty lists give each event the same keys; fields is spread last to replace them with real
  // values.
  const report = (outcome: string, fields: object = {}) =>
    trackStoreEvent({
      pageSessionId,
      usesAppleIap: true,
      eventName: `battery_store.storekit_preload_${outcome}`,
      payload: {
        trigger: TRIGGER,
        requestedProductIds,
        returnedProductIds: [],
        missingProductIds: [],
        storeKitDisplayPrices: [],
        ...fields,
      },
    })
  const elapsedMs = () => Math.round(performance.now() - startedAt)
  report('started')
  try {
    const result = await lookupStoreKitProducts(requestedProductIds, TRIGGER)
    // Should the lookup give null, all requested ids are reported as missing.
    report('succeeded', {
      returnedProductIds: result?.returnedProductIds ?? [],
      missingProductIds: result?.missingProductIds ?? requestedProductIds,
      storeKitDisplayPrices: storeKitDisplayPrices(result?.productsById),
      elapsedMs: elapsedMs(),
      nativeDiagnostics: result?.nativeDiagnostics,
    })
  } catch (error) {
    report('failed', { elapsedMs: elapsedMs(), error: shortErrorText(error) })
  }
}

async function preloadCampaigns(): Promise<void> {
  const { items } = await listPurchaseCampaigns()
  const ids = items.flatMap(({ products = [] }) => products.map(({ productId }) => productId))
  // This trigger selects a lane of its own, so the lookup doesn't displace the shelf's, which may
  // be running at the same time.
  await lookupStoreKitProducts(ids, 'campaign_load')
}
