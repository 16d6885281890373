/*
 * Shows order items on Android and remembers the last tap the page missed, until consumeOpen hands
 * it over.
 */
import { orderItems } from '../order-items'
import { phonePlugin } from '../phone-plugin'

export default phonePlugin({
  name: 'TarvoDeliveryProgress',
  only: 'android',
  create(phone) {
    /** Of a tap that the app didn't hear. */
    let unheard = ''
    return {
      ...orderItems(phone, (orderId) => {
        if (!phone.emit('openOrder', { orderId })) unheard = orderId
      }),
      consumeOpen() {
        // Cleared on reading, so a tap opens its order once.
        const orderId = unheard
        unheard = ''
        return { orderId }
      },
    }
  },
})
