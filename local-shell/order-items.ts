/*
 * Remembers orders between their start and end and lays a card for each on the screen whenever the
 * app goes inactive. Coming back clears the cards but not the orders, so they show again next
 * time.
 */
import { clearNotifications, showNotification } from './notification-tray'
import type { Options, Phone } from './phone-plugin'

/** Orders on their way, seen on the phone's screen while the app is put away. */
export function orderItems(phone: Phone, onTap: (orderId: string) => void) {
  const items = new Map<string, { title: string; body: string }>()
  phone.onActiveChange((active) => {
    clearNotifications()
    if (active) return
    for (const [notificationId, words] of items) {
      showNotification({ notificationId, ...words }, () => {
        // The app is brought back to the front first, then told which order was tapped.
        phone.setActive(true)
        onTap(notificationId)
      })
    }
  })
  return {
    start({ orderId, shopName, preparingTitle }: Options): void {
      // Starting an order again under the same id replaces its words.
      items.set(String(orderId), { title: String(shopName), body: String(preparingTitle) })
    },
    end({ orderId }: Options): void {
      items.delete(String(orderId))
    },
  }
}
