/*
 * Remembers one payment in local storage, so that it can be taken up again after a reload. The
 * record carries its user, and reading gives it back only to that same user. Saving and clearing
 * only warn when storage fails, so a payment never stops because of it.
 */
import { getSessionUserId } from '@/core/session/access'
import { isDictionary, trimmedText } from '@/platform/read-values'
import { LocalStorageAdapter } from '@/platform/storage'
import type { PayChannel } from './orders'
import { perApiOrigin } from './origin-key'

/** The payment under way, for a page that is loaded anew meanwhile. */
export interface WechatAppConfirmRecord {
  userId: string
  orderNo: string
  channel: PayChannel
}

const storage = new LocalStorageAdapter()
/**
 * Worked out at each use; saving, reading and clearing must go through it to meet the same record.
 */
const storageKey = () => perApiOrigin('cw:battery-store:wechat-app-confirm')

export function saveWechatAppConfirm(orderNo: string, channel: PayChannel = 'WECHAT'): void {
  const record: WechatAppConfirmRecord = { userId: getSessionUserId(), orderNo: orderNo.trim(), channel }
  // Without a user or an order number nothing is written, and a record from before stays where it
  // is.
  if (!record.userId || !record.orderNo) return
  try {
    storage.setItem(storageKey(), JSON.stringify(record))
  } catch (error) {
    console.warn('[cw-store] the payment will not survive a reload', error)
  }
}

/** Null for another user's payment. */
export function parseWechatAppConfirmRecord(): WechatAppConfirmRecord | null {
  try {
    const userId = getSessionUserId()
    // Nothing stored is read as 'null' and ends as null. Broken JSON throws and ends the same way
    // in the catch.
    const stored: unknown = JSON.parse(storage.getItem(storageKey()) ?? 'null')
    if (!userId || !isDictionary(stored) || trimmedText(stored.userId) !== userId) return null
    const orderNo = trimmedText(stored.orderNo)
    // Any channel other than 'ALIPAY' is read as WeChat, also a missing one. A record without an
    // order number counts as none.
    return orderNo ? { userId, orderNo, channel: stored.channel === 'ALIPAY' ? 'ALIPAY' : 'WECHAT' } : null
  } catch {
    return null
  }
}

/**
 * '' means that there is no payment to go on with. The channel below falls back to 'WECHAT' then,
 * so ask for the order number first.
 */
export const storedWechatAppConfirmOrderNo = (): string => parseWechatAppConfirmRecord()?.orderNo ?? ''
export const storedWechatAppConfirmChannel = (): PayChannel =>
  parseWechatAppConfirmRecord()?.channel ?? 'WECHAT'

export function clearWechatAppConfirm(): void {
  try {
    storage.removeItem(storageKey())
  } catch (error) {
    console.warn('[cw-store] the payment is not forgotten', error)
  }
}
