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
}

/** Dialogs that the server words, so that they can change without a new app. */
export const clientDialogs: CreateDomain = () => ({
  routes(app) {
    app.get('/v1/client-dialogs/:sceneId', (context) => {
      const sceneId = context.req.param('sceneId')
      const dialog = Object.hasOwn(DIALOGS, sceneId) ? { sceneId, ...DIALOGS[sceneId] } : null
      return context.json({ dialog })
    })
  },
})
