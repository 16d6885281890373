import { phonePlugin } from '../phone-plugin'

const KEY = 'local-phone.launch-colour'

/** Remembers the colour in which the phone opens the app's window, before the page has drawn anything. */
export default phonePlugin({
  name: 'NativeDisplayMode',
  create() {
    const { style } = document.documentElement
    style.backgroundColor = localStorage.getItem(KEY) ?? ''
    document.addEventListener('DOMContentLoaded', () => (style.backgroundColor = ''), { once: true })
    return {
      apply({ backgroundColor, persist }) {
        if (persist !== false) localStorage.setItem(KEY, String(backgroundColor))
      },
      clearCache: () => localStorage.removeItem(KEY),
      navigationBarFollowsPage: () => ({
        followsPage: true,
        styleFollowsPage: true,
        webViewTopAlreadyClear: false,
      }),
    }
  },
})
