import { phonePlugin } from '../phone-plugin'
import { registerForPushes, unregisterFromPushes } from '../push-service'

/** The simulated Android phone is a Xiaomi, and reached as such. */
export default phonePlugin({
  name: 'XiaomiPush',
  only: 'android',
  create: (phone) => ({
    isAvailable: () => ({ available: true }),
    register: () => ({ regId: registerForPushes(phone, () => false) }),
    cancelPendingRegister: () => undefined,
    unregister: unregisterFromPushes,
  }),
})
