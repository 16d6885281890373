/*
 * Holds each user's balances and matches changes to them with rows in the ledger. The exported
 * functions reach a user's record through `batteryAssetsOf`, which creates it with the welcome
 * gifts on first use and removes expired batteries, so a balance is current before it is checked
 * or changed. Limited batteries are counted inside the coin balance; the `limited` list only
 * records which share of it ends when, and `limitedReward` is a summary rebuilt from that list. A
 * change to a batch therefore has to be followed by `countLimited`, and batteries that leave a
 * batch have to leave the balance too.
 */
import { randomUUID } from 'node:crypto'
import type { Backend } from '../context'
import { ApiFailure } from '../http'
import { entriesOf, writeEntry, type AssetType, type LedgerKind, type SceneBill } from './ledger'

interface BatteryAssets {
  asset: {
    /**
     * Includes the limited batteries, so the two must not be added up.
     */
    availableCoinBalance: number
    chatCoinBalance: number
    voiceCardBalance: number
    callDurationSeconds: number
  }
  /**
   * `total` covers all batches, while `expiringRemaining` and `expireAt` describe only the one
   * that ends first.
   */
  limitedReward: { total: number; expiringRemaining: number; expireAt: string | null }
  /** The batteries among those available that won't last, the first to go in front. */
  limited: { amount: number; expireAt: string }[]
}

/**
 * Leads from the ledger's name of an asset to the field with its balance. `satisfies` makes the
 * compiler ask for a field here when a new asset type is added.
 */
const BALANCES = {
  COIN: 'availableCoinBalance',
  CHAT_COIN: 'chatCoinBalance',
  VOICE_CARD: 'voiceCardBalance',
  CALL_DURATION: 'callDurationSeconds',
} as const satisfies Record<AssetType, keyof BatteryAssets['asset']>

/**
 * A type that is left out, as CHAT_COIN is, starts at 0 and gets no row.
 */
const WELCOME: Partial<Record<AssetType, number>> = { COIN: 326, VOICE_CARD: 1, CALL_DURATION: 600 }
const DAY_MS = 24 * 60 * 60 * 1000

/** What a user owns in the battery store. Change it only through the functions below, which keep the books. */
export function batteryAssetsOf(backend: Backend, userId: string): BatteryAssets {
  // One record for all users, kept in the backend's state under this name.
  const all = backend.state.slice<Record<string, BatteryAssets>>('batteryAssets', () => ({}))
  // The record is stored only after `welcome` returns. If `welcome` used `giveAsset`, that would
  // come back here, find nothing stored and start over without end, which is why it sets the
  // balances and writes the rows itself.
  const assets = all[userId] ?? (all[userId] = welcome(backend, userId))
  dropExpired(backend, userId, assets)
  return assets
}

function welcome(backend: Backend, userId: string): BatteryAssets {
  const asset = { availableCoinBalance: 0, chatCoinBalance: 0, voiceCardBalance: 0, callDurationSeconds: 0 }
  for (const [type, amount] of Object.entries(WELCOME) as [AssetType, number][]) {
    asset[BALANCES[type]] = amount
    writeEntry(backend, userId, {
      assetType: type,
      amount,
      kind: 'reward',
      direction: 'credit',
      title: '新人见面礼',
    })
  }
  return { asset, limitedReward: { total: 0, expiringRemaining: 0, expireAt: null }, limited: [] }
}

export function giveAsset(
  backend: Backend,
  userId: string,
  gift: { assetType: AssetType; amount: number; kind: LedgerKind; title: string },
): void {
  // The lookup may itself write a row for expired batteries, so that one comes before the row of
  // the gift.
  batteryAssetsOf(backend, userId).asset[BALANCES[gift.assetType]] += gift.amount
  writeEntry(backend, userId, { ...gift, direction: 'credit' })
}

/** Batteries that can be used for a day. */
export function giveLimitedBatteries(
  backend: Backend,
  userId: string,
  amount: number,
  title = '限时小电池',
): void {
  const assets = batteryAssetsOf(backend, userId)
  // Each batch lasts equally long and goes to the end of the list, which keeps the list sorted by
  // expiry. `takeCoins` and `countLimited` rely on that order and don't sort.
  assets.limited.push({ amount, expireAt: new Date(Date.now() + DAY_MS).toISOString() })
  // Adds the same amount to the coin balance, of which the batch is a part.
  giveAsset(backend, userId, { assetType: 'COIN', amount, kind: 'reward', title })
  countLimited(assets)
}

/** Those that won't last go first. Refuses as a whole when there are too few. Returns the id of its row. */
export function spendBatteries(
  backend: Backend,
  userId: string,
  amount: number,
  title: string,
  shortage = new ApiFailure(402, 'battery_insufficient', '电量不足'),
): string {
  const assets = batteryAssetsOf(backend, userId)
  // Checked before anything is taken, so a refusal leaves balance and batches as they were.
  if (assets.asset.availableCoinBalance < amount) throw shortage
  takeCoins(assets, amount)
  return writeEntry(backend, userId, {
    assetType: 'COIN',
    amount,
    kind: 'consume',
    direction: 'debit',
    title,
  })
}

/** Takes a payment back, by the id that `spendBatteries` gave it. */
export function releaseBatteries(backend: Backend, userId: string, entryId: string): void {
  // An amount of 0 has no row and so an id that matches none; releasing it does nothing.
  const entry = entriesOf(backend, userId).find(({ id }) => id === entryId)
  if (entry?.direction !== 'debit') return
  // The amount goes back to the balance only. No batch is refilled, so what was limited before no
  // longer expires.
  batteryAssetsOf(backend, userId).asset.availableCoinBalance += entry.amount
  // No longer being a debit, the row is turned away above when the same id comes a second time.
  Object.assign(entry, { direction: 'neutral', status: 'released' })
  backend.state.changed()
}

/** An answer in a chat takes chat batteries before all others. False when there are too few. */
export function payForReply(backend: Backend, userId: string, total = 1): boolean {
  const assets = batteryAssetsOf(backend, userId)
  // With 2 chat batteries, 1 limited and 9 general ones, a total of 5 gives chatCoin 2 and coins
  // 3. `takeCoins` then reports rewardCoin 1, which leaves generalCoin 2.
  const chatCoin = Math.min(total, assets.asset.chatCoinBalance)
  const coins = total - chatCoin
  // Has to come before the first subtraction, or a refused answer would still cost chat batteries.
  if (assets.asset.availableCoinBalance < coins) return false
  assets.asset.chatCoinBalance -= chatCoin
  const rewardCoin = takeCoins(assets, coins)
  const bill: SceneBill = { total, chatCoin, rewardCoin, generalCoin: coins - rewardCoin }
  const paid = {
    kind: 'consume',
    direction: 'debit',
    title: '聊天回复',
    sceneKey: 'chat.reply',
    bill,
  } as const
  // Each kind of battery has its own row, and both lead to the one bill.
  const sceneId = randomUUID()
  // When one kind paid for everything, the other row has the amount 0 and isn't written.
  writeEntry(backend, userId, { ...paid, sceneId, assetType: 'CHAT_COIN', amount: chatCoin })
  writeEntry(backend, userId, { ...paid, sceneId, assetType: 'COIN', amount: coins })
  return true
}

export function spendTalkTime(backend: Backend, userId: string, seconds: number): void {
  const { asset } = batteryAssetsOf(backend, userId)
  // Never refuses: with 60 seconds left, a call of 90 takes and books 60 and the balance ends at
  // 0.
  const amount = Math.min(seconds, asset.callDurationSeconds)
  asset.callDurationSeconds -= amount
  const title = '语音通话'
  writeEntry(backend, userId, {
    assetType: 'CALL_DURATION',
    amount,
    kind: 'consume',
    direction: 'debit',
    title,
  })
}

export function spendVoiceCard(backend: Backend, userId: string, title: string, shortage: ApiFailure): void {
  const { asset } = batteryAssetsOf(backend, userId)
  // The caller brings the error, as there is no default one here.
  if (asset.voiceCardBalance < 1) throw shortage
  asset.voiceCardBalance -= 1
  writeEntry(backend, userId, {
    assetType: 'VOICE_CARD',
    amount: 1,
    kind: 'consume',
    direction: 'debit',
    title,
  })
}

/** Returns how many of them were limited ones. */
function takeCoins(assets: BatteryAssets, amount: number): number {
  // Callers have compared the amount with the balance by now; nothing here keeps it from going
  // below 0.
  assets.asset.availableCoinBalance -= amount
  let open = amount
  // Batches of 3 and 5 with 4 to pay: the first gives 3, the second 1, and the result is 4. With
  // 10 to pay they give 8, and the other 2 are general batteries.
  for (const batch of assets.limited) {
    const taken = Math.min(batch.amount, open)
    batch.amount -= taken
    open -= taken
  }
  countLimited(assets)
  return amount - open
}

function dropExpired(backend: Backend, userId: string, assets: BatteryAssets): void {
  const now = new Date().toISOString()
  // Both sides come from `toISOString`, whose texts sort like the times they stand for. Spent
  // batteries have already left their batch, so only unused ones are counted here.
  const expired = sum(assets.limited.filter(({ expireAt }) => expireAt <= now))
  assets.limited = assets.limited.filter(({ expireAt }) => expireAt > now)
  assets.asset.availableCoinBalance -= expired
  countLimited(assets)
  const title = '限时小电池过期'
  // Runs at every lookup, but with nothing expired the amount is 0 and `writeEntry` adds no row.
  writeEntry(backend, userId, {
    assetType: 'COIN',
    amount: expired,
    kind: 'expire',
    direction: 'debit',
    title,
  })
}

function countLimited(assets: BatteryAssets): void {
  // Removes used-up batches first, so that the next one to expire is one that still holds
  // something.
  assets.limited = assets.limited.filter(({ amount }) => amount > 0)
  const [next] = assets.limited
  assets.limitedReward = {
    total: sum(assets.limited),
    expiringRemaining: next?.amount ?? 0,
    expireAt: next?.expireAt ?? null,
  }
}

const sum = (batteries: BatteryAssets['limited']) => batteries.reduce((all, { amount }) => all + amount, 0)
