/*
 * Lets the page set the tone of the drawn status strip.
 */
import { phonePlugin } from '../phone-plugin'
import { setStatusTone } from '../status-strip'

export default phonePlugin({
  name: 'SystemBars',
  create: () => ({ setStyle: ({ style }) => setStatusTone(style) }),
})
