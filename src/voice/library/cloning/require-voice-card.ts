import { showVoiceCardInsufficientBanner } from '@/core/notices/global-action-banner'
import { getBatteryAssets } from '@/store/data/battery-assets'

/** Without a card no voice is made; a banner then leads to the shop. */
export async function requireVoiceCard(): Promise<boolean> {
  const { asset } = await getBatteryAssets()
  const hasCard = Number(asset?.voiceCardBalance) >= 1
  if (!hasCard) showVoiceCardInsufficientBanner()
  return hasCard
}
