import { BatteryStoreApiError } from '../data/battery-store-http'
import { errorText } from '../data/store-diagnostics'

const ORDER_TEXTS: Readonly<Record<string, string>> = {
  campaign_not_in_window: '活动已结束',
  campaign_unavailable: '活动已结束',
  campaign_purchase_limit_reached: '已达限购',
  campaign_product_unavailable: '该商品暂时无法购买',
  invalid_campaign_product_id: '该商品暂时无法购买',
  campaign_bundle_mismatch: '该商品暂时无法购买',
}

/** What a refused order says about its campaign; null for any other failure. */
export function orderErrorText(error: unknown): string | null {
  return error instanceof BatteryStoreApiError ? (ORDER_TEXTS[error.code] ?? null) : null
}

export function storeErrorFields(error: unknown) {
  const errorMessage = errorText(error)
  if (!(error instanceof BatteryStoreApiError)) return { errorMessage }
  return { errorMessage, apiErrorCode: error.code, httpStatus: error.status, detail: error.detail }
}

/** The phone app is too old for a purchase. */
export function asksForUpgrade(error: unknown): boolean {
  const code = 'apple_client_upgrade_required'
  return errorText(error) === code || (error instanceof BatteryStoreApiError && error.code === code)
}
