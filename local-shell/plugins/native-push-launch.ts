/*
 * Hands the app whatever id takeLaunchNotification gives, asked anew at each call.
 */
import { phonePlugin } from '../phone-plugin'
import { takeLaunchNotification } from '../push-service'

export default phonePlugin({
  name: 'NativePushLaunch',
  create: () => ({ consumeLaunchNotification: () => ({ notificationId: takeLaunchNotification() }) }),
})
