import { askOwner } from '../owner-question'
import { phonePlugin } from '../phone-plugin'
import { setPushPermission } from '../push-service'

/** The phone's settings page on this app's notifications holds one switch. */
export default phonePlugin({
  name: 'NotificationSettings',
  create: () => ({
    async open() {
      const allowed = await askOwner({
        label: '系统设置',
        question: '设置 › 通知 › Velmora',
        yes: '允许通知',
        no: '关闭通知',
      })
      setPushPermission(allowed)
    },
  }),
})
