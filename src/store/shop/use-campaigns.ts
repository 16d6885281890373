/*
 * Keeps the live campaigns and the chosen tab right while time passes and loads overlap. Each load
 * takes a number, and only the newest may change the page. An accepted answer sets the clock,
 * stores the campaigns with the prices known so far, checks the tab and sets a timer for the next
 * end, which loads again. On iPhones it also starts the wait for the App Store's prices.
 */
import { computed, onBeforeUnmount, ref } from 'vue'
import { useTimer } from '@/ui/preview/use-timer'
import { activeCampaigns, validStoreTab, type StoreTab } from '../data/campaign-rules'
import { listPurchaseCampaigns, type PurchaseCampaign, type PurchaseCampaignProduct } from '../data/products'
import { errorText } from '../data/store-diagnostics'
import { cachedStoreKitProduct, storeKitAvailabilityOf } from '../data/storekit-products'
import type { StorePage } from './store-page'

const RETRY_MS = 15_000
const AFTER_END_MS = 50
const SHORTEST_WAIT_MS = 250
const LONGEST_WAIT_MS = 6 * 60 * 60 * 1000

/** The campaigns that are on, by the server's clock, and the tab that the user looks at. */
export function useCampaigns(
  page: StorePage,
  startPriceWait: (productIds: string[], isAccepted: () => boolean) => void,
) {
  const tab = ref<StoreTab>('recharge')
  const clock = ref({ server: Date.now(), local: Date.now() })
  const tick = ref(0)
  const boundary = useTimer()
  const retry = useTimer()
  let newestLoad = 0
  let acceptedLoad = 0
  let hasLoaded = false

  // Runs on from the server's time by the local time that has passed. If the server said 12:00:00
  // when the phone showed 12:05:00, then at 12:05:10 on the phone this gives 12:00:10.
  const now = () => clock.value.server + Date.now() - clock.value.local
  const live = computed(() => {
    // Date.now() isn't reactive. Reading tick makes this run again when reviewTab raises it;
    // without that, an ended campaign would stay in the list.
    void tick.value
    return activeCampaigns(page.campaigns.value, now())
  })

  function reviewTab(): void {
    tick.value += 1
    tab.value = validStoreTab(tab.value, live.value)
  }

  function waitForNextEnd(): void {
    boundary.stop()
    // An end that can't be parsed is NaN and drops out here, since NaN is not greater than
    // anything.
    const ends = live.value.map(({ endsAt }) => Date.parse(endsAt)).filter((end) => end > now())
    if (!ends.length) return
    const wait = Math.min(...ends) - now() + AFTER_END_MS
    // An end 100 ms away gives 150 and is raised to 250 ms; one 10 s away gives 10,050 ms. One 10
    // hours away is cut to 6, and the load that follows sets the timer anew.
    boundary.start(Math.min(LONGEST_WAIT_MS, Math.max(SHORTEST_WAIT_MS, wait)), () => {
      reviewTab()
      void loadCampaigns()
    })
  }

  function accept(serverNow: string, items: PurchaseCampaign[]): void {
    retry.stop()
    // A server time that can't be read gives way to the phone's own.
    clock.value = { server: Date.parse(serverNow) || Date.now(), local: Date.now() }
    const withPrice = (product: PurchaseCampaignProduct) => priced(product, page.visit.usesAppleIap)
    page.campaigns.value = items.map((campaign) => ({
      ...campaign,
      products: campaign.products?.map(withPrice),
    }))
    reviewTab()
    waitForNextEnd()
    hasLoaded = true
  }

  async function loadCampaigns(): Promise<void> {
    newestLoad += 1
    const load = newestLoad
    try {
      const { serverNow, items } = await listPurchaseCampaigns()
      if (load !== newestLoad) return
      acceptedLoad = load
      accept(serverNow, items)
      const products = page.campaigns.value.flatMap((campaign) => campaign.products ?? [])
      page.track('battery_store.campaigns_loaded', {
        campaignCount: items.length,
        visibleCampaignCount: live.value.length,
        productCount: products.length,
      })
      if (page.visit.usesAppleIap && products.length) {
        const ids = products.map(({ productId }) => productId)
        // Compared with the accepted load, not the newest: a later load that has only begun or has
        // failed leaves the campaigns shown, and their prices are still wanted.
        startPriceWait(ids, () => page.isMounted() && load === acceptedLoad)
      } else {
        page.isCampaignPriceSettled.value = true
      }
    } catch (error) {
      if (load === newestLoad) fail(error)
    }
  }

  function fail(error: unknown): void {
    page.track('battery_store.campaigns_failed', { error: errorText(error) })
    page.isCampaignPriceSettled.value = true
    // A list that has been loaded once stays on the page while this tries again every 15 s. Before
    // the first success the list is emptied and no retry is set.
    if (hasLoaded) retry.start(RETRY_MS, () => void loadCampaigns())
    else {
      page.campaigns.value = []
      boundary.stop()
    }
    reviewTab()
  }

  function chooseTab(next: StoreTab): void {
    tab.value = next
  }

  // Makes a running load outdated, so its answer or failure is dropped.
  onBeforeUnmount(() => (newestLoad += 1))

  return { tab, live, loadCampaigns, chooseTab }
}

function priced(product: PurchaseCampaignProduct, usesAppleIap: boolean): PurchaseCampaignProduct {
  return {
    ...product,
    storeKitAvailability: usesAppleIap ? storeKitAvailabilityOf(product.productId) : 'available',
    storeKitDisplayPrice: cachedStoreKitProduct(product.productId)?.displayPrice,
  }
}
