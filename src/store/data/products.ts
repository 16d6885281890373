/*
 * Defines the shapes in which the server describes packs and campaigns, and the one shape,
 * BatteryProduct, into which both kinds of pack are mapped. The two list functions fetch the raw
 * records and the two mappers fill the gaps, so that the rest of the store finds amount, unit and
 * price text set. A response without items becomes an empty list, while a failed request rejects
 * and is left to the caller.
 */
import { batteryStoreFetch } from './battery-store-http'

export type BatteryAssetType = 'COIN' | 'CHAT_COIN' | 'VOICE_CARD' | 'CALL_DURATION'
/**
 * An id is 'missing' only after the App Store was asked for it and didn't return it; before that,
 * or once the answer is stale, it is 'unknown'.
 */
export type StoreKitAvailability = 'unknown' | 'available' | 'missing'

/** One thing in a pack of several. */
export interface BundleItem {
  itemType?: string
  quantity?: number
}

/**
 * What shelf and campaign records share. Apart from the two ids each field may be absent, so code
 * that reads a record directly needs its own defaults.
 */
interface Pack {
  bundleId: string
  /** The pack's name in the App Store. */
  productId: string
  assetType?: BatteryAssetType
  assetAmount?: number
  unitName?: string
  displayName?: string
  caption?: string
  badgeText?: string
  priceText?: string
  items?: BundleItem[]
}

export interface BatteryProductRecord extends Pack {
  batteries?: number
}

export interface PurchaseCampaignProduct extends Pack {
  purchaseCampaignProductId: string
  imageUrl?: string
  backendPriceStatus?: string
  /** How often one user may buy it; none for no limit. */
  purchaseLimit?: number | null
  purchasedCount?: number
  timeDisplayMode?: string
  storeKitAvailability?: StoreKitAvailability
  storeKitDisplayPrice?: string
}

export interface PurchaseCampaign {
  id: string
  tabTitle: string
  tabBadge?: string
  startsAt: string
  endsAt: string
  smallImageUrl?: string
  smallImageVisible?: boolean
  products?: PurchaseCampaignProduct[]
}

/** What the store's page sells, on its shelf or within a campaign. */
export interface BatteryProduct {
  bundleId: string
  productId: string
  displayName?: string
  batteries: number
  assetType: BatteryAssetType
  assetAmount: number
  unitName: string
  items?: BundleItem[]
  /**
   * The server's price text; the App Store's price stays apart in storeKitDisplayPrice, so that
   * either can be present without the other.
   */
  backendPriceText: string
  storeKitDisplayPrice?: string
  caption?: string
  badge?: string
  storeKitAvailability: StoreKitAvailability
  /**
   * Set for campaign products alone; a product from the shelf has none.
   */
  purchaseCampaignProductId?: string
  backendPriceStatus?: string
}

const UNIT = '小电池'
/**
 * Takes the place of the price when the server sent no price text.
 */
const PRICE_TO_COME = '读取中'

export function productFromRecord(record: BatteryProductRecord, usesAppleIap: boolean): BatteryProduct {
  // Also stands in for a missing assetAmount: batteries 60 without an amount gives 60 for both. An
  // assetAmount of 0 is kept.
  const batteries = record.batteries ?? 0
  // Empty captions and badges become undefined. With Apple purchases the availability starts as
  // 'unknown', because the App Store has to confirm the product first; elsewhere there is nothing
  // to confirm.
  return {
    bundleId: record.bundleId,
    productId: record.productId,
    displayName: record.displayName,
    batteries,
    assetType: record.assetType ?? 'COIN',
    assetAmount: record.assetAmount ?? batteries,
    unitName: record.unitName ?? UNIT,
    items: record.items,
    backendPriceText: record.priceText ?? PRICE_TO_COME,
    caption: record.caption || undefined,
    badge: record.badgeText || undefined,
    storeKitAvailability: usesAppleIap ? 'unknown' : 'available',
  }
}

/**
 * A COIN pack with amount 60 has 60 batteries, a VOICE_CARD pack with amount 1 has 0. Unlike on
 * the shelf, price and availability from the App Store are carried over if the record already has
 * them.
 */
export function campaignProductToBatteryProduct(product: PurchaseCampaignProduct): BatteryProduct {
  const assetAmount = product.assetAmount ?? 0
  return {
    bundleId: product.bundleId,
    productId: product.productId,
    displayName: product.displayName,
    batteries: product.assetType === 'COIN' ? assetAmount : 0,
    assetType: product.assetType ?? 'COIN',
    assetAmount,
    unitName: product.unitName ?? UNIT,
    backendPriceText: product.priceText ?? PRICE_TO_COME,
    storeKitDisplayPrice: product.storeKitDisplayPrice,
    caption: product.caption || undefined,
    badge: product.badgeText || undefined,
    storeKitAvailability: product.storeKitAvailability ?? 'unknown',
    purchaseCampaignProductId: product.purchaseCampaignProductId,
    backendPriceStatus: product.backendPriceStatus,
  }
}

export async function listBatteryProducts(): Promise<BatteryProductRecord[]> {
  const body = await batteryStoreFetch<{ items?: BatteryProductRecord[] }>('/v1/battery-store/products')
  return body.items ?? []
}

export async function listPurchaseCampaigns(): Promise<{ serverNow: string; items: PurchaseCampaign[] }> {
  const path = '/v1/battery-store/purchase-campaigns'
  // Both fields are typed as unknown because they are checked below: without a text for serverNow
  // the device's clock is used, and items that aren't an array become an empty list. The entries
  // themselves are taken as sent.
  const { serverNow, items } = await batteryStoreFetch<{ serverNow?: unknown; items?: unknown }>(path)
  return {
    serverNow: typeof serverNow === 'string' ? serverNow : new Date().toISOString(),
    items: Array.isArray(items) ? (items as PurchaseCampaign[]) : [],
  }
}
