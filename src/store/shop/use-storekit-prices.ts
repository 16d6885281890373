/*
 * Brings the App Store's prices and availability into the products on the shelf and the packs of
 * the campaigns. The shelf shows cached prices first, then asks for the whole batch and rechecks
 * what is missing; campaigns have a lookup of their own with a time limit, and a tap has one pack
 * confirmed. Recheck and campaign answers go through one merge that rewrites both lists and tells
 * the display watch once the shelf has a price. Answers that come after the page has gone are
 * dropped.
 */
import { rejectAfter } from '@/platform/within'
import { useTimer } from '@/ui/preview/use-timer'
import { campaignProductToBatteryProduct, type BatteryProduct } from '../data/products'
import {
  hasAnyStoreKitPrice,
  isFreshStoreKitError,
  isPriceRetryAction,
  PRICE_UNAVAILABLE_SCENE,
  PRICE_WAIT_MS,
} from '../data/price-rules'
import { BATTERY_STORE_ERROR_CODES, errorText, reportStoreLoadFailed } from '../data/store-diagnostics'
import { storeKitDisplayPrices, trackStoreKitChecked, trackStoreKitFailed } from '../data/store-telemetry'
import {
  cachedStoreKitProduct,
  lookupStoreKitProducts,
  recheckStoreKitProducts,
  storeKitAvailabilityOf,
  uniqueIds,
  type StoreKitLookupResult,
} from '../data/storekit-products'
import type { StorePage } from './store-page'
import { showStoreDialog } from './show-store-dialog'
import { usePayDisplayWatch } from './use-pay-display-watch'

/** A tap doesn't wait longer for the App Store to say whether it knows the pack. */
const LONGEST_CHECK_MS = 10_000

/** On iPhones a pack costs what the App Store says, and is sold only when the App Store knows it. */
export function useStoreKitPrices(page: StorePage) {
  // Refs taken out of the page, so setting their value changes the page itself.
  const { visit, products, campaigns } = page
  const campaignWait = useTimer()
  // The two need each other: the watch calls recheck for its retry, and recheck tells the watch
  // what came back.
  const watch = usePayDisplayWatch(page, recheck)

  /** Late answers only ever add prices and availability. */
  function mergeStoreKitResult(result: StoreKitLookupResult | null): void {
    if (!result) return
    const renewed = <Product extends Priced>(product: Product): Product => withAnswer(product, result)
    products.value = products.value.map(renewed)
    campaigns.value = campaigns.value.map((campaign) => ({
      ...campaign,
      products: campaign.products?.map(renewed),
    }))
    // Only prices on the shelf end the watch; a price on a campaign pack alone doesn't.
    if (hasAnyStoreKitPrice(products.value)) watch.pricesHaveCome()
  }

  /** A failed one leaves everything as it is. */
  async function recheck(
    productIds: readonly string[],
    trigger: string,
    productId?: string,
  ): Promise<StoreKitLookupResult | null> {
    if (!visit.usesAppleIap || !productIds.length) return null
    try {
      const result = await recheckStoreKitProducts({ ...visit, productIds, trigger, productId })
      // An answer for a page that has gone isn't merged and looks like a failed one to the caller.
      if (!page.isMounted()) return null
      watch.remember(result)
      mergeStoreKitResult(result)
      return result
    } catch {
      return null // its failure has been reported
    }
  }

  async function applyStoreKitPrices(): Promise<void> {
    // Without Apple's purchases the App Store has no say, so each pack counts as available. An
    // empty shelf takes the same way and stays empty.
    if (!visit.usesAppleIap || !products.value.length) {
      products.value = products.value.map((each) => ({ ...each, storeKitAvailability: 'available' }))
      page.isPriceLoading.value = false
      return
    }
    page.isPriceLoading.value = true
    watch.begin()
    const startedAt = performance.now()
    const elapsedMs = () => Math.round(performance.now() - startedAt)
    // Cached prices go up before the lookup. Such a pack is also marked available, so a tap on it
    // needs no further check.
    products.value = products.value.map((product) => {
      const storeKitDisplayPrice = cachedStoreKitProduct(product.productId)?.displayPrice
      return storeKitDisplayPrice
        ? { ...product, storeKitDisplayPrice, storeKitAvailability: 'available' }
        : product
    })
    // Checked before the lookup too, so that the deadline also covers a lookup that doesn't
    // answer.
    watch.check(false)
    const ids = uniqueIds(products.value.map(({ productId }) => productId))
    try {
      await lookUp(ids, elapsedMs)
    } catch (error) {
      if (!page.isMounted()) return
      watch.remember({ storeKitError: { message: errorText(error) } })
      const failure = { requestedProductIds: ids, elapsedMs: elapsedMs(), error }
      trackStoreKitFailed(visit, failure)
      const errorCode = BATTERY_STORE_ERROR_CODES.STOREKIT_PRODUCTS_FAILED
      reportStoreLoadFailed({ errorCode, usesAppleIap: visit.usesAppleIap, ...failure })
      // Not awaited: the loading flag falls in the finally block while this runs on, and what it
      // finds is merged later.
      void recheck(ids, 'battery_store_page_after_batch_failed')
      watch.check(true)
    } finally {
      page.isPriceLoading.value = false
      if (page.isMounted()) page.trackButtons('storekit_finished')
    }
  }

  async function lookUp(ids: string[], elapsedMs: () => number): Promise<void> {
    // Read before the lookup, so that packs known earlier stay available even if this answer
    // leaves them out. With a, b and c on the shelf, a known and b returned, available holds a and
    // b, while c becomes 'missing' and is rechecked below.
    const known = ids.filter((id) => storeKitAvailabilityOf(id) === 'available')
    const result = await lookupStoreKitProducts(ids, 'battery_store_page')
    if (!page.isMounted()) return
    watch.remember(result)
    const available = uniqueIds([...known, ...(result?.returnedProductIds ?? [])])
    products.value = products.value.map((product) => ({
      ...product,
      storeKitDisplayPrice: priceIn(result, product) ?? product.storeKitDisplayPrice,
      storeKitAvailability: available.includes(product.productId) ? 'available' : 'missing',
    }))
    page.trackButtons('storekit_checked')

    // A lookup can bring an error without throwing. It is tracked as a failure, but the prices
    // that came with it have been applied above.
    const isFailed = isFreshStoreKitError(result)
    const check = {
      requestedProductIds: ids,
      elapsedMs: elapsedMs(),
      nativeDiagnostics: result?.nativeDiagnostics,
    }
    if (isFailed) {
      const { message, code } = result?.storeKitError ?? {}
      trackStoreKitFailed(visit, { ...check, error: message || code || 'storekit_error' })
    } else {
      const prices = storeKitDisplayPrices(result?.productsById)
      trackStoreKitChecked(visit, { ...check, returnedProductIds: available, storeKitDisplayPrices: prices })
    }
    const missing = ids.filter((id) => !available.includes(id))
    // With nothing missing the list is empty and recheck returns at once.
    void recheck(missing, 'battery_store_page_missing')
    watch.check(isFailed)
  }

  /** Until the prices are there or 5 s have passed, packs of campaigns can't be bought. */
  function startCampaignPriceWait(productIds: string[], isAccepted: () => boolean): void {
    const ids = uniqueIds(productIds)
    const settled = page.isCampaignPriceSettled
    settled.value = false
    campaignWait.start(PRICE_WAIT_MS, () => {
      // Does nothing when a newer list of campaigns has been accepted or the lookup has already
      // settled the wait.
      if (!isAccepted() || settled.value) return
      settled.value = true
      // Packs can have a price from the cache by now, and then the slow lookup isn't tracked as a
      // failure.
      if (hasAnyStoreKitPrice(campaigns.value.flatMap((campaign) => campaign.products ?? []))) return
      const payload = { trigger: 'campaign_load', reason: 'timeout', requestedProductIds: ids }
      page.track('battery_store.storekit_failed', payload)
    })
    // Races with the timer above, and whichever comes first settles the wait. An answer after the
    // timeout is still merged as long as its campaigns are the accepted ones.
    lookupStoreKitProducts(ids, 'campaign_load')
      .then((result) => isAccepted() && mergeStoreKitResult(result))
      .catch((error: unknown) => console.debug('[cw-store] no campaign prices', error))
      .finally(() => {
        // A newer list has its own wait on the same timer, so an outdated lookup must not stop it
        // or settle the flag.
        if (!isAccepted()) return
        campaignWait.stop()
        settled.value = true
      })
  }

  // The tapped pack may be an older copy, so its current state is looked up: campaign packs by
  // their campaign id, others by product id on the shelf. If it is no longer there, the copy
  // itself is used.
  function freshProductView(product: BatteryProduct): BatteryProduct {
    const { purchaseCampaignProductId: id, productId } = product
    if (!id) return products.value.find((each) => each.productId === productId) ?? product
    const current = campaigns.value
      .flatMap((campaign) => campaign.products ?? [])
      .find((each) => each.purchaseCampaignProductId === id)
    return current ? campaignProductToBatteryProduct(current) : product
  }

  /** The pack as the App Store sells it now; null when it doesn't. */
  async function ensureStoreKitProduct(product: BatteryProduct): Promise<BatteryProduct | null> {
    const view = freshProductView(product)
    if (view.storeKitAvailability === 'available' && view.storeKitDisplayPrice) return view
    const { productId } = product
    const asked = recheck([productId], 'before_purchase', productId)
    // A check that takes more than 10 s counts as not sold. The recheck itself runs on, and its
    // answer can still be merged for the next tap.
    const result = await rejectAfter(asked, LONGEST_CHECK_MS, 'storekit_late').catch(() => null)
    // Read a second time, because recheck has put its answer into the lists and view still holds
    // the old state.
    const renewed = freshProductView(product)
    // A price from the cache isn't enough here: the fresh answer has to name the product as well.
    const isSold = result?.returnedProductIds.includes(productId) && renewed.storeKitDisplayPrice
    return isSold ? { ...renewed, storeKitAvailability: 'available' } : null
  }

  async function showPriceUnavailableDialog(loadCampaigns: () => Promise<void>): Promise<void> {
    const action = await showStoreDialog(page, PRICE_UNAVAILABLE_SCENE)
    if (!page.isMounted() || !isPriceRetryAction(action)) return
    // Takes the packs of all campaigns, not just the one tapped. Loading the campaigns afterwards
    // starts a new wait for prices.
    const all = campaigns.value.flatMap((campaign) => campaign.products ?? [])
    await recheck(uniqueIds(all.map(({ productId }) => productId)), 'campaign_price_retry')
    if (page.isMounted()) await loadCampaigns()
  }

  return {
    mergeStoreKitResult,
    applyStoreKitPrices,
    startCampaignPriceWait,
    ensureStoreKitProduct,
    showPriceUnavailableDialog,
  }
}

/**
 * The fields that merging an answer needs, which lets one function serve shelf products and
 * campaign packs. Availability may be absent.
 */
type Priced = Pick<BatteryProduct, 'productId' | 'storeKitDisplayPrice'> & {
  storeKitAvailability?: BatteryProduct['storeKitAvailability']
}

/**
 * The entry in the answer goes before the cached one. An empty price becomes undefined, so that
 * the callers' ?? keeps the price they had.
 */
const priceIn = (result: StoreKitLookupResult | null, { productId }: Priced) =>
  (result?.productsById[productId] ?? cachedStoreKitProduct(productId))?.displayPrice || undefined

/**
 * Never marks a pack as missing. One that is neither named nor priced comes back as the same
 * object, and one that only has a price gets that price but keeps its availability: a 'missing'
 * pack with a cached price stays 'missing'.
 */
function withAnswer<Product extends Priced>(product: Product, result: StoreKitLookupResult): Product {
  const price = priceIn(result, product)
  const isReturned = result.returnedProductIds.includes(product.productId)
  if (!isReturned && !price) return product
  return {
    ...product,
    storeKitAvailability: isReturned ? 'available' : product.storeKitAvailability,
    storeKitDisplayPrice: price ?? product.storeKitDisplayPrice,
  }
}
