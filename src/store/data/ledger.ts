import { batteryStoreFetch } from './battery-store-http'

/** One movement of anything that the store sells. */
export interface BatteryLedgerEntry {
  id: string
  direction: string
  /** Seconds of talk time, else a count. */
  amount: number
  title: string
  description?: string
  status: string
  occurredAt: string
  meta?: {
    assetType?: string
    unitName?: string
    paymentSourceType?: string
    paymentSourceId?: string
    sceneKey?: string
  }
}

export interface BatteryLedgerPage {
  items: BatteryLedgerEntry[]
  /** Null when nothing follows. */
  nextOffset: number | null
}

/** What one answer in a chat was paid with. */
export interface BatterySceneBill {
  total: number
  chatCoin: number
  rewardCoin: number
  generalCoin: number
}

export function listBatteryLedger(
  page: { limit?: number; offset?: number; kind?: string } = {},
): Promise<BatteryLedgerPage> {
  const query = new URLSearchParams()
  if (page.limit !== undefined) query.set('limit', String(page.limit))
  if (page.offset !== undefined) query.set('offset', String(page.offset))
  if (page.kind) query.set('kind', page.kind)
  return batteryStoreFetch(`/v1/battery-store/ledger${query.size ? `?${query}` : ''}`)
}

export function getSceneBill(lockNo: string): Promise<BatterySceneBill> {
  return batteryStoreFetch(`/v1/battery-store/scene-bill?${new URLSearchParams({ lockNo })}`)
}
