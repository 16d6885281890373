import { phonePlugin, type Options } from '../phone-plugin'

/** Set while a page runs, so that one that ended without saying so is known as crashed. */
const RUNNING = 'local-phone.running'

/**
 * `?startup=lite` makes the phone ask for the recovery start, `?startup=legacy` makes it an old one with an older
 * copy of the page, `?model=OPPO Find X8` makes it that phone.
 */
export default phonePlugin({
  name: 'StartupRecovery',
  create({ platform }) {
    const seen = new Set<string>()
    const modelName =
      new URLSearchParams(location.search).get('model') ?? (platform === 'ios' ? 'iPhone 16' : 'Xiaomi 15')
    const crashed = sessionStorage.getItem(RUNNING) !== null
    let events = crashed ? [startupEvent(`${platform}.webview.process_terminated`)] : []
    let safeStart = crashed
    sessionStorage.setItem(RUNNING, '1')
    window.addEventListener('pagehide', () => sessionStorage.removeItem(RUNNING))
    window.addEventListener('pageshow', () => sessionStorage.setItem(RUNNING, '1'))

    return {
      getStartupMode: () => ({
        mode: new URLSearchParams(location.search).get('startup') === 'lite' ? 'lite' : 'full',
      }),
      notifyMilestone({ name }) {
        const duplicate = seen.has(String(name))
        seen.add(String(name))
        return { accepted: true, duplicate }
      },
      isLegacyWwwEnabled: () => ({
        enabled: new URLSearchParams(location.search).get('startup') === 'legacy',
      }),
      getDeviceSnapshot: () => ({ modelName, preferredLanguage: navigator.language }),
      consumeSafeStart() {
        const answer = { safeStart }
        safeStart = false
        return answer
      },
      consumePendingEvents() {
        const answer = { events }
        events = []
        return answer
      },
    }
  },
})

function startupEvent(name: string, payload: Options = {}): Options {
  return { name, payload, createdAtMs: Date.now() }
}
