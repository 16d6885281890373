/*
 * Keeps one on/off setting in localStorage, so it outlasts a reload; anything but a strict true is
 * stored as false.
 */
import { phonePlugin } from '../phone-plugin'

const KEY = 'local-phone.input-compat'

export default phonePlugin({
  name: 'InputCompat',
  only: 'android',
  create() {
    const status = () => ({ enabled: localStorage.getItem(KEY) === 'true', duplicateCommitGuard: true })
    return {
      getEnabled: status,
      setEnabled({ enabled }) {
        localStorage.setItem(KEY, String(enabled === true))
        return status()
      },
    }
  },
})
