import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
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
    if (templates === loading) templates = null
  })
  return loading
}

export async function postShareEvent(event: ShareEvent): Promise<void> {
  await shareRequest('/v1/share/events', event)
}

async function shareRequest(path: string, body?: object): Promise<unknown> {
  const token = getAccessToken()
  if (!token) throw new Error('share_unauthorized')
  const response = await fetch(apiUrl(path), {
    method: body ? 'POST' : 'GET',
    headers: { Authorization: `Bearer ${token}`, ...(body && { 'Content-Type': 'application/json' }) },
    body: body && JSON.stringify(body),
  })
  const failure = `share_http_${response.status}`
  const answer = readAnswer(await response.text(), failure)
  if (response.ok) return answer
  const { error, message } = Object(answer) as { error?: unknown; message?: unknown }
  throw new Error(String(error || message || failure))
}

function readAnswer(text: string, otherwise: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return { message: text || otherwise }
  }
}
