/*
 * Vibrates twice for 80 ms, with 200 ms of rest between.
 */
import { phonePlugin } from '../phone-plugin'

export default phonePlugin({
  name: 'NoticeHaptics',
  only: 'ios',
  create: () => ({ pulse: () => void navigator.vibrate?.([80, 200, 80]) }),
})
