/*
 * Answers the app's permission and registration calls from the state that push-service keeps.
 * register gives its value in a registration event, not as a result, and hands over the callback
 * that later reports a notification's id to the app.
 */
import { askOwner } from '../owner-question'
import { phonePlugin } from '../phone-plugin'
import { pushPermission, registerForPushes, setPushPermission, unregisterFromPushes } from '../push-service'

const QUESTION = {
  label: '通知权限',
  question: '“Velmora”想给你发送通知',
  yes: '允许',
  no: '不允许',
}

export default phonePlugin({
  name: 'PushNotifications',
  create(phone) {
    const permission = () => ({ receive: pushPermission() })
    const tapped = (notificationId: string) =>
      phone.emit('pushNotificationActionPerformed', { notification: { data: { notificationId } } })
    return {
      checkPermissions: permission,
      async requestPermissions() {
        // Asked once; afterwards only the phone's settings change it.
        if (pushPermission() === 'prompt') setPushPermission(await askOwner(QUESTION))
        // Read again, so the answer includes what the owner has just chosen.
        return permission()
      },
      register() {
        phone.emit('registration', { value: registerForPushes(phone, tapped) })
      },
      unregister: unregisterFromPushes,
    }
  },
})
