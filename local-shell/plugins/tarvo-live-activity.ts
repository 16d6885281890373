import { orderItems } from '../order-items'
import { phonePlugin } from '../phone-plugin'

/** A tap only opens the app. */
export default phonePlugin({
  name: 'TarvoLiveActivity',
  only: 'ios',
  create: (phone) => ({ ...orderItems(phone, () => undefined), endSettled: () => undefined }),
})
