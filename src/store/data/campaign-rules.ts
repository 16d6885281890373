/*
 * Decides which purchase campaigns are open at a given moment and which store tab may stay
 * selected. A campaign's tab key is its id behind a prefix, so validStoreTab can take the id out
 * again and look it up among the active campaigns.
 */
import type { PurchaseCampaign } from './products'

export type StoreTab = 'membership' | 'recharge' | `campaign:${string}`

const CAMPAIGN = 'campaign:'

export const campaignTabKey = (campaignId: string): StoreTab => `${CAMPAIGN}${campaignId}`

export function campaignIdOfTabKey(tab: string): string | null {
  return tab.startsWith(CAMPAIGN) ? tab.slice(CAMPAIGN.length).trim() || null : null
}

/** Open at its first moment, closed at its last. */
export function isWithinWindow(start: string, end: string, now: number): boolean {
  const [from, until] = [Date.parse(start), Date.parse(end)]
  // An unreadable date parses to NaN, which fails these comparisons, so such a window counts as
  // closed.
  return Number.isFinite(now) && from <= now && now < until
}

export function activeCampaigns(campaigns: readonly PurchaseCampaign[], now: number): PurchaseCampaign[] {
  return campaigns.filter(
    ({ products, startsAt, endsAt }) => products?.length && isWithinWindow(startsAt, endsAt, now),
  )
}

/** The shelf takes the place of a campaign that is over. */
export function validStoreTab(tab: StoreTab, active: readonly PurchaseCampaign[]): StoreTab {
  const campaignId = campaignIdOfTabKey(tab)
  return campaignId === null || active.some(({ id }) => id === campaignId) ? tab : 'recharge'
}
