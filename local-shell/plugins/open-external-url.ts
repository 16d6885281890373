/*
 * Opens an address in a new tab, without opener or referrer.
 */
import { phonePlugin } from '../phone-plugin'

export default phonePlugin({
  name: 'OpenExternalUrl',
  create: () => ({ open: ({ url }) => void window.open(String(url), '_blank', 'noopener,noreferrer') }),
})
