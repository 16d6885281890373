/** The first line of every receipt; a line's name and values are separated by tabs. */
export const RECEIPT_HEADER = 'tarvo.receipt.v1'

export const SHOP = '店名'
export const ORDER_NO = '订单号'
export const ORDERED_ON = '下单时间'
export const BUYER = '下单人'
export const RECIPIENT = '收货人'
export const DISH = '菜'
export const DELIVERY = '配送费'
export const PAID = '实付'

export const META_KEYS = [ORDER_NO, ORDERED_ON, BUYER, RECIPIENT]
export const TAIL_KEYS = [DELIVERY, PAID]

/** One line's worth of text, so that no name can break the receipt. */
export function cleanReceiptField(value: unknown): string {
  return typeof value === 'string' ? value.replace(/\s+/g, ' ').trim() : ''
}

export function groupOrderNo(orderNo: string): string {
  return orderNo.replace(/.{4}(?=.)/gu, '$& ')
}

export function tarvoReceiptBaseTitle(shopName: string): string {
  return shopName ? `外卖 ${shopName}` : '外卖'
}

export function isTarvoSourceApp(sourceAppId: string | null | undefined): boolean {
  return sourceAppId === 'tarvo'
}
