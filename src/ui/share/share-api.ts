/*
 * Fetches share templates and reports finished shares through one request helper, which refuses to
 * send without an access token and turns a failed answer into an `Error`. The template promise is
 * shared by callers.
 */
import { getAccessToken } from '@/core/session/access'
import { callApi } from '@/platform/call-api'
import { parseShareTemplates, type ShareMethod, type ShareTemplate } from './share-templates'

export interface ShareEvent {
  templateKey: string
  sceneKey: string
  sourceId: string
  method: ShareMethod
  clientEventId: string
}

let templates: Promise<ShareTemplate[]> | null = null

/** Asked for once; a failed answer is forgotten. */
export function loadShareTemplates(force = false): Promise<ShareTemplate[]> {
  if (templates && !force) return templates
  const loading = shareRequest('/v1/share/templates').then(parseShareTemplates)
  templates = loading
  loading.catch(() => {
    // A forced reload may have replaced the promise meanwhile, so an older failure must not drop
    // the newer one. Callers still see the rejection through `loading`.
    if (templates === loading) templates = null
  })
  return loading
}

export async function postShareEvent(event: ShareEvent): Promise<void> {
  await shareRequest('/v1/share/events', event)
}

async function shareRequest(path: string, body?: ShareEvent): Promise<unknown> {
  if (!getAccessToken()) throw new Error('share_unauthorized')
  const { ok, status, text, json, fields } = await callApi(path, { method: body && 'POST', body })
  if (ok) return json ?? { message: text }
  // Raw text serves as the message only when the answer wasn't JSON.
  const said = json === undefined && text
  throw new Error(String(fields.error || fields.message || said || `share_http_${status}`))
}
