/** What the pages of an unpaid order hand each other. */
export interface OrderProps {
  orderNo: string
  bundleId?: string
  productId?: string
  batteries?: number
  channel?: string
  status?: string
  totalAmount?: number
  currency?: string
  createTime?: string
  payParams?: unknown
}

/** With what an order always has. */
export function completeOrderProps(order: OrderProps): OrderProps {
  const { orderNo, bundleId, productId, batteries, totalAmount, payParams } = order
  return {
    orderNo,
    bundleId,
    productId,
    batteries,
    channel: order.channel || 'WECHAT',
    status: order.status || 'CREATED',
    totalAmount,
    currency: order.currency || 'CNY',
    createTime: order.createTime || new Date().toISOString(),
    payParams,
  }
}
