import { phonePlugin } from '../phone-plugin'

/** A browser gives the lock back whenever its page is hidden, so it is asked for again. */
export default phonePlugin({
  name: 'KeepScreenOn',
  create({ onActiveChange }) {
    let isWanted = false
    let lock: WakeLockSentinel | null = null

    async function apply(): Promise<void> {
      const held = lock
      lock = null
      await held?.release()
      if (isWanted && !document.hidden) lock = await navigator.wakeLock.request('screen')
    }
    onActiveChange((active) => void (active && isWanted && apply().catch(() => undefined)))

    return {
      async setEnabled({ enabled }) {
        isWanted = enabled === true
        // A machine without such locks has a screen that stays on by itself.
        if ('wakeLock' in navigator) await apply()
      },
    }
  },
})
