/*
 * Looks up the wording and button actions of a dialog by its scene id in a fixed table, without
 * any state.
 */
import type { CreateDomain } from '../context'

const DIALOGS: Record<string, object> = {
  'voice_call.duration_exhausted': {
    title: '通话时长已用完',
    body: '补充一些，就能接着聊',
    primaryText: '去补充',
    primaryAction: 'open_store',
    secondaryText: '稍等一会儿',
    secondaryAction: 'close',
  },
  'ios.battery_store.pay_display_failed': {
    title: '价格暂时没有显示',
    body: 'App Store 没有回应。检查一下网络，再试一次吧。',
    primaryText: '重试',
    primaryAction: 'retry_storekit',
  },
  'battery_store.product_price_unavailable': {
    title: '价格暂时没有显示',
    body: '这份商品的价格还没有从 App Store 传来，稍后再试试。',
    primaryText: '重试',
    primaryAction: 'retry_price',
  },
}

/** Dialogs that the server words, so that they can change without a new app. */
export const clientDialogs: CreateDomain = () => ({
  routes(app) {
    app.get('/v1/client-dialogs/:sceneId', (context) => {
      const sceneId = context.req.param('sceneId')
      // An unknown scene is no failure: it is answered with a null dialog. The own-property check
      // makes names inherited from Object, such as "constructor", count as unknown too.
      const dialog = Object.hasOwn(DIALOGS, sceneId) ? { sceneId, ...DIALOGS[sceneId] } : null
      return context.json({ dialog })
    })
  },
})
