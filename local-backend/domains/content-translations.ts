/*
 * Answers whether a foreign text has its Chinese companion yet, and makes one on request. Other
 * domains supply the texts through onTranslationAsked; find turns a request into a text, a key and
 * any stored translation that still fits. GET only reports, while POST starts the work and the
 * client asks again until it is ready.
 */
import { createBackendEvent } from '../backend-event'
import type { CreateDomain } from '../context'
import { ApiFailure, type RequestContext } from '../http'
import { translateToChinese } from '../people/translator'

export interface TranslationRequest {
  context: RequestContext
  appId: string
  kind: string
  id: string
}

/** A text that the user may read and have translated. */
export interface TranslatableContent {
  text: string
  /** Called when its Chinese text is there. */
  translated?(zhTranslation: string): void
}

const contentAsked = createBackendEvent<
  [request: TranslationRequest],
  TranslatableContent | null | undefined
>()
/** Each app that has foreign texts finds its own; nothing for those of others. */
export const onTranslationAsked = contentAsked.on

const TRANSLATING_MS = 1200

/** Chinese texts beside foreign ones, made when somebody asks for them. */
export const contentTranslations: CreateDomain = (backend) => {
  const translations = backend.state.slice<Record<string, { text: string; zhTranslation: string }>>(
    'chineseCompanions',
    () => ({}),
  )
  // Keys whose timer is running. They are not part of the stored state.
  const underWay = new Set<string>()

  const find = (context: RequestContext) => {
    const { appId = '', kind = '', id = '' } = context.req.param()
    const content = contentAsked.emit(backend, { context, appId, kind, id }).find(Boolean)
    if (!content) throw new ApiFailure(404, 'content_not_found')
    // The user is part of the key, so two readers of one text each ask for their own translation.
    const key = [context.get('session').userId, appId, kind, id].join('|')
    const known = translations[key]
    // A translation counts only while the text is unchanged; after an edit the status is idle
    // again and POST makes a new one.
    return { key, content, ready: known?.text === content.text ? known.zhTranslation : null }
  }

  return {
    routes(app) {
      const path = '/v1/content-translations/chinese-companion/:appId/:kind/:id'
      app.get(path, (context) => {
        const { key, ready } = find(context)
        if (ready) return context.json({ status: 'ready', zhTranslation: ready })
        return context.json({ status: underWay.has(key) ? 'pending' : 'idle', zhTranslation: null })
      })

      app.post(path, (context) => {
        const { key, content, ready } = find(context)
        if (ready) return context.json({ status: 'ready', zhTranslation: ready })
        const { text } = content
        // Translated before the wait, so a failure is told at once and starts no timer.
        const zhTranslation = translateToChinese(text)
        if (!zhTranslation) return context.json({ status: 'failed', zhTranslation: null })
        // Asking again while pending starts no second timer.
        if (!underWay.has(key)) {
          underWay.add(key)
          backend.later(TRANSLATING_MS, () => {
            underWay.delete(key)
            // Stored with the text as it was when asked for, so an edit during the wait makes this
            // entry unfit instead of wrongly ready.
            translations[key] = { text, zhTranslation }
            backend.state.changed()
            content.translated?.(zhTranslation)
          })
        }
        return context.json({ status: 'pending', zhTranslation: null })
      })
    },
  }
}
