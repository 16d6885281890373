import { SessionStorageAdapter } from '@/platform/storage'

const KEY = 'battery_store_wechat_pay_return'
const storage = new SessionStorageAdapter()

/** Remembers a payment that was started, in case its page takes the place of the app. */
export function markPayReturn(orderNo: string): void {
  try {
    storage.setItem(KEY, orderNo)
  } catch (error) {
    console.debug('[cw-store] the way back is not remembered', error)
  }
}

export function isPayReturnOf(orderNo: string): boolean {
  try {
    return storage.getItem(KEY) === orderNo
  } catch {
    return false
  }
}

export function clearPayReturn(orderNo: string): void {
  if (!isPayReturnOf(orderNo)) return
  try {
    storage.removeItem(KEY)
  } catch (error) {
    console.debug('[cw-store] the way back is not forgotten', error)
  }
}
