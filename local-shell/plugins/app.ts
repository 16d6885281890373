/*
 * Gives the page its app lifecycle: state changes, the back button, incoming addresses, minimising
 * and exiting. Events go to the page's listeners, and whether anyone heard them decides what
 * happens next.
 */
import { onAppUrl } from '../app-url'
import { phonePlugin } from '../phone-plugin'

/** On Android the Escape key is the phone's back button; the page never sees it. */
export default phonePlugin({
  name: 'App',
  create({ platform, emit, isActive, onActiveChange, setActive }) {
    onActiveChange((active) => emit('appStateChange', { isActive: active }))
    const goBack = () => {
      // With no listener for the back button, the phone goes back in the page's history itself.
      if (!emit('backButton', { canGoBack: history.length > 1 })) history.back()
    }
    if (platform === 'android') {
      window.addEventListener(
        'keydown',
        (event) => {
          // During text composition Escape belongs to the input method.
          if (event.key !== 'Escape' || event.isComposing) return
          event.preventDefault()
          event.stopImmediatePropagation()
          goBack()
        },
        { capture: true },
      )
    }
    let ended = false
    // After an exit the next return to the front reloads the page; after mere minimising it does
    // not.
    onActiveChange((active) => active && ended && location.reload())
    let launchUrl = ''
    onAppUrl((url) => {
      // An address that nobody listens for yet is kept for getLaunchUrl.
      if (!emit('appUrlOpen', { url })) launchUrl = url
    })
    return {
      getLaunchUrl: () => (launchUrl ? { url: launchUrl } : undefined),
      getState: () => ({ isActive: isActive() }),
      minimizeApp: () => setActive(false),
      /** Opening the app again starts it anew. */
      exitApp() {
        ended = true
        setActive(false)
      },
    }
  },
})
