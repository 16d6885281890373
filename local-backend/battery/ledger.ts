/*
 * Keeps the rows that explain a user's balances, one list per user, without touching the balances
 * themselves. `writeEntry` turns a flat movement into a stored row and appends it; `ledgerPage`
 * and `sceneBillOf` read the same list. `entriesOf` hands out the live list, so a change to one of
 * its rows is a change to the state.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'

export type AssetType = 'COIN' | 'CHAT_COIN' | 'VOICE_CARD' | 'CALL_DURATION'
export type LedgerKind = 'purchase' | 'reward' | 'compensation' | 'consume' | 'expire'

/** What one answer was paid with. */
export interface SceneBill {
  /**
   * The sum of the three below, for example 5 = 2 + 1 + 2.
   */
  total: number
  chatCoin: number
  rewardCoin: number
  generalCoin: number
}

export interface LedgerEntry {
  id: string
  kind: LedgerKind
  /** `neutral`: taken and given back. */
  direction: 'credit' | 'debit' | 'neutral'
  /**
   * Carries no sign; `direction` says which way it went.
   */
  amount: number
  title: string
  description: string
  status: 'success' | 'released'
  occurredAt: string
  meta: {
    assetType: AssetType
    unitName: string
    paymentSourceType?: string
    paymentSourceId?: string
    sceneKey?: string
  }
  bill?: SceneBill
}

export type Movement = Pick<LedgerEntry, 'kind' | 'direction' | 'amount' | 'title' | 'bill'> & {
  assetType: AssetType
  sceneKey?: string
  sceneId?: string
}

const UNITS: Record<AssetType, string> = {
  COIN: '小电池',
  CHAT_COIN: '聊天电池',
  VOICE_CARD: '音色卡',
  CALL_DURATION: '秒',
}
const DESCRIPTIONS: Record<LedgerKind, string> = {
  purchase: '已加入资产',
  reward: '奖励到账',
  compensation: '已退回',
  consume: '已使用',
  expire: '已过期',
}

/** Oldest first. */
export const entriesOf = (backend: Backend, userId: string): LedgerEntry[] =>
  (backend.state.slice<Record<string, LedgerEntry[]>>('batteryLedger', () => ({}))[userId] ??= [])

/** Returns the id of the row, '' when nothing moved. */
export function writeEntry(backend: Backend, userId: string, movement: Movement): string {
  const { assetType, sceneKey, sceneId, ...entry } = movement
  // Callers lean on this and pass amounts of 0, for instance when nothing has expired.
  if (!entry.amount) return ''
  const id = randomUUID()
  // Rows of one scene get the same source id, and `sceneBillOf` finds the bill by it. A movement
  // with a `sceneKey` therefore needs a `sceneId` as well.
  const scene = sceneKey ? { paymentSourceType: 'CONSUME', paymentSourceId: `SCN${sceneId}`, sceneKey } : {}
  entriesOf(backend, userId).push({
    ...entry,
    id,
    description: DESCRIPTIONS[entry.kind],
    status: 'success',
    occurredAt: new Date().toISOString(),
    meta: { assetType, unitName: UNITS[assetType], ...scene },
  })
  backend.state.changed()
  return id
}

/** The newest first. */
export function ledgerPage(
  backend: Backend,
  userId: string,
  { limit, offset, kind }: { limit: number; offset: number; kind: string },
) {
  // Filtered before it is cut into pages, so `offset` counts rows of the wanted kind only.
  const entries = entriesOf(backend, userId)
    .filter((entry) => !kind || entry.kind === kind)
    .toReversed()
  const items = entries.slice(offset, offset + limit).map(({ bill: _bill, ...entry }) => entry)
  // With 45 rows and a limit of 20, the offsets run 0, 20, 40 and then null, as 60 is beyond the
  // end.
  return { items, nextOffset: offset + limit < entries.length ? offset + limit : null }
}

export function sceneBillOf(backend: Backend, userId: string, lockNo: string): SceneBill | undefined {
  // The first row that matches will do, because the rows of one scene hold the same bill.
  return entriesOf(backend, userId).find(({ meta }) => lockNo && meta.paymentSourceId === lockNo)?.bill
}
