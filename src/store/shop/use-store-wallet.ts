import { onBeforeUnmount, ref } from 'vue'
import { isStillThem, stateOf } from '@/core/session/forgetting'
import { useTimer } from '@/ui/preview/use-timer'
import { getBatteryAssets, type BatteryAssets } from '../data/battery-assets'
import { getInviteStoreBanner } from '../data/invite-banner'
import type { StorePage } from './store-page'

const BANNER_DELAY_MS = 2000

/** Outlives the page, so that a purchase that ends later shows on the next one. */
const assets = stateOf<BatteryAssets | null>('user', () => null)
let latestRequest = 0
let latestAnswer = 0

/** What the user owns, and the line that invites friends. */
export function useStoreWallet(page: StorePage) {
  const bannerText = ref('')
  const mayShowBanner = ref(false)
  const bannerDelay = useTimer()
  let bannerRequest = 0

  /** A silent refresh keeps what is shown when it fails. An answer that a later one has overtaken is dropped. */
  async function refreshBalances({ silent = false }: { silent?: boolean } = {}): Promise<void> {
    latestRequest += 1
    const request = latestRequest
    const isStillTheirs = isStillThem('user')
    const isLate = () => request < latestAnswer || !isStillTheirs()
    try {
      const answer = await getBatteryAssets()
      if (isLate()) return
      latestAnswer = request
      assets.value = answer
    } catch {
      if (silent || isLate() || !page.isMounted()) return
      assets.value = null
      page.showToast('暂时无法获取电池余额')
    }
  }

  async function refreshInviteBanner(): Promise<void> {
    bannerRequest += 1
    const request = bannerRequest
    const { show, text } = await getInviteStoreBanner()
    if (request === bannerRequest) bannerText.value = (show && text) || ''
  }

  onBeforeUnmount(() => (bannerRequest += 1))

  return {
    assets,
    bannerText,
    mayShowBanner,
    refreshBalances,
    refreshInviteBanner,
    startBannerDelay: () => bannerDelay.start(BANNER_DELAY_MS, () => (mayShowBanner.value = true)),
  }
}
