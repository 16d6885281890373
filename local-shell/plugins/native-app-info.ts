/*
 * Tells the app its details and platform; a platform in APP_INFO would win.
 */
import { APP_INFO } from '../app-info'
import { phonePlugin } from '../phone-plugin'

export default phonePlugin({
  name: 'NativeAppInfo',
  create: ({ platform }) => ({
    getInfo: () => ({ platform, ...APP_INFO }),
    getStorefront: () => ({ countryCode: 'CHN' }),
  }),
})
