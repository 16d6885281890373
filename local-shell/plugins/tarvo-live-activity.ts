/*
 * Shows order items on iOS, where a tap opens the order by its app address, and plays the push
 * token that follows a start.
 */
import { openAppUrl } from '../app-url'
import { orderItems } from '../order-items'
import { phonePlugin, type Options } from '../phone-plugin'

const TOKEN_MS = 300

export default phonePlugin({
  name: 'TarvoLiveActivity',
  only: 'ios',
  create(phone) {
    const items = orderItems(phone, (orderId) =>
      openAppUrl(`velmora://tarvo/order/${encodeURIComponent(orderId)}`),
    )
    // Spread first, so that the start below replaces the shared one.
    return {
      ...items,
      start(order: Options): void {
        items.start(order)
        const pushed = { orderId: order.orderId, token: crypto.randomUUID(), contentState: { stage: 'paid' } }
        setTimeout(() => phone.emit('pushToken', pushed), TOKEN_MS)
      },
      endSettled: () => undefined,
    }
  },
})
