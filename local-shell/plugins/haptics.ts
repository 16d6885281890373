/*
 * Turns haptic calls into browser vibrations, in milliseconds; where navigator has no vibrate, the
 * calls do nothing.
 */
import { phonePlugin } from '../phone-plugin'

const vibrate = (pattern: number | number[]) => void navigator.vibrate?.(pattern)

export default phonePlugin({
  name: 'Haptics',
  create: () => ({
    impact: ({ style }) => vibrate(style === 'LIGHT' ? 10 : 20),
    notification: () => vibrate([15, 60, 15]),
    vibrate: ({ duration }) => vibrate(Number(duration)),
  }),
})
