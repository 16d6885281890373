/*
 * Delivers one piece of news in three ways: it is stored as a notice, pushed to the open app
 * through the hub, and sent to the user's registered devices. Storing comes first, since it yields
 * the id that the other two carry.
 */
import type { Backend } from '../context'
import { deliveryTargetsOf } from './delivery-targets'
import { addNotice, noticeRecord, type NewNotice, type Notice } from './notices'
import { sendToPhone } from './phone-push'
import { activeAppOf, isPhoneInFront } from './presence'
import { pushSettingsOf, pushSoundOf } from './push-settings'
import { announceSummary } from './summary'
import { sendWebPush } from './web-push'

const APP_NAME = 'Velmora'
const NO_DETAIL = '你收到一条新消息'

/** Keeps a notice for the user, shows it in the open app and reaches the devices that are put away. */
export function notify(backend: Backend, userId: string, given: NewNotice): Notice {
  const notice = addNotice(backend, userId, given)
  const { id, ...record } = noticeRecord(notice)
  backend.hub.push(userId, {
    type: 'notification.new',
    notificationId: id,
    ...record,
    data: notice.data ?? {},
  })
  announceSummary(backend, userId)
  reachDevices(backend, userId, notice)
  return notice
}

function reachDevices(backend: Backend, userId: string, notice: Notice): void {
  // A notice without a thread uses its own id as the tag, so it shares none with other notices.
  const { id: notificationId, title, body, imageUrl, thread = notificationId } = notice
  const settings = pushSettingsOf(backend, userId)
  // This choice is for the phone channels; with details off they get the app's name and a general
  // line. Web push below carries the real title and body.
  const words = settings.showNativePushDetail ? { title, body } : { title: APP_NAME, body: NO_DETAIL }
  for (const target of deliveryTargetsOf(backend, userId)) {
    if (target.channel === 'web_push') {
      // Any app in front holds back web push, while a phone is judged by its own device id, so one
      // in use doesn't silence another that is put away.
      if (activeAppOf(backend, userId)) continue
      const icon = imageUrl || '/brand-icon.png'
      // Not awaited, so notify returns without waiting for the web push to finish.
      void sendWebPush(backend, target, { title, body, icon, tag: thread, notificationId })
    } else if (!isPhoneInFront(backend, userId, target.deviceId)) {
      const sound = target.channel === 'apns' ? pushSoundOf(settings) : undefined
      sendToPhone(backend, target.target, { notificationId, ...words, sound })
    }
  }
}
