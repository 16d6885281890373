import { nativeDisplayMode } from './native-display-mode'

export interface NavigationBarPolicy {
  /** The phone's navigation bar takes the page's colours. */
  followsPage: boolean
  /** Its icons take the page's tone. */
  styleFollowsPage: boolean
  /** The web view already begins below the status bar. */
  webViewTopAlreadyClear: boolean
}

const NOTHING_FOLLOWS = { followsPage: false, styleFollowsPage: false, webViewTopAlreadyClear: false }

/** What the phone says of its navigation bar. A failed question isn't asked again. */
export function createNavigationBarPolicy(plugin = nativeDisplayMode) {
  let known: NavigationBarPolicy | null = null
  let failed = false
  let topClear = false

  async function read(watchTopClear = false): Promise<NavigationBarPolicy> {
    if (known && failed) return { ...known, webViewTopAlreadyClear: false }
    if (known && topClear) return { ...known, webViewTopAlreadyClear: true }
    try {
      const answer = await plugin()?.navigationBarFollowsPage(watchTopClear ? { watchTopClear } : {})
      if (typeof answer !== 'object' || answer === null) throw new TypeError('no policy')
      known = policyFrom(answer)
      topClear ||= known.webViewTopAlreadyClear
      return { ...known, webViewTopAlreadyClear: topClear }
    } catch {
      failed = true
      known = NOTHING_FOLLOWS
      return known
    }
  }

  return { read, noteTopClear: () => void (topClear = true) }
}

function policyFrom(answer: Partial<Record<keyof NavigationBarPolicy, unknown>>): NavigationBarPolicy {
  const followsPage = answer.followsPage === true
  const { styleFollowsPage } = answer
  return {
    followsPage,
    styleFollowsPage: typeof styleFollowsPage === 'boolean' ? styleFollowsPage : followsPage,
    webViewTopAlreadyClear: answer.webViewTopAlreadyClear === true,
  }
}
