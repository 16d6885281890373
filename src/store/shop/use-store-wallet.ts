import { onBeforeUnmount, ref, shallowRef } from 'vue'
import { useTimer } from '@/ui/preview/use-timer'
import { getBatteryAssets, type BatteryAssets } from '../data/battery-assets'
import { getInviteStoreBanner } from '../data/invite-banner'
import type { StorePage } from './store-page'

const BANNER_DELAY_MS = 2000

/** What the user owns, and the line that invites friends. */
export function useStoreWallet(page: StorePage) {
  const assets = shallowRef<BatteryAssets | null>(null)
  const bannerText = ref('')
  const mayShowBanner = ref(false)
  const bannerDelay = useTimer()
  let bannerRequest = 0

  /** A silent refresh keeps what is shown when it fails. */
  async function refreshBalances({ silent = false }: { silent?: boolean } = {}): Promise<void> {
    try {
      const answer = await getBatteryAssets()
      if (page.isMounted()) assets.value = answer
    } catch {
      if (silent || !page.isMounted()) return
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
