import { orderErrorText } from './store-errors'
import type { StorePage } from './store-page'

/** What a purchase brings up to date when it is over. */
export interface StoreRefresh {
  refreshBalances: (options?: { silent?: boolean }) => Promise<void>
  refreshInviteBanner: () => Promise<void>
  loadCampaigns: () => Promise<void>
  /** A campaign that refuses an order has changed, and is read again. */
  showOrderError: (error: unknown, otherwise: string) => void
}

export function createStoreRefresh(
  page: StorePage,
  parts: Omit<StoreRefresh, 'showOrderError'>,
): StoreRefresh {
  return {
    ...parts,
    showOrderError(error, otherwise) {
      const text = orderErrorText(error)
      page.showToast(text ?? otherwise)
      if (text) void parts.loadCampaigns()
    },
  }
}
