import { getAccessToken } from '@/core/session/access'
import { apiUrl } from '@/platform/api-origin'
import { fileBaseName } from './file-base-name'
import { mediaFileExtension } from './media-file-extension'
import { sendForm, type SendFormOptions } from './send-form'

export interface UploadedMedia {
  /** How the server's other calls name the object. */
  objectKey: string
  /** Where it can be shown at once. */
  url: string
}

export type MediaPurpose = '' | 'user-image-lens'

/** The one way for a file to the server. `name` loses its extension and gets the one of `type`. */
export async function uploadMediaFile(
  file: Blob,
  name: string,
  type: string,
  purpose: MediaPurpose = '',
  options: SendFormOptions = {},
): Promise<UploadedMedia> {
  const token = getAccessToken()
  if (!token) throw new Error('尚未登录，无法上传')
  const form = new FormData()
  form.append('file', file, `${fileBaseName(name)}.${mediaFileExtension(type)}`)
  const query = purpose && `?purpose=${encodeURIComponent(purpose)}`
  const answer = await sendForm(apiUrl(`/v1/media/upload${query}`), form, token, options)
  if (!answer.ok) throw new Error(`upload_failed: ${answer.status} ${answer.text}`)
  const { objectKey, url } = Object(JSON.parse(answer.text)) as Partial<Record<string, unknown>>
  if (typeof objectKey !== 'string' || typeof url !== 'string') throw new Error('upload_invalid_response')
  return { objectKey, url }
}

/** For an object that was uploaded and then not used. One that is already gone counts as deleted. */
export async function deleteUploadedMedia(objectKey: string): Promise<void> {
  const token = getAccessToken()
  if (!token) throw new Error('尚未登录，无法删除上传文件')
  const response = await fetch(apiUrl('/v1/media/object'), {
    method: 'DELETE',
    headers: { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' },
    body: JSON.stringify({ objectKey }),
  })
  if (response.ok || response.status === 404) return
  throw new Error(`delete_media_failed: ${response.status} ${await response.text().catch(() => '')}`)
}
