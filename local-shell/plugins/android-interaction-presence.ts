/*
 * Reports the app's active state to the page as interactive, on request and at every change.
 */
import { phonePlugin } from '../phone-plugin'

export default phonePlugin({
  name: 'AndroidInteractionPresence',
  only: 'android',
  create({ emit, isActive, onActiveChange }) {
    onActiveChange((interactive) => emit('interactionStateChange', { interactive }))
    return { getState: () => ({ interactive: isActive() }) }
  },
})
